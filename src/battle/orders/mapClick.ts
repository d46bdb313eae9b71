/*
 * Turns a tap into an action by looking first for a formation order and only then at the input
 * mode. An order arises when the placement names formations, when formations are waiting, or when
 * the joint defence is meant; it goes to giveOrder and closes the mode. Any other tap goes to the
 * handler of its mode, and those handlers keep or close the mode themselves.
 */
import type {
  BattleState,
  FormationOrder,
  InputMode,
  MapClickPlacement,
  MapClickResult,
  Point,
} from '../../records/battleTypes';
import { deploymentTap } from '../opening/battleOpening';
import { callAirDrop } from '../recon/airDrops';
import { cancelInput } from '../state/selection';
import { offTheEdge } from '../stations/stationPlacement';
import { aimNextRocket, aimRocket } from './aimRockets';
import { giveOrder, takesOrders } from './giveOrder';
import { markFireZone } from './markFireZones';

/**
 * What a tap on the map means: an order for the formations that wait for it, or what else the input mode says. Hosts
 * call this as well, and what is no point would stay in the battle.
 */
export function mapClick(
  s: BattleState,
  x: number,
  y: number,
  placement: MapClickPlacement = {},
): MapClickResult {
  if (!takesOrders(s) || !Number.isFinite(x) || !Number.isFinite(y)) return { kind: 'ignored' };
  const mode = s.inputMode;
  const order = orderOf(mode, { x, y }, placement);
  if (order) {
    const result = giveOrder(s, order);
    // Closes the mode whatever giveOrder has answered, so the next tap does not repeat the order.
    cancelInput(s);
    return result;
  }
  // Only the modes below work with this point; an order above carries the coordinates as they were
  // tapped.
  const point = offTheEdge(x, y);
  switch (mode.kind) {
    case 'deployment':
      return deploymentTap(s, mode, point);
    case 'fire':
      return markFireZone(s, mode, point);
    case 'recon':
      return callRecon(s, point);
    case 'rocket':
      return aimRocket(s, mode, point);
    case 'rockets':
      return aimNextRocket(s, mode, point);
    default:
      return { kind: 'ignored' };
  }
}

function orderOf(mode: InputMode, goal: Point, placement: MapClickPlacement): FormationOrder | null {
  const joint = placement.joint || mode.kind === 'joint_defense';
  // Ids in the placement win over the formations that wait. A joint order may have neither and
  // then goes out with an empty list.
  const ids = placement.ids ?? waitingFormations(mode);
  return ids || joint ? { ...placement, goal, joint, ids: ids ?? [] } : null;
}

function waitingFormations(mode: InputMode): readonly string[] | null {
  if (mode.kind === 'formation') return [mode.id];
  return mode.kind === 'formations' ? mode.ids : null;
}

function callRecon(s: BattleState, point: Point): MapClickResult {
  const drop = callAirDrop(s, point);
  // The mode stays open after a successful drop while charges are left, so several drops can be
  // called in a row.
  if (!drop || s.reconSupport.charges <= 0) cancelInput(s);
  return { kind: drop ? 'recon' : 'recon_unavailable' };
}
