/*
 * Plays whole providers against each other on test pages, with a nearby service made of a shared
 * map in place of the device's. openPlayers builds the players, show makes them visible and waits
 * until each has an invitation, and look then hands the announced rooms to the hosts. Time moves
 * through the first player's world by pass and until, so a test decides what happens before a
 * timer runs. The variables look and endScan belong to the whole file and are replaced as players
 * are opened and scans begin.
 */
import { expect, test } from 'vitest';
import { DEFAULTS } from '../../roomSettings';
import { INVITATION_RULES, RULES } from '../testing/testEnvironment';
import { openTestPage, type TestPage } from '../testing/testPage';
import { pass, profileOf, until } from '../testing/testRoom';
import { createDirectProvider, type DirectPlayProvider } from './directProvider';
import type { NearbyAnswer, NearbyService } from './nearbyBridge';

/**
 * A test page with its provider. The provider asks for permitted and occupied through functions,
 * so a test changes them by plain assignment. The list asked holds the operations requested of the
 * nearby service, in order.
 */
interface Player extends TestPage {
  provider: DirectPlayProvider;
  asked: string[];
  permitted: boolean;
  occupied: boolean;
}

/** A room in which all devices see each other, always. */
function openPlayers(...names: string[]): Player[] {
  // Announced rooms by the name of their host. The same name serves as the exchange by which an
  // answer finds its way back.
  const hosts = new Map<string, { room: NearbyAnswer; offer: string; hear(event: NearbyAnswer): void }>();
  const players: Player[] = [];
  const nearbyOf = (name: string, asked: string[]): NearbyService => {
    let hear: (event: NearbyAnswer) => void = () => {};
    return {
      available: true,
      async request(op, payload = {}) {
        asked.push(op);
        const { offer, summary, target, exchange, answer } = payload as Record<string, string>;
        // Object turns a missing target into an empty object, so operations without one get
        // undefined here instead of throwing.
        const wanted = Object(target).id;
        if (op === 'stop') hosts.delete(name);
        if (op === 'scan') {
          // Stays open until the test calls endScan, as no code is ever found.
          return new Promise((_, reject) => {
            endScan = () => reject(new Error('扫码已结束'));
          });
        }
        if (op === 'answer') hosts.get(exchange)?.hear({ type: 'answer', answer });
        if (op === 'join') {
          const [found] = [...hosts].filter(([, { room }]) => room.id === wanted);
          if (!found) throw new Error('房间已关闭');
          return { offer: found[1].offer, exchange: found[0] };
        }
        // A start without an offer announces nothing, and neither do the operations that have no
        // branch of their own.
        if (op !== 'start' || !offer) return {};
        const room = { ...Object(summary), id: JSON.parse(offer).room, rules: INVITATION_RULES };
        // The inner arrow looks hear up at each call, so it reaches the subscriber even if that
        // one came later than the announcement.
        hosts.set(name, { room, offer, hear: (event) => hear(event) });
        return { descriptor: room };
      },
      subscribe(hearer) {
        hear = hearer;
        return () => {};
      },
      dispose() {},
    };
  };
  for (const name of names) {
    const asked: string[] = [];
    // The page exists before its provider does, so a change reported that early is passed over.
    const changed = () => player.provider?.changed();
    const page = openTestPage(players[0], { changed, closed: changed });
    // Object.assign adds to the page itself, so the player and the page are one object, and the
    // closures below see what a test assigns later.
    const player: Player = Object.assign(page, { asked, permitted: true, occupied: false }) as never;
    const nearby = nearbyOf(name, asked);
    player.provider = createDirectProvider({
      client: page.client,
      nearby,
      owner: { info: () => ({ available: true, permitted: player.permitted, rules: RULES }) },
      profile: () => profileOf(name),
      settings: () => DEFAULTS,
      occupied: () => player.occupied,
      environment: page.world,
    });
    players.push(player);
  }
  look = () => {
    // The first two entries are malformed on purpose: one has a number as its id, the other has
    // empty rules. The first test expects neither among the rooms found.
    const rooms = [{ id: 5 }, { id: 'old', rules: {} }, ...[...hosts.values()].map(({ room }) => room)];
    for (const { hear } of hosts.values()) hear({ type: 'rooms', rooms });
  };
  return players;
}

