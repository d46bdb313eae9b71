/*
 * Plays orders through press, move and release, badges and command buttons, and checks what
 * becomes of the battle or, when it is shared, of the packets sent. The setup before a test builds
 * a new fake document, battle and page, and a nested setup may then choose a regiment or share the
 * battle. Taps and drags are given in world units and go through the page's camera to screen
 * pixels and back. Steps within a test build on each other: an input mode left by one tap decides
 * what the next one means.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { balanceOfficers } from '../../battle/officers/balanceOfficers';
import { actor } from '../../battle/state/actorFactory';
import { formation, openedBattle } from '../../battle/testing/openedBattle';
import { askForGoals } from '../../page/deploymentCue';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import type { Actor, Formation, Point } from '../../records/battleTypes';
import { sanitize } from '../../rules/loadout/cleanLoadout';
import { type FakeElement, fakeDocument, type TestPage, testPage } from '../../session/testing/testPage';
import { activateBadge } from '../badges/badgeActivation';
import { onEscape } from '../commands/cancelOrder';
import { chooseCount, onCommandsClick, runCommand, selectFormation } from '../commands/commandActions';
import { formationUI } from '../commands/commandPanel';
import { movePointer } from '../gestures/pointerMove';
import { pressPointer } from '../gestures/pointerPress';
import { releasePointer } from '../gestures/pointerRelease';
import { orderOverlay } from '../placement/orderOverlay';
import { localBases } from '../view/ownSide';
import { distributeOfficers, officerEraButtons, takeOverFormation } from './officerControls';
import { commitMapOrder } from './orderCommit';
import { orderStatus } from './orderStatusTexts';
import { applyPersonalCurrent } from './personalLoadout';
import { QuickDefense } from './quickDefense';
import { commitQuickDefense, mountQuickButtons } from './quickOrderButtons';

// Orders given as a player gives them: on badges, buttons and the map. What is drawn is checked elsewhere.
vi.mock('../../battle/officers/balanceOfficers', { spy: true });
vi.mock('../badges/worldBadges', () => ({ updateBadges() {} }));
// The rest of the module stays real; only the placing of the quick defence button is replaced. The
// test that needs the real placing imports it by `importActual`.
vi.mock('../badges/quickButtonPlacement', async (original) => ({
  ...(await original<object>()),
  positionQuickDefend() {},
}));
vi.mock('../overview/overviewCanvas', () => ({ drawCanvas() {} }));
vi.mock('../overview/annotationLayers', () => ({ updateMarkers() {} }));
vi.mock('../signals/markerBar', () => ({ submitMarker: vi.fn() }));
vi.mock('../signals/markerEditor', () => ({ canEditMapSignals: () => false, hideMarkerEditor() {} }));
vi.mock('../signals/reconClickDots', () => ({ addReconClickDot() {} }));
// Replaced by a mock, so a test can read the last text given to the player, including the reason
// for a refusal.
vi.mock('../../page/statusLine', () => ({ status: vi.fn() }));

const TARGET = { x: 2400, y: 900 };

let page: TestPage;
let find: (id: string) => FakeElement;
/**
 * Returns true, as for a packet that was accepted. A test that needs a refusal overrides one call,
 * and clearing the mocks between tests forgets the calls but not this answer.
 */
const send = vi.fn((_: Record<string, unknown>) => true);

beforeEach(() => {
  // Only these two are faked, so time for `performance.now()` stands still until a test advances
  // it.
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout'] });
  // The clock reads 10,000 when a test starts. Expected times follow from it: marks completed
  // without any wait carry 10,000, and a trail of 2000 ms ends at 12,000.
  vi.advanceTimersByTime(10_000);
  find = fakeDocument();
  const battle = openedBattle();
  battle.inputMode = { kind: 'none' };
  page = testPage(battle, { account: { loadout: () => sanitize(null) } as BattlePage['account'] });
  // Looks the state up at the time of the call, so the overlay and the quick defence never hold on
  // to a state that the page has replaced.
  const getState = () => page.state;
  const overlay = orderOverlay(page.camera, getState, (point, placement) =>
    commitMapOrder(page, point, placement),
  );
  const quickDefense = new QuickDefense(
    getState,
    M.centroid,
    () => localBases(page)[1],
    (pending, heading) => commitQuickDefense(page, pending, heading),
  );
  // These two need a page in their callbacks, so they can join it only after it was made. They
  // must be there before the first badge is activated or the map is pressed.
  Object.assign(page, { orderPlacement: overlay, quickDefense });
  mountQuickButtons(page);
});

