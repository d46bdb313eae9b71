/*
 * Plays whole rooms through with simulated devices: seating, battles, rude guests, a flood of
 * requests and the restoring of a saved battle. Ann, the first device, is always the host, and the
 * waits run on her world. The tests act through the room handles and then compare what each device
 * shows, hears or receives in packets. One helper goes beneath the handle and speaks over a bare
 * link, to say what a proper guest never would.
 */
import { expect, test } from 'vitest';
import type { SaveHeader } from '../../directRoom';
import { createCompressedLink } from '../codec/compressedLink';
import { codecWorker } from '../testing/fakeWorker';
import { INVITATION_RULES } from '../testing/testEnvironment';
import { type Device, enterBattle, openDevice, openRoom, pass, until } from '../testing/testRoom';

/**
 * Each later device is opened with the first one as its partner; the first gets undefined there.
 */
function openDevices(...names: string[]): Device[] {
  const devices: Device[] = [];
  for (const name of names) devices.push(openDevice(name, devices[0]));
  return devices;
}

/**
 * Gives, for example, 'a0 b3 c1': name and slot in the order of the roster, which is that of
 * admission and not of the slots. Without a room it is undefined.
 */
const seats = ({ room }: Device) =>
  room
    .status()
    .room?.roster?.map(({ name, slot }) => `${name}${slot}`)
    .join(' ');
const typesOf = ({ packets }: Device) =>
  packets.map(({ value, data }) => (value ?? JSON.parse(new TextDecoder().decode(data))).type);

test('three players sit down, fight, fight again, and all leave when one is lost', async () => {
  const [ann, ben, cat] = openDevices('a', 'b', 'c');
  await openRoom(ann, ben, cat);
  await pass(100, ann.world);
  expect([ann, ben, cat].map(seats)).toEqual(Array(3).fill('a0 b3 c1'));
  // Slot 1 is Cat's, so Ben is refused on his own device. For slot 4 his true means only that the
  // request has left; Ann, as host, moves at once.
  expect([ben.room.move(1), ben.room.move(4), ann.room.move(2)]).toEqual([false, true, true]);
  await pass(200, ann.world);
  expect([ann, ben, cat].map(seats)).toEqual(Array(3).fill('a2 b4 c1'));

  expect(ben.room.start()).toBe(false);
  expect(ann.room.start()).toBe(true);
  await enterBattle(ann, ben, cat);
  expect([ann, ben, cat].map(typesOf)).toEqual(Array(3).fill(['room.welcome', 'battle.snapshot']));
  // Ann's command goes straight to her own pipe, Ben's first crosses his link. Cat sends none, and
  // so must get no acknowledgement.
  for (const { room } of [ann, ben]) expect(room.command('{"sequence":1}')).toBe(true);
  await until(() => typesOf(ben).includes('battle.ack') && typesOf(ann).includes('battle.ack'), ann.world);
  expect(typesOf(cat)).not.toContain('battle.ack');

  // Refused as long as the battle has not finished. The same call succeeds further down, after the
  // 'finished' message.
  expect(ann.room.rematch()).toBe(false);
  cat.room.depart();
  await until(() => ben.heard.some(([type]) => type === 'departure'), ann.world);
  // Cat, who departs, hears nothing of it herself, while host and remaining guest hear it with
  // different flags.
  expect([ann, ben, cat].map(({ heard }) => heard.find(([type]) => type === 'departure'))).toEqual([
    ['departure', false],
    ['departure', true],
    undefined,
  ]);
  const [first] = ann.battles;
  // Unlike a rematch, this needs no finished battle. The first one is told to close and save.
  expect(ann.room.replace()).toBe(true);
  // What the last battle still says may cost nobody the next one.
  ben.room.command('{"type":"battle.order","sequence":2}');
  await enterBattle(ann, ben, cat);
  expect(first.told.at(-1)).toMatchObject({ type: 'closeAndSave' });
  ann.battles[1].scope.postMessage({ type: 'finished' });
  // The call that returns true has itself started the third battle, so no further start is needed.
  await until(() => ann.room.rematch(), ann.world);
  await enterBattle(ann, ben, cat);
  // One id each for the first battle, the replacement and the rematch.
  const ids = ann.heard.flatMap(([type, id]) => (type === 'starting' ? [id] : []));
  expect(new Set(ids).size).toBe(3);

  // In a battle the loss of one guest closes the room for all, with the same reason at host and
  // guest.
  cat.room.close('Gone');
  await until(() => ben.room.status().state === 'closed', ann.world);
  expect([ann, ben].map(({ heard }) => heard.at(-1))).toEqual(
    Array(2).fill(['closed', 'RTC channel closed']),
  );
});