/** The camera is put away. */
let endScan = () => {};

/** Tells everybody who is there. */
let look = () => {};

const stateOf = ({ provider }: Player) => provider.getState().state;
/**
 * Gives the seats as one text, such as "a0 b3" for a in slot 0 and b in slot 3, or undefined
 * without a room.
 */
const seatsOf = ({ provider }: Player) =>
  (provider.getState().ownRoom as { roster: { name: string; slot: number }[] } | null)?.roster
    .map(({ name, slot }) => name + slot)
    .join(' ');

async function show(...players: Player[]): Promise<void> {
  for (const { provider } of players) provider.setVisible(true);
  await until(() => players.every(({ provider }) => isOffered(provider)), players[0].world);
  look();
}

/**
 * The provider throws while it has no invitation. That becomes false here, so until can go on
 * asking.
 */
function isOffered(provider: DirectPlayProvider): boolean {
  try {
    return provider.invitation() !== '' && !provider.getState().busy;
  } catch {
    return false;
  }
}

test('players who look at the rooms find each other, sit down and fight', async () => {
  const [ann, ben, cat] = openPlayers('a', 'b', 'c');
  await show(ann, ben, cat);
  const found = ben.provider.getState().rooms as { id: string; roster: { name: string }[] }[];
  expect(found.map(({ roster: [{ name }] }) => name)).toEqual(['a', 'c']);
  // An unknown id finds no room in the map, and joinTarget answers a missing target with the same
  // words as a wrong version.
  await expect(ben.provider.join('gone')).rejects.toThrow('双方游戏版本不一致，请先更新');
  const joining = ben.provider.join(found[0].id);
  // The join isn't awaited yet, but it has already set busy, so a second exclusive action is
  // turned away.
  await expect(ben.provider.start()).rejects.toThrow('正在处理直连请求，请稍后重试');
  await joining;
  // Waiting for Ann's next invitation matters: the one that Ben used can't seat Cat as well.
  await until(() => seatsOf(ben) === 'a0 b3' && isOffered(ann.provider), ann.world);
  look();
  await cat.provider.join(found[0].id, 4);
  await until(() => seatsOf(ben) === 'a0 b3 c4', ann.world);
  await expect(ben.provider.start()).rejects.toThrow('请等待双方准备');

  // Whoever looks away keeps the guests that he has, and gets no more.
  ann.provider.setVisible(false);
  await pass(500, ann.world);
  expect([seatsOf(ann), ann.asked.at(-1), isOffered(ann.provider)]).toEqual(['a0 b3 c4', 'stop', false]);
  ann.provider.setVisible(true);
  // Becoming visible starts a round of advertising, and start would be refused while that is busy.
  await until(() => isOffered(ann.provider), ann.world);
  await ann.provider.start();
  await until(() => [ann, ben, cat].every(({ client }) => client.ready), ann.world);
  ann.client.leaveBattle();
  await until(() => stateOf(ben) === 'inviting', ann.world);
});

test('an invitation is renewed in time, and nobody is invited while the player may not or looks away', async () => {
  const [ann] = openPlayers('a');
  await show(ann);
  const first = ann.provider.invitation();
  // Just short of the 90 seconds after which an invitation is replaced. The 2 seconds further down
  // go past them.
  await pass(89_000, ann.world);
  expect(ann.provider.invitation()).toBe(first);
  await pass(2000, ann.world);
  const second = ann.provider.invitation();
  expect(second).not.toBe(first);
  await expect(ann.provider.acceptCode(first, '{}')).rejects.toThrow('邀请已更新，请重新生成房间码');
  expect(await ann.provider.renewInvitation?.()).not.toBe(second);

  const scan = ann.provider.scan();
  // The scan keeps the provider busy for longer than an invitation lasts, so the renewal can't
  // happen in between. A usable invitation has to come back once the scan has ended.
  await pass(121_000, ann.world);
  endScan();
  await expect(scan).rejects.toThrow('扫码已结束');
  await until(() => isOffered(ann.provider), ann.world);

  ann.occupied = true;
  ann.provider.ownershipChanged();
  await pass(100, ann.world);
  expect([stateOf(ann), isOffered(ann.provider)]).toEqual(['closed', false]);
  ann.occupied = false;
  ann.provider.ownershipChanged();
  await until(() => isOffered(ann.provider), ann.world);
  ann.provider.setVisible(false);
  await pass(100, ann.world);
  // Looking away with no guest in the room drops it, so no connection may stay open.
  expect([stateOf(ann), ann.world.network.peers.every(({ closed }) => closed)]).toEqual(['closed', true]);
  ann.permitted = false;
  ann.provider.setVisible(true);
  await pass(100, ann.world);
  expect(ann.provider.getState()).toMatchObject({ state: 'closed', message: '管理平台已关闭直连' });
});

