import { resumeBackgroundBattle, sendToBackground } from './backgroundBattle';
import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../battle/battleModel';
import type { Checkpoint } from '../battle/state/checkpoint';
import { createDrill } from '../network/drill/localDrill';
import { createAccount } from '../profile/account/terminalAccount';
import type { BattleState } from '../records/battleTypes';
import { allHosts, mountHosting } from './hosting/hostingControls';
import { endHost, switchHost } from './hosting/switchHostedBattle';
import { openLocalSave, readSolo, reclaimSave, writeSolo } from './localSave';
import { beginPointsMatch, finishDeparture } from './matchToken';
import { onBeforeUnload, onPageHide, onPageShow } from './pageHide';
import { quietBattle } from './quietBattle';
import { replayBridge } from './replayBridge';
import { restoreSolo } from './restoreSolo';
import { presentResult } from './result/presentResult';
import { closeLocal, endLocal, startLocal } from './sharedBattle/localDrill';
import { deploy, requestStart } from './startBattle';
import { FakeElement, fakeDocument, type TestPage, testPage } from './testing/testPage';

// What these draw needs a browser.
vi.mock('../map/ground/battlefieldGround');
vi.mock('../map/ground/facilityElements');
vi.mock('./hud/hudPass');

let find: (id: string) => FakeElement;
let page: TestPage;

beforeEach(async () => {
  find = fakeDocument();
  find('deploymentCue').append(new FakeElement(), new FakeElement());
  vi.stubGlobal('indexedDB', new IDBFactory());
  const texts = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => texts.get(key) ?? null,
    setItem: (key: string, text: string) => texts.set(key, text),
  });
  page = await openTab(runningBattle());
  beginPointsMatch(page);
});

/** One more page of the same player. */
async function openTab(state: BattleState): Promise<TestPage> {
  const opened = testPage(state, {
    account: createAccount(localStorage),
    framePump: { wake() {}, stop() {} } as never,
  });
  await openLocalSave(opened);
  mountHosting(opened);
  return opened;
}

/** It asks for its first goals. */
function startedBattle(): BattleState {
  const state = M.create();
  M.start(state, 2, 'usa');
  return state;
}

function giveGoals(state: BattleState): void {
  while (state.phase === 'targeting') M.mapClick(state, 1200, 900, {});
}

function runningBattle(): BattleState {
  const state = startedBattle();
  giveGoals(state);
  M.step(state, 0.05);
  return state;
}

test('a saved battle goes on where it was, as the player’s, and for the match that it belongs to', async () => {
  const { state, rewardToken } = page;
  M.delegate(state);
  const saving = writeSolo(page);
  // What happens from here on is not in the save.
  M.advance(state, 1);
  await saving;
  page.state = M.create();
  page.rewardToken = null;
  await restoreSolo(page, null);
  expect(page.state).toMatchObject({ phase: 'running', elapsed: 0.05, delegated: null });
  const [unit] = page.state.units;
  expect(page.state.actorIndex.get(unit.id)).toBe(unit);
  expect([page.rewardToken, page.battleQuiet, page.paused]).toEqual([rewardToken, false, false]);
});

test('a saved drill goes on as a drill', async () => {
  page.state = createDrill(M, { room: 'home', seed: 7, player: 'a' }, { count: 1 });
  page.state.localSession?.send({ type: 'battle.deploy', x: 1500, y: 1000 });
  await writeSolo(page);
  page.state = M.create();
  await restoreSolo(page, null);
  expect(page.state.networkOpening?.targets).toEqual([{ x: 1500, y: 1000 }]);
  expect(page.state.localSession?.send({ type: 'battle.surrender' })).toBe(true);
});

test('a drill that is decided while its player is among the rooms keeps its last save', async () => {
  await fightInRoom();
  await writeSolo(page);
  page.state.localSession?.send({ type: 'battle.surrender' });
  page.keptForRoom = true;
  quietBattle(page);
  expect(page.state.result).toBeTruthy();
  expect((await readSolo(page))?.record).toMatchObject({ side: 1, record: { version: 1 } });
});

test('a save whose match the account has closed is refused, and nothing else changes', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  await writeSolo(page);
  const { state } = page;
  page.account.beginMatch();
  await restoreSolo(page, null);
  expect(page.state).toBe(state);
  expect(find('resumeSolo').textContent).toBe('存档无法恢复');
  expect(page.savedSolo).toBe(true);
});

