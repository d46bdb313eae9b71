/*
 * Receives an order, moves its goal off the edge of the map and passes it on in one of two ways:
 * as a joint defence line for the active era, or to each named formation in turn. Both raise the
 * state's sequence, and the answer says what was really carried out.
 */
import type {
  BattleState,
  FormationOrder,
  FormationOrderResult,
  MapClickResult,
  Point,
} from '../../records/battleTypes';
import { commandedFormations, livingMembers } from '../state/forces';
import { deployJointDefense } from '../stations/jointDefenseLine';
import { offTheEdge } from '../stations/stationPlacement';
import { orderFormation } from './orderFormation';

/** Carries out an order for formations. Players, officers, the computer and other players all give theirs here. */
export function giveOrder(s: BattleState, order: FormationOrder): MapClickResult {
  if (!takesOrders(s)) return { kind: 'ignored' };
  const goal = offTheEdge(order.goal.x, order.goal.y);
  return order.joint ? layJointLine(s, order, goal) : sendFormations(s, order, goal);
}

export function takesOrders({ phase }: BattleState): boolean {
  return phase === 'running' || phase === 'targeting';
}

function layJointLine(s: BattleState, order: FormationOrder, { x, y }: Point): MapClickResult {
  const era = s.activeEra;
  // The adjusted y replaces anything the order brought under that name, so x and y come from the
  // same point.
  deployJointDefense(s, x, era, { ...order, y });
  s.sequence++;
  // Counted after the line is laid, and only formations with a sector and living members are
  // included.
  const onLine = commandedFormations(s, era).filter((f) => f.jointSector && livingMembers(s, f).length > 0);
  // With nobody left to hold a line there may never have been one.
  return { kind: 'joint_defense', x: s.eraControls[era].jointDefense?.x ?? x, count: onLine.length, era };
}

function sendFormations(s: BattleState, order: FormationOrder, goal: Point): MapClickResult {
  s.sequence++;
  const orders: FormationOrderResult[] = [];
  for (const id of order.ids) {
    const f = s.formations.find((formation) => formation.id === id);
    // Unknown ids are skipped silently. A formation under an officer obeys only an order marked as
    // an officer's.
    if (f && (!f.officerId || order.officer)) orders.push(orderFormation(s, f, goal, order));
  }
  planOrderedFirst(s);
  if (orders.length === 0) return { kind: 'ignored' };
  // The state shows the command and option of the first formation that obeyed, which may differ
  // from the one requested.
  s.command = orders[0].command;
  s.option = orders[0].option;
  return orders.length === 1 ? { kind: 'formation', ...orders[0] } : { kind: 'formations', orders };
}

/** Units with an order get their routes before everybody else. */
function planOrderedFirst(s: BattleState): void {
  const ordered: string[] = [];
  const others: string[] = [];
  // Both lists keep the order of the queue, so units of equal standing do not overtake each other.
  // An id without an actor goes with the others.
  for (const id of s.planQueue) (s.actorIndex.get(id)?.commandRoute ? ordered : others).push(id);
  if (ordered.length > 0) s.planQueue = ordered.concat(others);
}
