import { OrvaneRiVoDesignModel as M } from '../../src/battle/battleModel';
import { livingMembers } from '../../src/battle/state/forces';
import type {
  BattleState,
  CommandId,
  CommandOption,
  Era,
  Formation,
  FormationShape,
  MapClickPlacement,
  MovementCommand,
  Point,
} from '../../src/records/battleTypes';
import type { Dice } from './dice';

type Deed = (s: BattleState, dice: Dice) => unknown;

export const MOVEMENTS: readonly MovementCommand[] = ['advance', 'rush', 'defend'];
export const ERAS: readonly Era[] = ['1970', '2030'];
export const SHAPES = M.COMMANDS.advance.options as readonly FormationShape[];
const COMMANDS = Object.keys(M.COMMANDS) as CommandId[];

/** What a player can do on the battle page, the more often the higher it is counted. */
const DEEDS: readonly (readonly [count: number, deed: Deed])[] = [
  [12, (s, dice) => send(s, dice, [someFormation(s, dice)])],
  [4, (s, dice) => send(s, dice, formationIds(s))],
  [3, drawRoute],
  [2, (s, dice) => M.mapClick(s, ...xy(somewhere(dice)), { joint: true, heading: turn(dice) })],
  [4, pressPanel],
  [2, pressKeep],
  [3, chooseAndTap],
  [2, fireEverything],
  [1, (s, dice) => M.setCount(s, 1 + Math.floor(dice.next() * 5))],
  [1, (s, dice) => M.setActiveEra(s, dice.pick(ERAS))],
  [1, (s, dice) => M.assignOfficer(s, someFormation(s, dice), dice.chance(0.4))],
  [1, (s) => M.recallOfficers(s)],
  [1, (s, dice) => M.callAirDrop(s, somewhere(dice))],
  [1, (s, dice) => M.simulateUnknownAttack(s, dice.pick(s.units)?.id)],
  [1, pressSwitch],
];

/** Orders that nobody can give with the mouse, but a slip of the page, or somebody's console. */
const NONSENSE: readonly Deed[] = [
  (s) => M.mapClick(s, Number.NaN, 100),
  (s) => M.mapClick(s, Number.POSITIVE_INFINITY, -1e9, { ids: formationIds(s) }),
  (s) => M.mapClick(s, 500, 500, { ids: ['nobody', ''], command: 'rush' }),
  (s, dice) => M.mapClick(s, ...xy(somewhere(dice)), { ids: s.enemyGroups.map(({ id }) => id) }),
  (s) => M.mapClick(s, 900, 900, { ids: formationIds(s), heading: Number.NaN, pocketScale: 0 }),
  (s) => M.issue(s, 'storm' as CommandId),
  (s) => M.issue(s, 'advance', '火炮齐射'),
  (s) => M.selectFormation(s, 'nobody'),
  (s, dice) => M.setCount(s, dice.pick([0, 6, 2.5, Number.NaN])),
  (s) => M.setActiveEra(s, '1900' as Era),
  (s) => M.assignOfficer(s, 'nobody'),
  (s) => M.selectRocket(s, s.units[0]?.id ?? ''),
  (s) => M.callAirDrop(s, { x: Number.NaN, y: 0 }),
  (s) => M.setCollisionMode(s, 'fast' as BattleState['collisionMode']),
  (s) => M.step(s, 0),
];

/** How the battle says no. Whatever else it throws is a fault. */
const REFUSALS: ReadonlySet<string> = new Set([
  'Invalid command option',
  'Invalid formation count',
  'Invalid time step',
  'Unknown formation',
]);

/** Lets the player of the left side do something, now and then something that makes no sense. */
export function orderAtRandom(s: BattleState, dice: Dice): void {
  const deed = dice.chance(0.1) ? dice.pick(NONSENSE) : chooseDeed(dice);
  tryTo(() => deed(s, dice), REFUSALS);
}

