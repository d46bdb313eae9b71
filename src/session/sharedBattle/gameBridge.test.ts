import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { network } from '../../battle/players/networkModel';
import { create } from '../../battle/state/createBattle';
import { openedRoom, seatedBattle } from '../../direct/authority/testing/seatedBattle';
import { selectFormation } from '../../map/commands/commandActions';
import type { GameBridge } from '../../network/gameBridge';
import { createNetworkMotion } from '../../network/motion/networkMotion';
import type { BattleSnapshot, SeatState } from '../../network/wire/battlePackets';
import { isScreenClean } from '../../page/cleanScreen';
import { createAccount } from '../../profile/account/terminalAccount';
import type { PersonalProfile } from '../../records/battleTypes';
import type { Packet } from '../../records/orderPackets';
import { departFromBattle } from '../rematch';
import { presentResult } from '../result/presentResult';
import { FakeElement, fakeDocument, type TestPage, testPage } from '../testing/testPage';
import { gameBridge } from './gameBridge';

// What these draw needs a browser.
vi.mock('../../map/ground/battlefieldGround');
vi.mock('../../map/ground/facilityElements');
vi.mock('../hud/hudPass');

let page: TestPage;
let bridge: GameBridge;

beforeEach(() => {
  // Timeouts and performance.now move together when a test advances the clock. Promises aren't
  // faked, so async code still settles in the usual way.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  fakeDocument()('deploymentCue').append(new FakeElement(), new FakeElement());
  // The storage answers null and keeps nothing, so an account from one test can't reach the next.
  page = testPage(create(), {
    account: createAccount({ getItem: () => null, setItem() {} }),
    networkMotion: createNetworkMotion(),
    framePump: { wake() {}, stop() {} } as never,
  });
  bridge = gameBridge(page);
});

afterEach(() => {
  vi.useRealTimers();
  // Takes back the replaced document and OrvDirectGame, which would otherwise decide the outcome
  // of later tests.
  vi.unstubAllGlobals();
});

/** What a player gets when he comes, as it leaves a line. */
function snapshotFor(player: string, room = openedRoom({ left: 'a', right: 'b' })): SeatState {
  // What this first call returns is discarded; the snapshot is read from the first message found
  // after the join.
  room.mail(player);
  room.join(player);
  const [{ state }] = room.mail(player) as BattleSnapshot[];
  // The fixed match id makes snapshots from different rooms count as the same match, unless a test
  // overrides it.
  return JSON.parse(JSON.stringify({ ...state, network: { ...state.network, matchId: 'room:1' } }));
}

test('the same battle keeps its match and its view, another one begins anew', () => {
  const state = snapshotFor('b');
  bridge.snapshot(state);
  const { rewardToken } = page;
  expect(rewardToken).toBeTruthy();
  // Zoom 4 serves as a mark: it survives a renewed battle, while a replaced one shows zoom 1.
  page.camera.focus({ x: 500, y: 500 }, 4);
  bridge.disconnected();
  expect(page.paused).toBe(true);

  // The clone keeps this packet independent of whatever the page took over from the first one.
  bridge.snapshot(structuredClone(state));
  expect([page.rewardToken, page.camera.zoom, page.paused]).toEqual([rewardToken, 4, false]);
  bridge.snapshot({ ...state, network: { ...state.network, matchId: 'room:2' } });
  expect([page.rewardToken === rewardToken, page.camera.zoom]).toEqual([false, 1]);
});

test('a battle that was decided while its player was away counts for him, once', () => {
  const room = openedRoom({ left: 'a', right: 'b' });
  bridge.snapshot(snapshotFor('b', room));
  const { rewardToken } = page;
  // He has loaded the page anew.
  Object.assign(page, { state: create(), rewardToken: null, rewardIdentity: null });
  // Now the snapshot for b carries a result, so the battle no longer counts by itself. The token
  // comes back because the account still has the match open under the key room:1.
  room.session.giveUp('a');
  bridge.snapshot(snapshotFor('b', room));
  expect(page.rewardToken).toBe(rewardToken);
  presentResult(page);
  // Presenting the result has closed the match in the account. The same decided battle therefore
  // finds no open match, and no token is issued a second time.
  bridge.snapshot(snapshotFor('b', room));
  expect([page.rewardToken, page.account.currentMatch]).toEqual([null, null]);
});

