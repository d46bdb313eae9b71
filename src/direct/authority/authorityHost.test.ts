/*
 * Runs the authority against fake time and an io that only collects messages. Each test starts
 * with a new authority, an empty list and a line that isn't held up. Tests join players, activate,
 * move the clock on and then read what was posted, by its types or fully decoded. They cover
 * refused rooms, the prepared opening, the frames of local and distant players, the limits on
 * commands and traffic, the end of a match and the return of a saved one.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import type { BattlePacket } from '../../network/wire/battlePackets';
import { OrvaneRiVoWire } from '../../network/wire/wireModule';
import type { DirectRoom } from '../directRoom';
import type { DirectRules } from '../directRules';
import { createRowCodec } from '../rowCodec';
import { type Authority, type AuthorityIo, createAuthority } from './authorityHost';
import { type CreateBattle, createBattle } from './battleSession';
import { mobileAuthorityModel } from './mobileAuthorityModel';
import type { PacketMessage } from './seatTransport';

const RULES: DirectRules = {
  protocol: 1,
  platform: '0'.repeat(64),
  version: 'v220-room-voice',
  digest: '1'.repeat(64),
  channel: 'mobile',
  protection: 'ri-vo-title-v220',
  navigation: 'mobile-reserved',
};

/**
 * Even slots play for team 0 and odd ones for team 1. The changes come last, so a test can spoil
 * any single field.
 */
function seat(player: string, slot: number, changes = {}) {
  return { player, team: (slot % 2) as 0 | 1, name: player, faction: 'random' as const, slot, ...changes };
}

/**
 * The cast lets through rooms that break the type on purpose, such as a seat that is null.
 */
function room(changes: Partial<Record<keyof DirectRoom | 'appearances', unknown>> = {}): DirectRoom {
  const { version, digest } = RULES;
  const roster = [seat('host', 0), seat('guest', 1)];
  return { id: 'room', version, digest, seed: 0, settings: {}, roster, ...changes } as DirectRoom;
}

let messages: PacketMessage[];
let io: { [Call in keyof AuthorityIo]: AuthorityIo[Call] };
let authority: Authority;
/** Packets arrive as soon as they are sent, unless the line is held up. */
let heldUp: boolean;

function newAuthority(createSession: CreateBattle = createBattle): Authority {
  const model = mobileAuthorityModel(OrvaneRiVoDesignModel);
  return createAuthority(model, createSession, OrvaneRiVoWire, RULES, io);
}

beforeEach(() => {
  // The clock stands still between advances: all commands that a test gives without one fall into
  // the same moment.
  vi.useFakeTimers();
  messages = [];
  heldUp = false;
  io = {
    losslessRows: true,
    sparsePoses: true,
    // Keeps every message, and confirms it while the send is still going on. The authority is
    // looked up at each call, so a test may replace it and the receipts go to the new one.
    send(message) {
      messages.push(message);
      if (!heldUp) authority.delivered(message.id);
    },
    started: vi.fn(),
    finished: vi.fn(),
    disconnected: vi.fn(),
  };
  authority = newAuthority();
});
afterEach(() => {
  authority.dispose();
  vi.useRealTimers();
});

function decode({ binary, data }: PacketMessage): BattlePacket {
  if (binary) return OrvaneRiVoWire.unpack(data) as unknown as BattlePacket;
  return JSON.parse(new TextDecoder().decode(data));
}

/**
 * Takes the player's messages out of the list, so that the next call shows only what came since.
 * Those of other players stay for their own call.
 */
function typesFor(player: string): string[] {
  const own = messages.filter((message) => message.player === player);
  messages = messages.filter((message) => message.player !== player);
  return own.map((message) => decode(message).type);
}

/**
 * Without personal looks the field is missing altogether, as JSON.stringify leaves out undefined
 * values.
 */
function deploy(sequence: number, personal?: object): string {
  return JSON.stringify({ type: 'battle.deploy', sequence, x: 2000, y: 1000, personal });
}