test('a guest who has answered gets in, whatever the host presses meanwhile, and a room that is closed holds nobody', async () => {
  const [ann, ben] = openPlayers('a', 'b');
  await show(ann, ben);
  const offer = ann.provider.invitation();
  let answer = '';
  // The answer is kept instead of being delivered, so the test can choose what happens around its
  // acceptance.
  await ben.provider.joinCode?.(offer, (text) => {
    answer = text;
  });
  const accepted = ann.provider.acceptCode(offer, answer);
  // Refused because the invitation has been answered: renewing it now would shut out the guest who
  // is on his way.
  await expect(ann.provider.renewInvitation?.()).rejects.toThrow('正在处理直连请求，请稍后重试');
  await expect(ann.provider.acceptCode(offer, answer)).rejects.toThrow('Direct answer not expected');
  await accepted;
  await until(() => seatsOf(ben) === 'a0 b3', ann.world);
  ann.client.leaveBattle();
  await until(() => ben.closed.length > 0, ann.world);
  expect(ben.provider.getState().ownRoom).toBeNull();
});

test('a room stays where its players have met, and follows its host’s look when they have gone', async () => {
  const [ann, ben] = openPlayers('a', 'b');
  for (const { provider } of [ann, ben]) provider.setWorld?.(true);
  await show(ann, ben);
  const offer = ann.provider.invitation();
  await ben.provider.joinCode?.(offer, (answer) => ann.provider.acceptCode(offer, answer));
  await until(() => seatsOf(ann) === 'a0 b3', ann.world);
  ann.provider.setWorld?.(false);
  await pass(500, ann.world);
  // Ann no longer looks at the world, but her guest keeps the room there, so nothing may have been
  // announced nearby.
  expect([seatsOf(ann), ann.asked.includes('start')]).toEqual(['a0 b3', false]);
  await ben.provider.leave();
  // With the guest gone, onChange makes up for the switch that was put off, and the room is
  // announced nearby.
  await until(() => ann.asked.at(-1) === 'start', ann.world);
});

test('a way into another room that leads nowhere ends in a room of one’s own', async () => {
  const [ann, ben] = openPlayers('a', 'b');
  await show(ann, ben);
  const refused = () => Promise.reject(new Error('没有回答'));
  const { joinCode } = ben.provider;
  await expect(joinCode?.(ann.provider.invitation(), refused)).rejects.toThrow('没有回答');
  // Checked before time moves on, since the round that opens Ben's own room clears the message.
  expect(ben.provider.getState().message).toBe('没有回答');
  await until(() => isOffered(ben.provider), ann.world);
  look();
  const [room] = ben.provider.getState().rooms as { id: string }[];
  ann.provider.setVisible(false);
  // Ben still has the room in his list, as look hasn't run since Ann withdrew it. The nearby
  // service is the one to refuse.
  await expect(ben.provider.join(room.id)).rejects.toThrow('房间已关闭');
  await until(() => isOffered(ben.provider), ann.world);
  await show(ann);
  // Nobody carries the answer back.
  await joinCode?.(ann.provider.invitation(), () => {});
  // The join itself succeeded, so no error brings Ben back. His own room has to return after the
  // attempt has run out.
  await pass(21_000, ann.world);
  expect([stateOf(ben), isOffered(ben.provider)]).toEqual(['inviting', true]);
});