test('a battle that comes anew ends the choice of a point, and keeps what was chosen in the panel', () => {
  const state = snapshotFor('b');
  const { formations = [] } = state;
  // A second formation with its own era gives the test a choice that differs from the first
  // formation.
  formations.push({ ...formations[0], id: 'modern', era: '2030' });
  bridge.snapshot(structuredClone(state));
  selectFormation(page, 'modern');
  // This order waits for a point on the map, which clears the screen. The renewed battle must end
  // that wait, yet keep the era and the shape.
  network.input(page.state, 'rush', '尖刺', 'b');
  expect(isScreenClean()).toBe(true);

  bridge.snapshot(structuredClone(state));
  expect(isScreenClean()).toBe(false);
  expect(page.state).toMatchObject({ activeEra: '2030', marchShape: '尖刺', inputMode: { kind: 'none' } });
});

test('a battle that was kept comes anew without waking up behind the room of its player', () => {
  // Without an active direct client the bridge would clear keptForRoom before it applies the
  // snapshot, and the battle would wake.
  vi.stubGlobal('OrvDirectGame', { direct: { client: { active: true } } });
  const state = snapshotFor('b');
  bridge.snapshot(structuredClone(state));
  bridge.suspendBattle();
  page.keptForRoom = true;
  bridge.snapshot(structuredClone(state));
  expect(page).toMatchObject({ battleQuiet: true, paused: true });
});

test('whoever waits eight minutes for a lost battle has won it, unless it came back or he was not there', () => {
  const wait = () => {
    // 480,000 ms are the eight minutes. A call also moves the clock for what follows, so the order
    // of the cases matters.
    vi.advanceTimersByTime(480_000);
    return page.state.result?.disconnected ?? false;
  };
  const state = snapshotFor('a');
  bridge.snapshot(structuredClone(state));
  bridge.disconnected();
  // The battle has come back, so the wait that began one line above must not end in a victory.
  bridge.snapshot(structuredClone(state));
  expect(wait()).toBe(false);
  vi.stubGlobal('document', { ...document, hidden: true });
  bridge.disconnected();
  expect(wait()).toBe(false);
  vi.stubGlobal('document', { ...document, hidden: false });
  // With true the battle is paused as well, but waiting brings no victory.
  bridge.disconnected(true);
  expect([page.paused, wait()]).toEqual([true, false]);
  bridge.disconnected();
  vi.advanceTimersByTime(300_000);
  // A repeated report starts the wait anew. After two stretches of 300 seconds, 600 have passed
  // since the first report but 300 since the second, which is less than 480, so there is no result
  // yet.
  bridge.disconnected();
  vi.advanceTimersByTime(300_000);
  expect(page.state.result).toBeNull();
  expect(wait()).toBe(true);
  expect(page.state.phase).toBe('victory');
});

test('whoever gives a battle up leaves it, and has lost to the other player', () => {
  const leaveBattle = vi.fn();
  page.lobbyUI = { leaveBattle } as never;
  bridge.snapshot({ ...snapshotFor('a'), opponentPlayerName: 'Ben' });
  // Giving up writes the result into the state on this page at once, with the opponent's name from
  // the snapshot, and tells the lobby one time.
  departFromBattle(page);
  expect(page.state.result).toMatchObject({ abandoned: true, opponent: { type: 'player', name: 'Ben' } });
  expect(leaveBattle).toHaveBeenCalledTimes(1);
});

test('news of the opening count only for the battle that is shown, and before its first second', () => {
  const state = snapshotFor('a', seatedBattle({ left: 'a', right: 'b' }));
  bridge.snapshot(state);
  const { network, networkOpening } = state;
  // Builds news that would be accepted; a case overrides the one field that should make it fail.
  const news = (changes: object) => ({
    type: 'battle.opening' as const,
    elapsed: 0 as const,
    phase: 'running' as const,
    network,
    networkOpening: { remainingMs: 1000, submitted: 1 },
    ...changes,
  });
  expect(networkOpening).toBeTruthy();
  // At 0.05 the battle is already running, so news of its opening comes too late.
  expect(bridge.openingSnapshot(news({ elapsed: 0.05 }))).toBe(false);
  expect(bridge.openingSnapshot(news({ network: { ...network, matchId: 'other' } }))).toBe(false);
  expect(bridge.openingSnapshot(news({}))).toBe(true);
  expect(page.state.networkOpening?.remainingMs).toBe(1000);
});