// Each row spoils one thing in a room that is otherwise accepted. Slots 0, 2, 4 and 6 put all four
// players on team 0, and "constructor" is a name that every plain object inherits, so a careless
// lookup among the factions would find it.
test.each<[string, unknown]>([
  ['Invalid direct room identity', null],
  ['Invalid direct room identity', room({ id: 'a room' })],
  ['Invalid direct room identity', room({ digest: '2' })],
  ['Invalid direct room identity', room({ seed: 0.5 })],
  ['Invalid direct room identity', room({ roster: [seat('host', 0)] })],
  ['Invalid direct seats', room({ roster: [seat('host', 0), null] })],
  ['Invalid direct seats', room({ roster: [seat('host', 0), seat('host', 1)] })],
  ['Invalid direct seats', room({ roster: [0, 2, 4, 6].map((slot) => seat(`p${slot}`, slot)) })],
  ['Invalid direct seats', room({ roster: [seat('host', 0), seat('guest', 1, { name: 'x'.repeat(41) })] })],
  ['Invalid direct seats', room({ roster: [seat('host', 0), seat('guest', 1, { faction: 'constructor' })] })],
  ['Invalid force choices', room({ settings: { artillery: 7 } })],
])('a room is refused with "%s", and the host may try again', (fault, hostile) => {
  expect(() => authority.start(hostile)).toThrow(fault);
  // This room passes the checks and fails only at the local seat, which has to be the first of the
  // roster. Had the refused room left a battle behind, the error would be another one.
  expect(() => authority.start(room(), true, 'guest')).toThrow('Invalid direct local display seat');
  expect(io.started).not.toHaveBeenCalled();
  expect(() => authority.join('host')).toThrow('No active direct authority');
});

test('whoever leaves his faction to chance gets the same one on every device', () => {
  // The session is a stub that can only be disposed of, which is all that the clean-up needs. What
  // counts is the arguments it was created with.
  const createSession = vi.fn<CreateBattle>(() => ({ dispose() {} }) as unknown as ReturnType<CreateBattle>);
  authority = newAuthority(createSession);
  authority.start(room());
  const [[model, { metadata }]] = createSession.mock.calls;
  // Nothing has to be brought into this battle.
  expect(model).toBe(OrvaneRiVoDesignModel);
  // Both seats ask for "random", and seed 0 has to turn that into exactly this pair.
  expect(metadata.roster.map(({ faction }) => faction)).toEqual(['soviet', 'europe']);
  expect(io.started).toHaveBeenCalledExactlyOnceWith(RULES);
  expect(() => authority.start(room())).toThrow('Direct authority already started or disposed');
});