test.each([
  ['lacks a list', { formations: undefined }],
  ['can not run', { launchWarnings: true }],
])('a damaged save that %s leaves the battle on display alone', async (_, damage) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  await writeSolo(page);
  const saved = (await readSolo(page)) as { record: Checkpoint };
  Object.assign(saved.record.data, damage);
  await page.saveDB?.put('match', saved, 'last');
  const { state } = page;
  await restoreSolo(page, null);
  expect([page.state === state, state.units.length > 0]).toEqual([true, true]);
  expect(find('resumeSolo').textContent).toBe('存档无法恢复');
});

test('a save that another page has used up is no longer offered', async () => {
  await writeSolo(page);
  const { state, saveDB } = page;
  await saveDB?.delete('match', 'last');
  expect(find('resumeSolo').hidden).toBe(false);
  await restoreSolo(page, null);
  expect([page.state, find('resumeSolo').hidden]).toEqual([state, true]);
});

test.each([true, false])('a save that is read while its dialog is open (%s) goes on there', async (open) => {
  await writeSolo(page);
  const fresh = M.create();
  page.state = fresh;
  Object.assign(find('launchDialog'), { open });
  await restoreSolo(page, 'launchDialog');
  expect(page.state !== fresh).toBe(open);
});

test.each([
  ['a store', () => sendToBackground(Object.assign(page, { saveDB: null }))],
  ['a save', () => Promise.all([sendToBackground(page), writeSolo(page, true)])],
])('without %s the first screen offers what waits in the list, and not a new battle', async (_, leave) => {
  await leave();
  const offered = () => [find('launchResume').hidden, find('launchStart').classes.has('primary')];
  expect(offered()).toEqual([false, false]);
  page.hosting?.endAll();
  expect(offered()).toEqual([true, true]);
});

/** A drill of the player's own room, after its opening. */
async function fightInRoom() {
  const access = { room: 'home', seed: 7, team: 1, player: 'a', settings: { count: 1 } } as const;
  await startLocal(page, access);
  while (page.state.elapsed < 0.1) page.state.localSession?.tick(0.05);
  return access;
}

test.each([
  ['hidden', () => sendToBackground(page)],
  ['under the computer', () => Promise.all([M.delegate(page.state), quietBattle(page)])],
  ['kept for the room', () => Object.assign(page, { keptForRoom: M.delegate(page.state) })],
  ['only saved', () => writeSolo(page).then(() => Object.assign(page, { state: M.create() }))],
  [
    'saved by a page that was opened later',
    () => writeSolo(page).then(() => Object.assign(page, { state: M.create(), savedSolo: false })),
  ],
])('the battle of the player’s room that is %s goes on from there, under his command', async (_, leave) => {
  const access = await fightInRoom();
  const { rewardToken } = page;
  await leave();
  await startLocal(page, access);
  expect(page).toMatchObject({
    rewardToken,
    battleQuiet: false,
    state: { phase: 'running', delegated: null },
  });
  expect([page.state.elapsed, page.hosting?.matches.length]).toEqual([0.1, 0]);
  expect(commanded(page.state).length).toBeGreaterThan(0);
});

test.each([
  ['battle', async () => {}],
  ['drill', fightInRoom],
])(
  'a %s that the computer leads unseen is saved as it goes on, and comes back to its player',
  async (_, begin) => {
    await begin();
    const { state } = page;
    M.delegate(state);
    quietBattle(page);
    await expect.poll(() => page.saveBusy).toBe(false);
    const { elapsed } = state;
    await expect.poll(() => state.elapsed).toBeGreaterThan(elapsed);
    const left = state.elapsed;
    onBeforeUnload(page);
    page.hosting?.endAll();
    await restoreSolo(page, null);
    expect(page.state.elapsed).toBe(left);
    expect(commanded(page.state).length).toBeGreaterThan(0);
  },
);