/** Does what may be refused. */
export function tryTo(deed: () => unknown, refusals: ReadonlySet<string>): void {
  try {
    deed();
  } catch (error) {
    if (!(error instanceof Error && refusals.has(error.message))) throw error;
  }
}

export function somewhere(dice: Dice): Point {
  return { x: dice.between(0, M.WIDTH), y: dice.between(0, M.HEIGHT) };
}

export function turn(dice: Dice): number {
  return dice.between(-Math.PI, Math.PI);
}

function chooseDeed(dice: Dice): Deed {
  let left = dice.next() * DEEDS.reduce((sum, [count]) => sum + count, 0);
  for (const [count, deed] of DEEDS) {
    left -= count;
    if (left < 0) return deed;
  }
  return DEEDS[0][1];
}

function xy({ x, y }: Point): [number, number] {
  return [x, y];
}

function formationIds(s: BattleState): string[] {
  return s.formations.map(({ id }) => id);
}

function someFormation(s: BattleState, dice: Dice): string {
  return dice.pick(s.formations)?.id ?? '';
}

function send(s: BattleState, dice: Dice, ids: readonly string[], more: MapClickPlacement = {}): void {
  const pocketScale = dice.chance(0.2) ? 1.4 : undefined;
  const order = {
    ids,
    command: dice.pick(MOVEMENTS),
    shape: dice.pick(SHAPES),
    heading: turn(dice),
    pocketScale,
  };
  M.mapClick(s, ...xy(somewhere(dice)), { ...order, ...more });
}

function drawRoute(s: BattleState, dice: Dice): void {
  const route = Array.from({ length: 2 + Math.floor(dice.next() * 6) }, () => somewhere(dice));
  send(s, dice, [someFormation(s, dice)], { command: dice.pick(['advance', 'rush']), route });
}

function pressPanel(s: BattleState, dice: Dice): void {
  const command = dice.pick(COMMANDS);
  M.issue(s, command, dice.pick<CommandOption>(M.COMMANDS[command].options));
}

/** Defenders step aside for cover, and for each other. */
const ROOM_FOR_COVER = 150;

/** Pressed for a regiment that somebody has ordered to take more room: it must keep what it has, and not take more. */
function pressKeep(s: BattleState, dice: Dice): void {
  const before = new Map(s.formations.map((f) => [f, { version: f.formationVersion, width: widthOf(s, f) }]));
  M.issue(s, dice.pick(MOVEMENTS), '保持');
  for (const [f, { version, width }] of before) {
    const wanted = extentOf(f.stationSlots);
    if (f.formationVersion === version || wanted < 1.2 * width + ROOM_FOR_COVER) continue;
    throw new Error(`${f.id} was ${Math.round(width)} wide, and 保持 makes it ${Math.round(wanted)}`);
  }
}

function widthOf(s: BattleState, f: Formation): number {
  return extentOf(livingMembers(s, f));
}

/** From corner to corner of the ground that they cover. */
function extentOf(places: readonly Point[]): number {
  if (places.length === 0) return 0;
  const [x, y] = [places.map((place) => place.x), places.map((place) => place.y)];
  return Math.hypot(Math.max(...x) - Math.min(...x), Math.max(...y) - Math.min(...y));
}

/** A switch of the performance panel, and back again: the match keeps its mode. */
function pressSwitch(s: BattleState): void {
  const { collisionMode } = s;
  M.setCollisionMode(s, collisionMode === 'none' ? 'basic' : 'none');
  M.setCollisionMode(s, collisionMode);
}

function chooseAndTap(s: BattleState, dice: Dice): void {
  M.selectFormation(s, someFormation(s, dice));
  M.mapClick(s, ...xy(somewhere(dice)));
}

function fireEverything(s: BattleState, dice: Dice): void {
  M.issue(s, 'fire', dice.pick(['火炮齐射', '火箭炮', '侦察'] as const));
  for (let tap = 0; tap < 6; tap++) M.mapClick(s, ...xy(somewhere(dice)));
}