// Globals stubbed within a test, such as `OrvDirectGame`, would otherwise reach the next one and
// change which server it seems to play on.
afterEach(() => {
  vi.clearAllMocks();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * The pointer id is the same for press, moves and release, so they count as one gesture.
 * Coordinates are pixels, not world units.
 */
function pointer(type: string, { x, y }: Point, button = 0): PointerEvent {
  const event = { type, clientX: x, clientY: y, pointerId: 1, button, buttons: 0, pointerType: 'mouse' };
  return { ...event, target: find('map'), preventDefault() {} } as unknown as PointerEvent;
}

function onScreen({ x, y }: Point): Point {
  return page.camera.screen(x, y);
}

/** Draws through places of the map with the button held. A single place is a tap. */
function draw(...places: Point[]): void {
  // All places are turned into pixels before the press. A camera that moved during the drag would
  // therefore not shift the rest of the line.
  const [start, ...line] = places.map(onScreen);
  pressPointer(page, pointer('pointerdown', start));
  let at = start;
  for (const next of line) {
    // Ten moves a leg, the tenth exactly on the next place, so corners are truly visited. With a
    // leg of 200 pixels the moves lie 20 apart, well over the 4 below which `sampleMarch` drops a
    // point.
    for (let step = 1; step <= 10; step++) {
      const share = step / 10;
      const between = { x: at.x + (next.x - at.x) * share, y: at.y + (next.y - at.y) * share };
      movePointer(page, pointer('pointermove', between));
    }
    at = next;
  }
  // With a single place there was no move, so `at` is still the start and press and release fall
  // on the same pixel.
  releasePointer(page, pointer('pointerup', at));
}

const tap = (place: Point) => draw(place);

function pressShape(marchShape: string): void {
  const button = { dataset: { marchShape } };
  // `closest` gives the button whatever selector is asked for, so the click handler finds a shape
  // button without a real tree of elements.
  const target = Object.assign(find('commands'), { closest: () => button });
  onCommandsClick(page, { target } as unknown as MouseEvent);
}

/**
 * Looked up anew at every call, because regrouping or filtering may replace the list of
 * formations.
 */
function main(): Formation {
  return formation(page.state, 'main_1');
}

/** A commander looks for a good place near the tapped one. */
function near({ x, y }: Point) {
  // A precision of -2 allows a difference below 10² / 2 = 50 world units on either axis: for x =
  // 2400, anything between 2350 and 2450.
  return { x: expect.closeTo(x, -2), y: expect.closeTo(y, -2) };
}

/**
 * The launcher gets no owner here. In a shared battle a test must set it, since `shareBattle`
 * marks only `state.units`, not `supportUnits`.
 */
function addLauncher(id: string): Actor {
  const launcher = actor(page.state, { id, type: 'rocket', team: 0, x: 900, y: 700, supportStage: 'ready' });
  page.state.supportUnits.push(launcher);
  return launcher;
}

/** The battle of a player on another device. */
function shareBattle(): void {
  // Ownership has to match the player's id for the regiments to be his. `send` is the mock of the
  // whole file, while `order` is new for each battle.
  page.state.network = { player: 'me' };
  for (const unit of page.state.units) unit.owner = 'me';
  const order = vi.fn(() => ({ kind: 'network_order' }));
  page.lobbyUI = { active: true, send, order } as unknown as BattlePage['lobbyUI'];
}

describe('a regiment chosen by its badge', () => {
  // Leaves the regiment waiting for a target, so the tests below can tap or draw at once without a
  // command.
  beforeEach(() => activateBadge(page, { formation: 'main_1' }));

  test('rushes to the tapped place and turns to the second tap', () => {
    tap(TARGET);
    expect(main()).toMatchObject({ goal: near(TARGET), orderTask: 'rush' });
    // Screen and world y grow downwards, so a tap 300 units below the goal gives atan2(300, 0) =
    // π/2. The second tap only turns the regiment; its goal stays.
    tap({ x: TARGET.x, y: TARGET.y + 300 });
    expect(main().goal).toMatchObject(near(TARGET));
    expect(main().orderFacing).toBeCloseTo(Math.PI / 2, 1);
  });

  test('has the whole screen for its order, until a press that means nothing else', () => {
    tap(TARGET);
    tap({ x: TARGET.x, y: TARGET.y + 300 });
    vi.advanceTimersByTime(1000);
    // No frames run in a test, so the overlay is drawn by hand, one second after the order, to let
    // it notice the time that has passed.
    page.orderPlacement.draw(performance.now(), 1280, 800);
    expect(page.commandCleanHold).toBe(true);
    const free = { x: 3000, y: 400 };
    // This tap brings the controls back and is used up by that: the goal checked at the end is
    // still the old one.
    tap(free);
    expect(page.commandCleanHold).toBe(false);
    // Nor is it the first of two quick taps, which would zoom in.
    tap(free);
    expect(page.camera.tapAnimation).toBeNull();
    expect(main().goal).toMatchObject(near(TARGET));
  });

  test('marches along a drawn route, which stays in sight for a while', () => {
    // Kept to show that the drag drew a route and did not move the view.
    const { x, y, zoom } = page.camera;
    const corner = { x: 2000, y: 1500 };
    draw({ x: 1500, y: 900 }, corner, TARGET);
    const route = main().marchRoute?.points ?? [];
    expect(route[0]).toMatchObject(near({ x: 1500, y: 900 }));
    expect(route.at(-1)).toMatchObject(near(TARGET));
    // Smoothing may round the corner off, but some point of the route must pass within 40 world
    // units of it. A straight line from start to target would fail here.
    expect(
      Math.min(...route.map((point) => Math.hypot(point.x - corner.x, point.y - corner.y))),
    ).toBeLessThan(40);
    expect(page.trail).toMatchObject({ path: route, until: 12_000 });
    expect(page.camera).toMatchObject({ x, y, zoom });
  });

  test.each([
    ['another command was given', () => runCommand(page, 'fire', '侦察')],
    ['Escape was pressed', () => onEscape(page, { key: 'Escape' } as KeyboardEvent)],
  ])('marches nowhere when %s while the route was drawn', (_, happens) => {
    // Kept by reference: `toBe` below fails even for a new goal with equal coordinates.
    const { goal } = main();
    const [from, to] = [{ x: 1500, y: 900 }, TARGET].map(onScreen);
    pressPointer(page, pointer('pointerdown', from));
    movePointer(page, pointer('pointermove', { x: from.x + 50, y: from.y }));
    // Falls between move and release. `finishMarch` then finds either no stroke or an input mode
    // that is not the object the stroke began with, and sends nobody.
    happens();
    releasePointer(page, pointer('pointerup', to));
    expect(main().goal).toBe(goal);
    expect(page).toMatchObject({ stroke: null, trail: null });
  });

  test('is let go by the right button, which also brings the controls back', () => {
    expect(page.commandCleanHold).toBe(true);
    const place = onScreen(TARGET);
    // The button 2 is the right one. It is pressed on a valid target, so the test would also
    // notice if the press were taken for an order.
    pressPointer(page, pointer('pointerdown', place, 2));
    releasePointer(page, pointer('pointerup', place, 2));
    expect(page.state).toMatchObject({ selectedFormation: null, inputMode: { kind: 'none' } });
    expect(page.commandCleanHold).toBe(false);
  });

  test('still waits for its target when a shape was chosen for it and the time for its buttons is over', async () => {
    const placement = await vi.importActual<{ positionQuickDefend(page: BattlePage): void }>(
      '../badges/quickButtonPlacement',
    );
    pressShape('口袋');
    // Runs past the time in which the buttons are offered; putting them away must not take the
    // chosen regiment's input mode with them.
    vi.advanceTimersByTime(2500);
    placement.positionQuickDefend(page);
    expect(page.state.inputMode).toEqual({ kind: 'formation', id: 'main_1' });
  });

  test('digs in where it stands, and turns to the next tap', () => {
    const place = M.centroid(page.state, main());
    // A mouse click comes as `pointerdown` and then `click` with a detail of 1. The clicks with a
    // detail of 0 in other tests, without a press before, stand for the keyboard.
    find('quickDefend').dispatch('pointerdown');
    find('quickDefend').dispatch('click', { detail: 1 });
    expect(main()).toMatchObject({ task: 'defend', hold: true });
    // 300 units above the place where it stands, so the heading is atan2(-300, 0) = -π/2. The
    // regiment turns without leaving its defence.
    tap({ x: place.x, y: place.y - 300 });
    expect(main().orderFacing).toBeCloseTo(-Math.PI / 2, 1);
    expect(main().task).toBe('defend');
    vi.advanceTimersByTime(1000);
    // After a second the offer to turn has ended. `orient` returning false is what lets
    // `mapClicked` pass a tap on to the next receiver.
    expect(page.quickDefense.orient(TARGET)).toBe(false);
  });

  test('goes to an officer, and comes back by two taps within two seconds', () => {
    find('quickOfficer').dispatch('click', { detail: 0 });
    expect(main().officerId).toBeTruthy();
    activateBadge(page, { formation: 'main_1' });
    // 2001 ms after the first tap is one too late, so the second tap opens a new pair. The third
    // comes 1999 ms after that one and takes the regiment back.
    vi.advanceTimersByTime(2001);
    activateBadge(page, { formation: 'main_1' });
    expect(main().officerId).toBeTruthy();
    vi.advanceTimersByTime(1999);
    activateBadge(page, { formation: 'main_1' });
    expect(main().officerId).toBeNull();
  });

  test('leaves the next command to the others when an officer has it', () => {
    find('quickOfficer').dispatch('click', { detail: 0 });
    // The badge had chosen main_1, but the officer's regiment drops out of the selection, so the
    // command falls to those still led by the player.
    runCommand(page, 'advance', '保持');
    tap(TARGET);
    expect(formation(page.state, 'wing_2').goal).toMatchObject(near(TARGET));
  });

  // Press and click belong together only for the same regiment. Here another was chosen in
  // between, so neither main_1 nor wing_2 may get an officer.
  test('is not given away by a press that began beside another badge', () => {
    find('quickOfficer').dispatch('pointerdown');
    vi.advanceTimersByTime(500);
    activateBadge(page, { formation: 'wing_2' });
    find('quickOfficer').dispatch('click', { detail: 1 });
    expect(page.state.formations.some(({ officerId }) => officerId)).toBe(false);
  });
});

test('the opening banner asks for goals until the last one is given', () => {
  const ids = page.state.formations.map(({ id }) => id);
  // In deployment the mode goes through the ids one tap at a time, starting at index 0.
  Object.assign(page.state, { phase: 'targeting', inputMode: { kind: 'deployment', ids, index: 0 } });
  const line = document.createElement('strong');
  const cue = find('deploymentCue');
  cue.append(line, document.createElement('small'));
  askForGoals(page);
  // Starts at 1 to leave one regiment without a goal: with three, two taps. The banner still names
  // the full count of 3, not what is left.
  for (let i = 1; i < ids.length; i++) tap(TARGET);
  expect([cue.classes.has('visible'), line.textContent]).toEqual([true, '在屏幕点击3次']);
  tap(TARGET);
  expect([cue.classes.has('visible'), line.textContent]).toEqual([true, '开战 Kardel']);
});

test('while nobody waits for a target a drag moves no regiment', () => {
  const { goal } = main();
  draw({ x: 1500, y: 900 }, TARGET);
  expect(main().goal).toBe(goal);
  expect(page.trail).toBeNull();
});

test("an officer's regiment follows no tap, and then nothing waits for another", () => {
  main().officerId = 1;
  // The goal object must survive the tap, and the refusal must also clear the draft and the
  // prompt; otherwise a later tap would be taken as the turn of an order that was never given.
  const { goal } = main();
  activateBadge(page, { formation: 'main_1' });
  runCommand(page, 'advance', '保持');
  tap(TARGET);
  expect(status).toHaveBeenLastCalledWith(page, '未下令', expect.any(String));
  expect(main().goal).toBe(goal);
  expect(page.orderPlacement.draft).toBeNull();
  expect(find('targetProgress').hidden).toBe(true);
});

test('regrouped regiments are sent together', () => {
  // Regrouping alone leaves the new regiments waiting, so the tap needs no command before it.
  chooseCount(page, 2);
  expect(page.state.formations).toHaveLength(2);
  tap(TARGET);
  for (const { goal } of page.state.formations) expect(goal).toMatchObject(near(TARGET));
});

test('a chosen regiment that is gone keeps no command from the others', () => {
  selectFormation(page, 'wing_2');
  // The chosen id now points to nothing. `formationUI` has to let it go, or the next command would
  // be meant for a regiment that does not exist.
  page.state.formations = page.state.formations.filter(({ id }) => id !== 'wing_2');
  formationUI(page);
  runCommand(page, 'advance', '保持');
  expect(page.state.inputMode).toEqual({ kind: 'formations', ids: ['main_1', 'wing_3'] });
});

describe('artillery zones', () => {
  // Read in the order in which the zones were marked, since a Map keeps the order of insertion.
  const numbers = () => [...page.fireNumberMarks.values()].map(({ number }) => number);
  const prompt = () => find('targetProgressText').textContent;

  test('count down to one, for the guns of 1970 first; a slip of the finger marks nothing', () => {
    runCommand(page, 'fire', '火炮齐射');
    for (let i = 0; i < 4; i++) tap({ x: 1500 + i * 200, y: 900 });
    expect(prompt()).toBe('火炮齐射 · 2030年代 · 剩余2点');
    // The fourth zone lies at x = 1500 + 3 × 200 = 2100, only 3 units away. The tap counts as the
    // same point, so the record stays at 4 of 6.
    tap({ x: 2103, y: 900 });
    expect(status).toHaveBeenLastCalledWith(page, '火力选区', '该点已记录 · 保持 4/6');
    expect(numbers()).toEqual([6, 5, 4, 3]);
    for (let i = 4; i < 6; i++) tap({ x: 1500 + i * 200, y: 900 });
    expect(numbers()).toEqual([6, 5, 4, 3, 2, 1]);
    // Marks are completed with the last zone, and the clock has not moved since the start of the
    // test.
    expect([...page.fireNumberMarks.values()].every(({ completedAt }) => completedAt === 10_000)).toBe(true);
    expect(page.state.fires['1970'].enabled).toBe(true);
  });
});

describe('rockets', () => {
  const marks = () =>
    [...page.rocketMarkers].map(([id, { number, completedAt }]) => [id, number, completedAt]);

  // R2 is lost after the command but before the first tap. Two launchers still wait, so R1 gets 2
  // and R3 gets 1. Until the last of them has its target the marks stay open, with null as their
  // time.
  test('are numbered by the launchers that still wait, without those that were lost', () => {
    const launchers = ['R1', 'R2', 'R3'].map(addLauncher);
    runCommand(page, 'fire', '火箭炮');
    launchers[1].alive = false;
    tap({ x: 1500, y: 900 });
    expect(marks()).toEqual([['R1', 2, null]]);
    tap({ x: 1900, y: 900 });
    expect(marks()).toEqual([
      ['R1', 2, 10_000],
      ['R3', 1, 10_000],
    ]);
  });

  test('leave no open mark when the batch is broken off', () => {
    // Nobody reads that his own launcher is an enemy's, though its id says so on the right side.
    for (const id of ['enemy_R1', 'enemy_R2']) addLauncher(id);
    runCommand(page, 'fire', '火箭炮');
    tap({ x: 1500, y: 900 });
    expect(find('targetProgressText').textContent).toBe('火箭炮 · 剩余1点 · R2');
    onEscape(page, { key: 'Escape' } as KeyboardEvent);
    // Escape completes the mark already given and keeps its number 2, though the second launcher
    // never fired.
    expect(marks()).toEqual([['enemy_R1', 2, 10_000]]);
  });
});

test('a march shape is chosen by its button: the regiments dig in with it and wait for a target', () => {
  // Begins a fire order first, to show that the shape button replaces a mode that waits for
  // something else.
  runCommand(page, 'fire', '火炮齐射');
  pressShape('强盾');
  expect(page.state.marchShape).toBe('强盾');
  expect(main()).toMatchObject({ task: 'defend', shape: '强盾' });
  expect(find('targetProgressText').textContent).toBe('3个兵团 · 布防目标待定');
});

describe('an era of the officers', () => {
  const buttons = () => officerEraButtons(page) as unknown as FakeElement[];

  test('pressed twice chooses its regiments; a third press only its era again', () => {
    const [old] = buttons();
    old.dispatch('click');
    expect(page.state.inputMode.kind).toBe('none');
    // 300 ms still count as a double press. The third press comes 100 ms after the second and yet
    // chooses nothing, because a pair is used up once it has worked.
    vi.advanceTimersByTime(300);
    old.dispatch('click');
    expect(page.state.inputMode).toEqual({ kind: 'formations', ids: ['wing_2', 'main_1', 'wing_3'] });
    // Cleared so that a choice made again by the third press could be seen.
    page.state.inputMode = { kind: 'none' };
    vi.advanceTimersByTime(100);
    old.dispatch('click');
    expect(page.state.inputMode.kind).toBe('none');
  });

  test('limits one distribution', () => {
    buttons()[0].dispatch('click');
    // The distribution uses the era up: the first call carries 1970, the second has no limit.
    // `balanceOfficers` is only watched and really runs.
    distributeOfficers(page);
    expect(balanceOfficers).toHaveBeenLastCalledWith(page.state, null, { era: '1970' });
    distributeOfficers(page);
    expect(balanceOfficers).toHaveBeenLastCalledWith(page.state, null, {});
  });
});

describe('in a shared battle', () => {
  beforeEach(shareBattle);

  test('a request to regroup goes out once, and never when there is nothing to regroup', () => {
    // The repeated 3 sends nothing, while the change to 4 does.
    for (const count of [3, 3, 4]) chooseCount(page, count);
    expect(send.mock.calls.map(([packet]) => packet)).toEqual([
      { type: 'battle.regroup', count: 3, era: '1970' },
      { type: 'battle.regroup', count: 4, era: '1970' },
    ]);
    // With every regiment under an officer there is nothing to regroup, so even a new count 900 ms
    // later adds no packet to the two.
    for (const f of page.state.formations) f.officerId = 1;
    vi.advanceTimersByTime(900);
    chooseCount(page, 3);
    expect(send).toHaveBeenCalledTimes(2);
  });

  test('an arriving regiment is asked for before it is chosen', () => {
    main().incoming = true;
    // The first request is refused, and then the badge must not select the regiment. The second
    // attempt is accepted, and it is chosen without waiting for an answer.
    send.mockReturnValueOnce(false);
    activateBadge(page, { formation: 'main_1' });
    expect(page.state.selectedFormation).toBeNull();
    expect(page.badgeOrderSelected).toBe(false);
    selectFormation(page, 'main_1');
    expect(send).toHaveBeenLastCalledWith({ type: 'battle.promote', id: 'main_1' });
    expect(page.state.selectedFormation).toBe('main_1');
  });

  test('a movement command waits for the tap; only the world server is asked for reinforcements', () => {
    runCommand(page, 'advance', '尖刺');
    expect(send).not.toHaveBeenCalled();
    runCommand(page, 'reinforce', '均衡');
    expect(send).toHaveBeenCalledOnce();
    vi.stubGlobal('OrvDirectGame', { direct: { client: { active: true } } });
    runCommand(page, 'reinforce', '均衡');
    expect(send).toHaveBeenCalledOnce();
    expect(status).toHaveBeenLastCalledWith(page, '直连', '直连战局不能重新分配兵力');
    // Takes the direct game away again, so the next refusal can come only from the local session.
    vi.stubGlobal('OrvDirectGame', undefined);
    Object.assign(page.state, { localSession: {} });
    runCommand(page, 'reinforce', '均衡');
    expect(send).toHaveBeenCalledOnce();
    expect(status).toHaveBeenLastCalledWith(page, '演习', '演习战局不能重新分配兵力');
  });

  test('officers are told by an order to one regiment, to where it is going anyway', () => {
    const loadout = page.account.loadout();
    const { goal } = main();
    main().officerId = 2;
    // main_1 belongs to an officer, so the packet for the officers travels with an order to
    // wing_2. The takeover names main_1 itself, with its present goal and heading, so it keeps
    // going where it was going.
    distributeOfficers(page);
    takeOverFormation(page, main());
    applyPersonalCurrent(page, loadout);
    // Once the opening runs, the same call sends nothing: four calls, three packets.
    page.state.networkOpening = { remainingMs: 4000 };
    applyPersonalCurrent(page, loadout);
    expect(send.mock.calls.map(([packet]) => packet)).toEqual([
      expect.objectContaining({ ids: ['wing_2'], shape: '强盾', officerAction: 'balance' }),
      {
        ...{ type: 'battle.order', ids: ['main_1'], ...goal, heading: main().orderFacing, era: '1970' },
        ...{ command: 'defend', shape: '保持', officerAction: 'takeover' },
      },
      expect.objectContaining({ ids: ['wing_2'], command: 'advance', configureOnly: true }),
    ]);
  });

  test('no order goes to a launcher that was lost', () => {
    const launchers = ['R1', 'R2'].map(addLauncher);
    for (const launcher of launchers) launcher.owner = 'me';
    runCommand(page, 'fire', '火箭炮');
    launchers[0].alive = false;
    tap(TARGET);
    expect(page.lobbyUI?.order).toHaveBeenCalledOnce();
    // Index 1 is R2. The tap skipped the lost R1, and sending the order does not move the index
    // on, so the next tap is for R2 again.
    expect(page.state.inputMode).toMatchObject({ kind: 'rockets', index: 1 });
    launchers[1].alive = false;
    tap(TARGET);
    expect(page.lobbyUI?.order).toHaveBeenCalledOnce();
    expect(status).toHaveBeenLastCalledWith(page, '火箭炮', '发射车不可用');
  });

  test('every tap of the opening sends a regiment to its first target, until all have one', () => {
    page.state.networkOpening = { remainingMs: 4000, protocol: 2 };
    tap(TARGET);
    expect(send).toHaveBeenLastCalledWith({ type: 'battle.deploy', ...near(TARGET) });
    // Set by hand here, as the sign that no regiment is left without a target. From then on
    // `deployFirst` returns before sending.
    page.state.networkOpening.selected = true;
    tap(TARGET);
    expect(send).toHaveBeenCalledOnce();
  });
});

test.each([
  [{ orphan: true, number: null }, '游兵×兵团'],
  [{ officerId: 2 }, '副官2兵团'],
])('a regiment without a number of its own keeps a name: %o', (regiment, name) => {
  // Both the panel and the status text must fall back to the same name, or the player could not
  // tell which regiment is meant.
  Object.assign(main(), regiment);
  page.state.selectedFormation = 'main_1';
  formationUI(page);
  expect(find('forceName').textContent).toContain(name);
  const [, text] = orderStatus(page.state, {
    kind: 'formation',
    id: 'main_1',
    near: false,
    command: 'advance',
    option: '保持',
  });
  expect(text).toContain(name);
});