test('a drill takes commands, keeps its markers to itself, goes on when it is asked for again, and ends by its name', () => {
  const drill = { room: 'home', seed: 7 };
  const surrender = { type: 'battle.surrender' };
  // Before a drill has begun there is no local session, and the command is refused.
  expect(bridge.sendLocal(surrender)).toBe(false);
  // Team 1 gets a drill; another team would get a battle of its own through the deployment.
  bridge.startLocal({ ...drill, team: 1, player: 'a', settings: { count: 1 } });
  const { state: shown, rewardToken } = page;
  expect(bridge.sendLocal({ type: 'battle.deploy', x: 1500, y: 1000 })).toBe(true);
  const marker = { markerId: 'm1', kind: 'target', x: 900, y: 900, color: 'blue' };
  // Markers are put on the map directly, without passing through the drill's session.
  expect(bridge.sendLocal({ type: 'battle.ping-map', ...marker })).toBe(true);
  expect([...page.mapSignals.keys()]).toEqual(['m1']);
  bridge.sendLocal({ type: 'battle.clear-map', markerId: 'm1' });
  expect(page.mapSignals.size).toBe(0);

  bridge.suspendBattle();
  // Seed 8 names a different drill, so this call must change nothing. The start after it finds the
  // same room and seed on display and resumes that very record with its token.
  bridge.closeLocal({ ...drill, seed: 8 });
  bridge.startLocal({ ...drill, team: 1 });
  expect([page.state === shown, page.rewardToken, page.paused]).toEqual([true, rewardToken, false]);
  bridge.closeLocal(drill);
  expect([page.state.phase, page.state.localSession, page.battleQuiet]).toEqual([
    'deployment',
    undefined,
    true,
  ]);
});

test('whoever kept his battle while he was in the room commands it when he is back, and until then it stays kept', () => {
  const send = vi.fn((_: Packet) => true);
  const rejoinWorld = vi.fn(async () => {});
  const state = snapshotFor('a');
  const play = { active: true, send, rejoinWorld, forgetWorld() {} };
  page.lobbyUI = play as never;
  // Lists, for the packets sent so far, whether the player's officers were to lead.
  const led = () => send.mock.calls.map(([{ personal }]) => (personal as PersonalProfile).hosted);

  vi.stubGlobal('OrvDirectGame', { direct: { client: { active: true } } });
  bridge.snapshot(structuredClone(state));
  page.keptForRoom = true;
  bridge.snapshot(structuredClone(state));
  expect(page.keptForRoom).toBe(true);
  // Coming back clears the flag and sends the loadout with hosted false. The second call must send
  // it again, hence two entries.
  bridge.resumeNetwork();
  // A battle that goes on after a break has the loadout of the moment at which it was saved.
  bridge.resumeNetwork();
  expect([page.keptForRoom, led()]).toEqual([false, [false, false]]);
  // Whoever goes while he still could choose his first targets has told nobody yet.
  bridge.snapshot({ ...structuredClone(state), networkOpening: { remainingMs: 1000 } });
  // The record on display still has an opening. The next snapshot ends it while the battle is
  // kept, and that is when the loadout with hosted true goes out.
  page.keptForRoom = true;
  bridge.snapshot(structuredClone(state));
  expect(led().at(-1)).toBe(true);
  // Once it is cut, its room offers to go on with it.
  bridge.disconnected();
  expect(page.keptForRoom).toBe(false);

  // On the world server his line ends when he goes to the rooms.
  vi.stubGlobal('OrvDirectGame', undefined);
  Object.assign(page, { keptForRoom: true, lobbyUI: { ...play, active: false } });
  // Asking for the kept battle calls for the world once. The flag stays until a snapshot arrives,
  // which clears it because no direct client is active.
  bridge.openHosted();
  expect([page.keptForRoom, rejoinWorld.mock.calls.length]).toEqual([true, 1]);
  bridge.snapshot(structuredClone(state));
  expect(page.keptForRoom).toBe(false);
});