describe('a prepared battle', () => {
  beforeEach(() => {
    authority.start(room({ settings: { count: 2 } }), true, 'host');
  });

  test('waits for everybody, and then begins with five seconds for all', () => {
    authority.join('host');
    expect(() => authority.join('host')).toThrow('Seat already connected');
    expect(() => authority.join('nobody')).toThrow('Not an authenticated seat');
    // The guest is still missing here, so the opening can't be activated.
    expect(() => authority.activate()).toThrow('Direct opening is not prepared');
    authority.join('guest');
    // A whole minute goes by without an opening or a frame, since progress is held back until
    // activation.
    vi.advanceTimersByTime(60_000);
    // The host has one presence more, because he was already there when the guest came.
    expect(typesFor('host')).toEqual(['battle.snapshot', 'battle.presence', 'battle.presence']);
    expect(typesFor('guest')).toEqual(['battle.snapshot', 'battle.presence']);
    expect(() => authority.command('guest', deploy(1))).toThrow('Direct displays are not prepared');
    authority.command('host', '{"type":"battle.ping","at":1}');
    expect(typesFor('host')).toEqual(['battle.pong']);
    expect(authority.checkpoint()).toBeNull();

    authority.activate();
    expect(() => authority.activate()).toThrow('Direct opening is not prepared');
    vi.advanceTimersByTime(200);
    expect(typesFor('guest')).toEqual(['battle.opening', 'battle.opening']);
    authority.command('guest', deploy(1, { paint: null, tactics: {}, factionIcon: 'none' }));
    // These looks come second, so the opening that the guest's page shows stays valid and no
    // snapshot follows.
    authority.command('guest', deploy(2, { paint: null }));
    // With his units he gets a view of them; after that only the progress is new.
    expect(typesFor('guest')).toEqual(['battle.ack', 'battle.snapshot', 'battle.ack', 'battle.opening']);
    // That makes 4900 ms since activation, still within the opening; the next 200 ms lead past its
    // five seconds.
    vi.advanceTimersByTime(4700);
    expect(new Set(typesFor('guest'))).toEqual(new Set(['battle.opening']));
    vi.advanceTimersByTime(200);
    expect(typesFor('guest')).toEqual(['battle.snapshot', 'battle.frame', 'battle.compact']);
    expect(authority.checkpoint()).not.toBeNull();
  });

  test('reaches the page of the host as it is, and every other bit by bit', () => {
    for (const player of ['host', 'guest']) authority.join(player);
    authority.activate();
    // Decoder and row codec serve the whole run, because rows may hold differences from earlier
    // ones. They have to get the guest's packets in order and without gaps.
    const wire = OrvaneRiVoWire.createDecoder();
    const rows = createRowCodec(true);
    const actors = new Map<string, Map<unknown, unknown>>();
    let cells = 0;
    // 110 steps of 100 ms make 11 seconds: five of opening and about six of battle.
    for (let i = 0; i < 110; i++) {
      vi.advanceTimersByTime(100);
      for (const message of messages) {
        const packet = decode(message);
        const isLocal = message.player === 'host' && packet.type === 'battle.frame';
        // The mark is either true or absent; false would fail here.
        expect(message.localFrame).toBe(isLocal || undefined);
        // The host's packets belong to another stream and must not pass through the guest's
        // decoder.
        if (message.player === 'host') continue;
        const frame = rows.process(wire.decode(packet));
        if (frame.type !== 'battle.frame') continue;
        expect(frame.directPoseInterval).toBe(200);
        for (const [id, ...patch] of frame.patches) {
          const known = actors.get(id) ?? new Map();
          actors.set(id, known);
          // A patch lists columns and values in turn: [1, 300, 4, 2] sets column 1 to 300 and
          // column 4 to 2, and counts as two cells.
          for (let j = 0; j < patch.length; j += 2) known.set(patch[j], patch[j + 1]);
          cells += patch.length / 2;
        }
      }
      messages = [];
    }
    // Without this floor the comparison below could pass on a stream that carried next to nothing.
    expect(cells).toBeGreaterThan(10_000);
    const { model } = authority.checkpoint() ?? {};
    for (const [id, known] of actors) {
      const a = model?.actors.get(id);
      // Nobody has died yet.
      expect([known.get(1) ?? a?.x, known.get(4) ?? a?.heading]).toEqual([a?.x, a?.heading]);
    }
  });

  test('gives up who floods it or falls behind, and goes on with the others', () => {
    for (const player of ['host', 'guest']) authority.join(player);
    authority.activate();
    const ping = '{"type":"battle.ping"}';
    // The clock doesn't move in this loop, so all thirty fall into one second and the next one is
    // too many.
    for (let i = 0; i < 30; i++) authority.command('guest', ping);
    expect(() => authority.command('guest', ping)).toThrow('Direct command rate exceeded');
    expect(io.disconnected).toHaveBeenLastCalledWith('guest', 'command-rate-exceeded');
    expect(() => authority.command('guest', ping)).toThrow('Seat disconnected');
    // Coming back gives him a new seat, with nothing counted against it.
    authority.join('guest');
    typesFor('guest');

    // Nothing arrives: frames stop long before the limit.
    heldUp = true;
    messages = [];
    vi.advanceTimersByTime(20_000);
    // The one call is still that of the flood: a line that is merely slow hasn't cost the guest
    // his seat.
    expect(io.disconnected).toHaveBeenCalledTimes(1);
    const bytes = messages.reduce(
      (sum, { player, data }) => sum + (player === 'guest' ? data.byteLength : 0),
      0,
    );
    expect(bytes).toBeGreaterThan(512 * 1024);
    expect(bytes).toBeLessThan(2 * 1024 * 1024);
    // The authority holds this same io object and looks up send at each call, so the replacement
    // works at once.
    io.send = () => {
      throw new Error('The line is gone');
    };
    // The command itself doesn't throw. It is the answer to the ping that can't be sent, and that
    // removes the guest.
    authority.command('guest', ping);
    expect(io.disconnected).toHaveBeenLastCalledWith('guest', 'transport-unavailable');
  });

  test('takes commands of a sensible size and form', () => {
    for (const player of ['host', 'guest']) authority.join(player);
    authority.activate();
    const long = (text: string, count: number) =>
      JSON.stringify({ type: 'battle.ping', at: text.repeat(count) });
    // This character takes three bytes in UTF-8: 10,000 of them are 30,000 bytes and pass, while
    // 11,000 make 33,000 and are refused, although the text has far fewer characters than that.
    authority.command('guest', long('字', 10_000));
    for (const text of [7, long('x', 32_769), long('字', 11_000)]) {
      expect(() => authority.command('guest', text)).toThrow('Direct command limit');
    }
    // Text that isn't JSON throws the parser's own error; JSON without a type that is a string
    // gets the authority's.
    expect(() => authority.command('guest', '{')).toThrow(SyntaxError);
    for (const text of ['null', '[]', '{"type":7}']) {
      expect(() => authority.command('guest', text)).toThrow('Invalid direct command');
    }
  });

  test('ends for everybody with the result, whatever was still on its way', () => {
    for (const player of ['host', 'guest']) authority.join(player);
    authority.activate();
    vi.advanceTimersByTime(5100);
    typesFor('guest');
    authority.command('host', '{"type":"battle.surrender","sequence":1}');
    authority.command('guest', '{"type":"battle.regroup","sequence":1,"count":1,"era":"1970"}');
    vi.advanceTimersByTime(100);
    // The host goes when he has seen it.
    expect(messages.slice(-2).map(({ player }) => player)).toEqual(['guest', 'host']);
    expect(decode(messages[messages.length - 1])).toMatchObject({
      phase: 'defeat',
      result: { reason: 'surrender' },
    });
    // The regroup came after the surrender and was dropped without an ack, so the result is all
    // that the guest gets.
    expect(typesFor('guest')).toEqual(['battle.compact']);
    expect(io.finished).toHaveBeenCalledOnce();
  });
});