/** Somebody in the host's room who says whatever he likes. */
async function openStranger(host: Device) {
  const stranger = {
    closed: false,
    // Bytes and texts go out as they are, and only objects become JSON, so broken input arrives
    // broken.
    say(message: string | Uint8Array | object) {
      const text = typeof message === 'string' ? message : JSON.stringify(message);
      link.send({
        data: message instanceof Uint8Array ? message : new TextEncoder().encode(text),
        binary: false,
      });
    },
  };
  const link = createCompressedLink({
    worker: codecWorker(),
    hostSide: false,
    rules: INVITATION_RULES,
    permitted: () => true,
    environment: host.world,
    listener: { closed: () => void Object.assign(stranger, { closed: true }) },
  });
  // inviteNext refuses while an invitation is pending, so one left from opening the room has to go
  // first.
  host.room.clearInvite();
  // Reads from the inside out: the host's offer, the stranger's answer, then the host's
  // acceptance.
  await host.room.accept(await link.answer(await host.room.inviteNext()));
  await until(() => link.status().link.state === 'open', host.world);
  return stranger;
}

test('a stranger with bad manners loses his own link, and the others go on filling their seats', async () => {
  const hello = (more: object) => ({
    type: 'direct.hello',
    profile: { name: 'x', faction: 'usa', factionIcon: '', ...more },
  });
  // Each entry has a name, shown when it fails, and the messages sent in turn. The name of 41
  // characters is one over the limit. In 'two greetings' the first is admitted, so the second must
  // also free the seat again.
  const raw: [string, (string | Uint8Array | object)[]][] = [
    ['no text', [new Uint8Array([255, 254])]],
    ['no JSON', ['{{{']],
    ['nothing that we know', [{ type: 'direct.go' }]],
    ['a command too early', [{ type: 'battle.order' }]],
    ['a name that is too long', [hello({ name: 'x'.repeat(41) })]],
    ['a picture from elsewhere', [hello({ factionIcon: 'https://a.example/x.png' })]],
    ['two greetings', [hello({}), hello({})]],
    ['a faction of every record', [hello({ faction: 'constructor' })]],
    ['far too much', Array(40).fill({ type: 'direct.ready', ready: true })],
    ['a flood behind the greeting', [hello({}), ...Array(40).fill({ type: 'direct.seat', slot: 5 })]],
    ['a text that is too long', ['"'.repeat(32_769)]],
  ];
  for (const [name, messages] of raw) {
    const [ann, ben] = openDevices('a', 'b');
    await openRoom(ann, ben);
    const stranger = await openStranger(ann);
    for (const message of messages) stranger.say(message);
    await until(() => stranger.closed, ann.world);
    // Longer than the 100 ms between two tellings, so that Ben has heard of any seat that was
    // given and freed again.
    await pass(200, ann.world);
    expect([ann, ben].map(seats), name).toEqual(['a0 b3', 'a0 b3']);
    expect([ann, ben].map(({ room }) => room.status().state)).toEqual(['waiting', 'waiting']);
    expect(ann.room.start()).toBe(true);
    await enterBattle(ann, ben);
  }
});

