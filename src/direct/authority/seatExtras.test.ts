/*
 * Checks that flyovers, looks and icons reach the right players, and reach them once. Each test
 * drives a seated battle, reads the players' mail and compares one round of frames with the next:
 * news must stand in the first round and be absent from the second. Every call of frames moves the
 * battle on and uses up the news, so the order of the calls is part of the tests.
 */
import { expect, test } from 'vitest';
import type { BattleFrame, BattlePacket, SeatState } from '../../network/wire/battlePackets';
import { openedRoom, type SeatedBattle, seatedBattle } from './testing/seatedBattle';

const PAINT = { colors: ['#102030', '#405060', '#708090'], pattern: 'camo', accessories: {} };
const ICON = 'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAADAAAAAw';

/**
 * Mail is read once before the step, so that older messages are out of the way, and the last one
 * after the step is taken as the frame.
 */
function frames(battle: SeatedBattle): Map<string, BattleFrame> {
  for (const player of battle.online) battle.mail(player);
  battle.session.advance(0.1);
  return new Map([...battle.online].map((player) => [player, battle.mail(player).at(-1) as BattleFrame]));
}

/**
 * Narrows the packet to a snapshot; a missing or different packet fails the test here.
 */
function stateOf(packet: BattlePacket | undefined): SeatState {
  if (packet?.type !== 'battle.snapshot') throw new Error('No snapshot');
  return packet.state;
}

test('flyovers are shown to the side that sent them, once', () => {
  const battle = openedRoom();
  battle.join('x', { spectator: true });
  expect(stateOf(battle.mail('x')[0]).airshow).toEqual({ waves: [] });
  battle.s.elapsed = 12;
  const first = frames(battle);
  const wavesOf = (player: string) => first.get(player)?.display.airshow?.waves.map(({ id }) => id);
  expect(wavesOf('a')).toEqual(['0-1970-0', '0-1970-1']);
  expect(wavesOf('c')).toEqual(['1-1970-0', '1-1970-1']);
  // A spectator gets the two waves of each side.
  expect(wavesOf('x')).toHaveLength(4);
  // Five are online, four players and the spectator, and the second round tells none of them about
  // waves again.
  expect([...frames(battle).values()].map(({ display }) => display.airshow)).toEqual(
    Array(5).fill(undefined),
  );
});

test('players bring their units along with their first target, and everybody sees how they look', () => {
  const battle = seatedBattle({ settings: { count: 2 } });
  for (const { player } of battle.roster) battle.join(player);
  // Joining alone already brings a snapshot, before any target is chosen.
  expect(stateOf(battle.mail('a')[0]).network.matchId).toBe('room:5');
  const personal = { paint: PAINT, roster: { '1:1970': { 0: 'soviet:tank' } }, factionIcon: ICON };
  battle.command('c', { type: 'battle.deploy', x: 2000, y: 1000, personal });
  const view = stateOf(battle.mail('c').at(-1));
  expect(view.personalFactions).toEqual({ a: null, b: null, c: ICON, d: null });
  // Others learn the icons and the paint on the units, but the profiles themselves must stay out
  // of the view.
  expect(view).not.toHaveProperty('personalProfiles');
  const painted = view.units?.filter((u) => u.personalPaint);
  expect(new Set(painted?.map((u) => u.owner))).toEqual(new Set(['c']));

  // A deep copy is needed, since comparing the live object with itself would pass whatever had
  // changed. The second target brings an empty paint and must leave the profiles as the first one
  // set them.
  const profiles = structuredClone(battle.s.personalProfiles);
  battle.command('c', { type: 'battle.deploy', x: 2000, y: 1000, personal: { paint: null } });
  expect(battle.s.personalProfiles).toEqual(profiles);

  const news = frames(battle);
  // Looping over a string gives its letters, which are the names of the three other players.
  for (const player of 'abd')
    expect(news.get(player)?.display.personalFactions).toEqual(view.personalFactions);
  const looks = news.get('c')?.display.personalActors ?? [];
  const known = looks.filter(({ personalPaint }) => personalPaint).map(({ id }) => id);
  expect(known).toEqual(expect.arrayContaining(painted?.map(({ id }) => id) ?? []));
  // The other side hasn't seen anybody yet.
  const seen = new Set(news.get('a')?.display.personalActors?.map(({ id }) => id));
  // Looks are held back for undiscovered units, so nothing that c has painted may appear in the
  // frame for a.
  expect(painted?.filter(({ id }) => seen.has(id))).toEqual([]);
  for (const { display } of frames(battle).values()) {
    expect([display.personalActors, display.personalFactions]).toEqual([undefined, undefined]);
  }
});

test("a new paint shows in the next frame of everybody, new tactics in nobody's", () => {
  const battle = openedRoom();
  const [f] = battle.s.formations;
  const order = {
    type: 'battle.order',
    ids: [f.id],
    x: 2000,
    y: 1000,
    heading: 0,
    command: 'defend',
    shape: '强盾',
  };
  const configure = (personal: object) =>
    battle.command(f.networkOwner ?? '', { ...order, configureOnly: true, personal });
  // Counts the frames that bring looks. Each call makes new frames for everybody and marks the
  // looks as told, so asking twice gives 4 and then 0.
  const told = () => [...frames(battle).values()].filter(({ display }) => display.personalActors).length;
  configure({ tactics: {}, signals: [{ kind: 'target', x: 1, y: 1 }] });
  expect(told()).toBe(0);
  configure({ paint: PAINT });
  expect([told(), told()]).toEqual([4, 0]);
  // Coming back brings a snapshot, which forgets that looks were told. The next round therefore
  // repeats them to b alone, which makes 1.
  battle.leave('b');
  battle.join('b');
  expect(told()).toBe(1);
});