test('saved battles go on with the owners and the looks that they had', () => {
  const paint = { colors: ['#102030', '#405060', '#708090'], pattern: 'camo', accessories: {} };
  const appearances = Object.fromEntries([['guest', { paint, roster: {} }]]);
  authority.start(room({ appearances }), true);
  for (const player of ['host', 'guest']) authority.join(player);
  authority.activate();
  vi.advanceTimersByTime(6000);
  // The clone shares nothing with the running battle, so it outlives the disposal below.
  const resume = structuredClone(authority.checkpoint());
  const painted = [...(resume?.model.actors.values() ?? [])].filter(({ personalPaint }) => personalPaint);
  // Only the guest brought looks, so no unit of the host may be painted.
  expect(new Set(painted.map(({ networkOwner }) => networkOwner))).toEqual(new Set(['guest']));
  authority.dispose();
  expect(() => authority.start(room())).toThrow('Direct authority already started or disposed');

  const time = resume?.model.data.elapsed as number;
  authority = newAuthority();
  authority.start({ ...room(), resume }, true);
  for (const player of ['host', 'guest']) authority.join(player);
  // Three seconds pass before activation and must not count: at the end the battle is just 0.2
  // seconds older than when it was saved.
  vi.advanceTimersByTime(3000);
  typesFor('host');
  authority.activate();
  vi.advanceTimersByTime(200);
  // No opening is shown again; the saved battle goes straight on with frames.
  expect(typesFor('host')).toEqual(['battle.frame', 'battle.compact']);
  expect(authority.checkpoint()?.model.data.elapsed).toBeCloseTo(time + 0.2);
});