test.each([
  ['in the list', () => sendToBackground(page)],
  ['behind a dialog', () => quietBattle(page)],
  ['for its first goals', () => sendToBackground(Object.assign(page, { state: startedBattle() }))],
  ['under the computer', () => quietBattle(Object.assign(page, { delegated: M.delegate(page.state) }))],
  ['behind the rooms', () => quietBattle(Object.assign(page, { keptForRoom: M.delegate(page.state) }))],
  ['behind a replay', watchReplay],
])(
  'a battle that waits %s is dropped once its player has gone on with it on another page',
  async (_, leave) => {
    leave();
    const newer = await openTab(M.create());
    await restoreSolo(newer, null);
    giveGoals(newer.state);
    M.advance(newer.state, 1);
    await writeSolo(newer);
    // One that goes on unseen is saved before its player looks at it.
    await writeSolo(page);
    resumeBackgroundBattle(page);
    expect([page.state.phase, page.quietState, page.hosting?.matches]).toEqual(['deployment', null, []]);
    onBeforeUnload(page);
    await restoreSolo(page, null);
    expect(page.state.elapsed).toBe(newer.state.elapsed);
  },
);

function watchReplay(): void {
  const { enter, leave: leaveReplay } = replayBridge(page);
  const archive = { suspend() {}, resume() {}, finish() {} };
  page.historyUI = { archive, leaveReplay } as never;
  enter(Object.assign(M.create(), { phase: 'running', isReplay: true }), false);
}

test('a battle that another page has begun since keeps its save, also when the one here ends', async () => {
  await writeSolo(page);
  const saved = { ...(await readSolo(page)), token: page.account.beginMatch() };
  await page.saveDB?.put('match', saved, 'last');
  await writeSolo(page);
  M.surrender(page.state);
  presentResult(page);
  expect((await readSolo(page))?.token).toBe(saved.token);
});

test.each([
  ['that is fought waits', runningBattle, 1],
  ['without goals makes room', startedBattle, 0],
])('a battle %s when its player has begun another one on another page', async (_, battle, waiting) => {
  page.state = battle();
  sendToBackground(page);
  beginPointsMatch(await openTab(runningBattle()));
  resumeBackgroundBattle(page);
  expect([page.state.phase, page.hosting?.matches.length]).toEqual(['deployment', waiting]);
});

test.each([
  [
    'played its own one to the end',
    1,
    (other: TestPage) => {
      M.surrender(other.state);
      presentResult(other);
    },
  ],
  ['ended its own one in the list', 0, (other: TestPage) => endHost(other, other.state)],
])('a battle is saved again once another page has %s', async (_, completed, end) => {
  const other = await openTab(runningBattle());
  beginPointsMatch(other);
  await writeSolo(other);
  end(other);
  await expect.poll(() => readSolo(page)).toBeUndefined();
  M.advance(page.state, 1);
  await writeSolo(page);
  await restoreSolo(other, null);
  expect(other.state.elapsed).toBe(page.state.elapsed);
  expect(page.account).toMatchObject({ totals: { completed } });
});

test.each([
  ['in the list', () => sendToBackground(page), restoreSolo],
  ['behind a dialog', () => quietBattle(page), restoreSolo],
  ['behind the rooms', () => Object.assign(page, { keptForRoom: M.delegate(page.state) }), allHosts],
])(
  'a battle that waits %s is saved again when its player goes on with it, and not with one that he has called up elsewhere',
  async (_, leave, takeBack) => {
    leave();
    const other = await openTab(startedBattle());
    beginPointsMatch(other);
    await writeSolo(other);
    await takeBack(page, null);
    await expect.poll(async () => (await readSolo(page))?.token === page.rewardToken).toBe(true);
    M.surrender(page.state);
    presentResult(page);
    expect(page.account).toMatchObject({ totals: { completed: 1 } });
  },
);

test('a battle that is fought on another page keeps its save when its player goes on with the one here', async () => {
  const other = await openTab(runningBattle());
  beginPointsMatch(other);
  await writeSolo(other);
  await reclaimSave(page);
  expect((await readSolo(page))?.token).toBe(other.rewardToken);
});

test('a battle of one’s room that has made room before its first goals begins anew there, and counts', async () => {
  const access = { room: 'home', seed: 7, team: 1, player: 'a', settings: { count: 1 } } as const;
  const other = await openTab(M.create());
  await startLocal(other, access);
  await writeSolo(other);
  await reclaimSave(page);
  const later = await openTab(M.create());
  await startLocal(later, access);
  expect(later.rewardToken).not.toBeNull();
});

test('a battle that was played to its end elsewhere counts once, though its page slept and hears only of a later one', async () => {
  await writeSolo(page);
  await endElsewhere();
  const other = await openTab(runningBattle());
  beginPointsMatch(other);
  await writeSolo(other);
  await endElsewhere();
  await writeSolo(page);
  M.surrender(page.state);
  presentResult(page);
  expect(page.account).toMatchObject({ totals: { completed: 2 } });
});