test('a guest whose army can’t even be copied keeps nobody out of the battle', async () => {
  const [ann, ben] = openDevices('a', 'b');
  await openRoom(ann, ben);
  const stranger = await openStranger(ann);
  // Arrays nested 5000 deep: valid JSON, but too deep for a copy that goes down level by level.
  const deep = '['.repeat(5000) + ']'.repeat(5000);
  const profile = '{"name":"x","faction":"usa"}';
  const forces = `{"paint":${deep},"roster":{"1:1970":${deep}}}`;
  stranger.say(`{"type":"direct.hello","profile":${profile},"proof":{"key":${deep}},"appearance":${forces}}`);
  // He is admitted all the same. Having named no slot, he gets the first free one, 1.
  await until(() => seats(ann) === 'a0 b3 x1', ann.world);
  expect(ann.room.start()).toBe(true);
  await until(() => typesOf(ben).includes('battle.snapshot'), ann.world);
});

test('a guest who asks all the time makes nobody hear of the room more than ten times a second', async () => {
  const [ann, ben, cat] = openDevices('a', 'b', 'c');
  await openRoom(ann, ben, cat);
  // Lets the news from filling the room run out, so that it is not counted below.
  await pass(1000, ann.world);
  const before = cat.room.status().link?.codec.metrics.rawReceived ?? 0;
  const size = JSON.stringify(cat.room.status().room).length;
  // Up to 25 requests, 40 ms apart, make one second. At one telling per 100 ms Cat should get
  // about ten, not 25; the bounds leave some room on both sides.
  for (let i = 0; i < 25; i++) {
    ben.room.move(i % 2 ? 4 : 5);
    await pass(40, ann.world);
  }
  const heard = (cat.room.status().link?.codec.metrics.rawReceived ?? 0) - before;
  expect(heard / size).toBeGreaterThan(5);
  // Each message also brings the host's proof.
  expect(heard / (size + 350)).toBeLessThan(12);
  expect(ben.room.status().state).toBe('waiting');
});

test('a battle that was cut off goes on with the same devices, and with no others', async () => {
  const [ann, ben, cat] = openDevices('a', 'b', 'c');
  await openRoom(ann, ben, cat);
  ann.room.start();
  await enterBattle(ann, ben, cat);
  // The header for the later restore is taken from the first message that the host's battle was
  // given.
  const start = ann.battles[0].told[0] as unknown as { room: { saveHeader: SaveHeader } };
  const { saveHeader } = start.room;
  const players = [ann, ben, cat].map(({ room }) => room.status().localPlayer);
  ben.room.close();
  await until(() => cat.room.status().state === 'closed', ann.world);

  const reopen = async (...guests: Device[]) => {
    for (const device of [ann, ...guests]) {
      device.room.close();
      device.reopen();
    }
    await openRoom(ann, ...guests);
    await pass(200, ann.world);
  };
  const stranger = openDevice('d', ann);
  // With the same match as the others, the stranger can only be told apart by his seat.
  stranger.resume.match = ann.resume.match;
  // One guest where the saved battle had two: refused for the number alone.
  await reopen(cat);
  await expect(ann.room.restore(saveHeader)).rejects.toThrow('请由原房主邀请全部原玩家后再续局');
  await reopen(cat, stranger);
  await expect(ann.room.restore(saveHeader)).rejects.toThrow('有玩家不属于原局、已另开一局或无法验证原席位');
  // A refused restore leaves the room waiting.
  expect(ann.room.status().state).toBe('waiting');

  // Cat now joins before Ben. Each still gets back the old player id, because keys decide and not
  // the order of joining.
  await reopen(cat, ben);
  await ann.room.restore(saveHeader);
  await enterBattle(ann, ben, cat);
  expect([ann, ben, cat].map(({ room }) => room.status().localPlayer)).toEqual(players);
  expect(ann.battles.at(-1)?.told[0]).toMatchObject({ room: { id: saveHeader.room.id, resume: true } });
});
