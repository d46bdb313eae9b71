import type { FormationShape, MovementCommand, Point } from '../../records/battleTypes';
import type { BattleOrder, Unchecked } from '../../records/orderPackets';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { clamp } from '../../rules/clamp';
import { isNumber } from '../../rules/outsideRecord';
import { COMMANDS } from '../state/battleTables';

/** An order names no more regiments. */
export const MOST_FORMATIONS = 20;
/** A drawn route has no more. */
export const MOST_ROUTE_POINTS = 64;

/** An order that can be carried out as it stands. */
export type CheckedOrder = Pick<BattleOrder, 'ids' | 'x' | 'y' | 'heading' | 'command' | 'shape' | 'era'> &
  Required<Pick<BattleOrder, 'joint' | 'pocketScale'>> &
  Partial<Pick<BattleOrder, 'route' | 'sequence'>>;

/** Refuses an order that its sender may not give, or that makes no sense, with the text that he reads. */
export function checkOrder(value: Unchecked<BattleOrder>, owned: readonly { id: string }[]): CheckedOrder {
  const { ids, heading, command, shape, sequence } = value;
  if (!areOwned(ids, owned)) throw new Error('不能指挥其他玩家的兵团');
  const goal = goalOf(value);
  if (!goal || !isNumber(heading)) throw new Error('无效地图坐标');
  if (!isMovement(command) || !offers(value.joint ? 'defend' : command, shape)) throw new Error('无效战术');
  return {
    ids,
    ...goal,
    heading,
    command,
    shape,
    route: value.route == null ? undefined : checkRoute(value, command, goal),
    era: value.era === '2030' ? '2030' : '1970',
    joint: value.joint === true,
    // An order without a usable scale keeps the size of the formation.
    pocketScale: isNumber(value.pocketScale) ? clamp(value.pocketScale || 1, 1, 2.5) : 1,
    sequence: isNumber(sequence) ? sequence : undefined,
  };
}

/**
 * An order that moves nobody names the goal of its formation all the same. A joint defence line near the edge of the map
 * gives formations goals beyond it.
 */
function goalOf(value: Unchecked<BattleOrder>): Point | null {
  const { x, y, officerAction, configureOnly } = value;
  const moves = officerAction == null && configureOnly !== true;
  if (moves || !isNumber(x) || !isNumber(y)) return pointOf(value);
  return { x: clamp(x, 0, WIDTH), y: clamp(y, 0, HEIGHT) };
}

function areOwned(ids: unknown, owned: readonly { id: string }[]): ids is string[] {
  if (!Array.isArray(ids) || ids.length < 1 || ids.length > MOST_FORMATIONS) return false;
  return ids.every((id) => owned.some((f) => f.id === id));
}

function isMovement(command: unknown): command is MovementCommand {
  return command === 'advance' || command === 'rush' || command === 'defend';
}

function offers(command: MovementCommand, shape: unknown): shape is FormationShape {
  return COMMANDS[command].options.some((option) => option === shape);
}

function checkRoute(value: Unchecked<BattleOrder>, command: MovementCommand, goal: Point): Point[] {
  const { route, joint } = value;
  const isRoute = Array.isArray(route) && route.length >= 2 && route.length <= MOST_ROUTE_POINTS;
  if (isRoute && !joint && command !== 'defend') {
    const points = route.map(pointOf);
    const last = points[points.length - 1];
    if (points.every((point) => point !== null) && last?.x === goal.x && last.y === goal.y) return points;
  }
  throw new Error('无效行军路线');
}

/** The point of a record from outside, if it lies on the battlefield. */
export function pointOf(record: unknown): Point | null {
  if (typeof record !== 'object' || record === null) return null;
  const { x, y } = record as Unchecked<Point>;
  if (typeof x !== 'number' || typeof y !== 'number') return null;
  return x >= 0 && x <= WIDTH && y >= 0 && y <= HEIGHT ? { x, y } : null;
}