async function endElsewhere(): Promise<void> {
  const tab = await openTab(M.create());
  await restoreSolo(tab, null);
  M.surrender(tab.state);
  presentResult(tab);
}

test('a battle that waits in the list makes room for that of one’s room, and is never saved in its place', async () => {
  sendToBackground(page);
  const other = page;
  page = await openTab(M.create());
  const access = await fightInRoom();
  await writeSolo(page);
  page = other;
  resumeBackgroundBattle(page);
  await readSolo(page);
  await startLocal(page, access);
  sendToBackground(page);
  await restoreSolo(page, null);
  expect(page.state.localRoom).toBe(access.room);
});

test('a battle of one’s room that begins anew, since its save is gone, is no older state of another page’s', async () => {
  const access = await fightInRoom();
  await restoreSolo(await openTab(M.create()), null);
  await writeSolo(page, true);
  page = await openTab(M.create());
  await startLocal(page, access);
  const { state } = page;
  resumeBackgroundBattle(page);
  expect(page.state).toBe(state);
});

test('a page whose battle only waits leaves the save alone: another one may have a newer battle', async () => {
  for (const leave of [quietBattle, sendToBackground]) {
    leave(page);
    await writeSolo(page, true);
    onBeforeUnload(page);
    onPageHide(page);
    expect(await readSolo(page)).toBeUndefined();
  }
});

test.each([
  ['waits', () => sendToBackground(page)],
  ['is on display', () => M.delegate(page.state)],
])('a battle that %s and is ended in the list is not offered as the last one', async (_, host) => {
  const { state } = page;
  await writeSolo(page);
  host();
  endHost(page, state);
  await expect.poll(() => page.savedSolo).toBe(false);
  expect(find('resumeSolo').hidden).toBe(true);
});

test('a drill begins under its player’s command, though the computer has the battle that he kept', async () => {
  M.delegate(page.state);
  await fightInRoom();
  // His officers would take over within a second.
  while (page.state.elapsed < 1.1) page.state.localSession?.tick(0.05);
  expect(commanded(page.state).length).toBeGreaterThan(0);
});

test('a battle that its player ends in his room is gone, though it waits unseen', async () => {
  const access = await fightInRoom();
  sendToBackground(page);
  closeLocal(page, access);
  expect(page.hosting?.matches).toHaveLength(1);
  endLocal(page, access);
  expect(page.hosting?.matches).toHaveLength(0);
  await expect.poll(() => page.savedSolo).toBe(false);
});

test('a battle that its player ends in his room on another page waits no longer', async () => {
  const access = await fightInRoom();
  sendToBackground(page);
  endLocal(await openTab(M.create()), access);
  await expect.poll(() => readSolo(page)).toBeUndefined();
  resumeBackgroundBattle(page);
  expect(page.hosting?.matches).toHaveLength(0);
});

test('a dialog suspends the battle, which then goes on without the save', async () => {
  const { state } = page;
  quietBattle(page);
  expect([page.quietState, page.battleQuiet, state.delegated]).toEqual([state, true, undefined]);
  page.saveDB = null;
  await restoreSolo(page, null);
  expect([page.state, page.quietState, page.battleQuiet]).toEqual([state, null, false]);
});

test.each([
  ['in the list', (state: BattleState) => switchHost(page, state, true)],
  ['as the last one', () => restoreSolo(page, 'launchDialog')],
])(
  'a battle whose page is hidden waits among the hosted ones, and goes on as it was when its player takes it %s',
  (_, takeBack) => {
    const { state } = page;
    const before = structuredClone(state.formations);
    sendToBackground(page);
    expect(page.state).not.toBe(state);
    expect([page.hosting?.matches, page.hosting?.running]).toEqual([[state], []]);
    expect([state.formations, state.delegated]).toEqual([before, expect.anything()]);

    takeBack(state);
    expect([page.state, page.hosting?.matches, page.battleQuiet]).toEqual([state, [], false]);
    expect([state.formations, state.delegated]).toEqual([before, null]);
  },
);

test('whoever watches a hosted battle leaves it to the computer until he takes it back', () => {
  const { state } = page;
  sendToBackground(page);
  switchHost(page, state, false);
  expect([page.state, commanded(state)]).toEqual([state, []]);
  switchHost(page, state, true);
  expect(commanded(state).length).toBeGreaterThan(0);
});

