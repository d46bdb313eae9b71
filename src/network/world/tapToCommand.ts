import { FIRE_ZONES, isMarked } from '../../battle/orders/markFireZones';
import { MOST_FORMATIONS } from '../../battle/players/checkOrder';
import { ARTILLERY_RADIUS, COMMANDS } from '../../battle/state/battleTables';
import type {
  BattleState,
  FormationShape,
  MapClickPlacement,
  ModeOf,
  MovementCommand,
  Point,
} from '../../records/battleTypes';
import type { Packet } from '../../records/orderPackets';
import type { GameBridge } from '../gameBridge';

export type TapResult =
  /** It is on its way, and the battle still has to agree. */
  | { kind: 'network_order' }
  | { kind: 'ignored' }
  | { kind: 'fire_point'; remaining: number }
  | { kind: 'fire_duplicate'; count: number };

/** How a tap becomes a command. */
interface Desk {
  bridge: Pick<GameBridge, 'previewRocket'>;
  /** Whether the command was accepted for sending. */
  send(command: Packet): boolean;
  report(text: string): void;
}

const IGNORED: TapResult = { kind: 'ignored' };
const SENT: TapResult = { kind: 'network_order' };
const MOVEMENTS: readonly unknown[] = ['advance', 'rush', 'defend'] satisfies MovementCommand[];

/** Sends what a tap on the map means in a battle that is computed elsewhere. */
export function commandOrder(
  desk: Desk,
  state: BattleState,
  point: Point,
  placement: MapClickPlacement = {},
): TapResult {
  const mode = state.inputMode;
  switch (mode.kind) {
    case 'formation':
      return orderFormations(desk, state, [mode.id], point, placement);
    case 'formations':
      return orderFormations(desk, state, mode.ids, point, placement);
    case 'rocket':
      return fireRocket(desk, state, mode.id, point);
    case 'rockets':
      return fireNextRocket(desk, state, mode, point);
    case 'fire':
      return markFireZone(desk, state, mode, point);
    case 'recon':
      return sendLast(desk, state, { type: 'battle.recon', x: point.x, y: point.y, era: state.activeEra });
    default:
      desk.report('未选择可以下达的联机指令');
      return IGNORED;
  }
}

/** With this command the choice on the map is used up. */
function sendLast({ send }: Desk, state: BattleState, command: Packet): TapResult {
  if (!send(command)) return IGNORED;
  state.inputMode = { kind: 'none' };
  return SENT;
}

function orderFormations(
  desk: Desk,
  state: BattleState,
  chosen: readonly string[],
  { x, y }: Point,
  placement: MapClickPlacement,
): TapResult {
  const ids = standing(state, chosen);
  if (ids.length === 0) {
    state.inputMode = { kind: 'none' };
    return IGNORED;
  }
  const joint = placement.joint === true;
  const command = placement.command ?? state.command ?? 'rush';
  if (!isMovement(command)) return IGNORED;
  const shape = shapeOf(state, command, joint);
  if (!shape) return IGNORED;
  const order = {
    type: 'battle.order',
    x,
    y,
    heading: placement.heading ?? towardsEnemy(state, { x, y }),
    command,
    shape,
    ...(placement.route && { route: placement.route }),
    era: state.activeEra,
    joint,
    pocketScale: placement.pocketScale ?? 1,
  };
  const result = sendLast(desk, state, { ...order, ids: ids.slice(0, MOST_FORMATIONS) });
  // A joint line is laid by everybody, whoever is named.
  if (result === IGNORED || joint) return result;
  state.command = command;
  state.option = shape;
  // Who has taken in every wave of a long battle commands more.
  for (let i = MOST_FORMATIONS; i < ids.length; i += MOST_FORMATIONS) {
    desk.send({ ...order, ids: ids.slice(i, i + MOST_FORMATIONS) });
  }
  return result;
}

/** One that has merged or fallen since it was chosen is nobody's any more, and the battle would refuse it. */
function standing({ formations }: Partial<BattleState>, chosen: readonly string[]): string[] {
  return chosen.filter((id) => !formations || formations.some((formation) => formation.id === id));
}

function isMovement(command: string): command is MovementCommand {
  return MOVEMENTS.includes(command);
}

function shapeOf(
  { commandOptions, movementOrder, marchShape }: BattleState,
  command: MovementCommand,
  joint: boolean,
): FormationShape | undefined {
  const { options, default: usual } = COMMANDS[joint ? 'defend' : command];
  const wanted = joint ? commandOptions.defend : (movementOrder?.option ?? marchShape);
  return (options.find((offered) => offered === wanted) ?? usual) as FormationShape | undefined;
}

function towardsEnemy({ bases }: BattleState, { x, y }: Point): number {
  const enemy = bases.find(({ team }) => team === 1);
  return enemy ? Math.atan2(enemy.y - y, enemy.x - x) : 0;
}

function fireRocket(desk: Desk, state: BattleState, id: string, point: Point): TapResult {
  if (!launch(desk, id, point)) return IGNORED;
  state.inputMode = { kind: 'none' };
  return SENT;
}

/** The launchers take their targets one after the other. */
function fireNextRocket(desk: Desk, state: BattleState, mode: ModeOf<'rockets'>, point: Point): TapResult {
  if (!launch(desk, mode.ids[mode.index], point)) return IGNORED;
  mode.index++;
  if (mode.index >= mode.ids.length) state.inputMode = { kind: 'none' };
  return SENT;
}

function launch({ send, bridge }: Desk, id: string, { x, y }: Point): boolean {
  if (!send({ type: 'battle.rocket', id, x, y })) return false;
  bridge.previewRocket(id, { x, y });
  return true;
}

function markFireZone(desk: Desk, state: BattleState, mode: ModeOf<'fire'>, { x, y }: Point): TapResult {
  const { points } = mode;
  if (isMarked(points, { x, y })) return { kind: 'fire_duplicate', count: points.length };
  points.push({ x, y, radius: ARTILLERY_RADIUS, markedAt: state.elapsed });
  if (points.length < FIRE_ZONES) return { kind: 'fire_point', remaining: FIRE_ZONES - points.length };
  const result = sendLast(desk, state, { type: 'battle.artillery', points: [...points] });
  // The next tap tries again.
  if (result === IGNORED) points.pop();
  return result;
}