/** Regiments with people in them that no officer leads. */
function commanded(state: BattleState) {
  return state.formations.filter(
    ({ id, officerId }) => !officerId && state.units.some((unit) => unit.formationId === id),
  );
}

test('the list of hosted battles opens over a battle, whose last save nobody waits for', async () => {
  await writeSolo(page);
  const { state } = page;
  page.battleQuiet = false;
  M.advance(state, 1);
  allHosts(page);
  await page.saveDB?.count('match');
  expect(page.state).toBe(state);
});

test('who looks away from a result finds it as it was', () => {
  M.surrender(page.state);
  page.battleQuiet = false;
  sendToBackground(page);
  resumeBackgroundBattle(page);
  expect([page.battleQuiet, page.state.result?.reason]).toEqual([false, 'surrender']);
});

test('who looks away before he has given all goals is asked for them again', () => {
  page.state = M.create();
  M.start(page.state, 3, 'usa');
  M.mapClick(page.state, 1200, 900, {});
  const cue = find('deploymentCue');
  sendToBackground(page);
  expect(cue.classes.has('visible')).toBe(false);
  resumeBackgroundBattle(page);
  expect(cue.classes.has('visible')).toBe(true);
  expect(cue.children).toMatchObject([{ textContent: '在屏幕点击2次' }, {}]);
});

test('a replay covers a battle only when that is saved: the page may be closed behind it', async () => {
  M.advance(page.state, 1);
  const { elapsed } = page.state;
  replayBridge(page).enter(M.create(), false);
  await expect.poll(() => readSolo(page)).toMatchObject({ record: { data: { elapsed } } });
});

test('a battle that begins on the field behind a hidden one gets the rules that the panel shows', () => {
  const reset = vi.fn();
  Object.assign(page, { performanceControls: { reset } });
  sendToBackground(page);
  requestStart(page);
  expect(reset).toHaveBeenCalledTimes(1);
});

test('a battle that ends while its player watches a replay stands on display after it', () => {
  const { state } = page;
  page.hosting?.add(state);
  const replays = replayBridge(page);
  replays.enter(M.create(), false);
  page.hosting?.end(state);
  replays.leave();
  expect([page.state === state, state.units.length > 0]).toEqual([true, true]);
});

test('a battle that hosting refuses stays on display', () => {
  const { state } = page;
  page.hosting?.close();
  sendToBackground(page);
  expect(page.state).toBe(state);
});

test('a page that comes back from the browser’s cache offers its battle, and can host again', () => {
  const { state } = page;
  onPageHide(page);
  sendToBackground(page);
  expect(page.hosting?.closed).toBe(true);
  onPageShow(page, { persisted: true } as PageTransitionEvent);
  expect([page.state, page.quietState, page.hosting?.closed]).toEqual([state, state, false]);
  expect(find('resumeSolo').hidden).toBe(false);
});

test('leaving a rewarded battle loses it; without a reward there is nothing to lose', () => {
  finishDeparture(page, false);
  expect(page.state.result).toMatchObject({ outcome: 'defeat', reason: 'departure', abandoned: true });
  page.state = runningBattle();
  page.rewardToken = null;
  finishDeparture(page, false);
  expect(page.state.result).toBeNull();
});

test('whoever leaves a shared battle reads what both sides have lost there', () => {
  const { state } = page;
  state.network = { player: 'a', room: 'room', team: 0 };
  Object.assign(state.losses, { vehicles: 2 });
  Object.assign(state.enemyLosses, { infantry: 3 });
  finishDeparture(page, false);
  expect(page.state.result?.score.totals).toEqual([3, 10]);
});

test('whoever fights without a reward hears it when his battle begins', () => {
  page.state = M.create();
  page.account.beginMatch = () => '';
  const forces = { count: 1, artillery: 0, rocket: 0, scouts: 0, modernWaves: 0, paint: 'default', mode: '' };
  const sides = { faction: 'usa', enemyFaction: 'china', ownEra: 'cross', enemyEra: 'cross' } as const;
  deploy(page, { ...forces, ...sides, mapId: 'dunes', persona: 'random', strategy: 'advance' });
  expect(page.state.phase).toBe('targeting');
  expect(find('battleNotices').children).toMatchObject([
    { textContent: '战绩未登记 · 本机未能建立新的结算记录' },
  ]);
});
