import type {
  BattleState,
  FormationOrderResult,
  InputMode,
  MapClickPlacement,
  MapClickResult,
  Point,
} from '../../records/battleTypes';
import { deploymentTap } from '../opening/battleOpening';
import { callAirDrop } from '../recon/airDrops';
import { activeFormations } from '../state/forces';
import { livingMembers } from '../stations/formationStations';
import { deployJointDefense } from '../stations/jointDefenseLine';
import { offTheEdge } from '../stations/stationPlacement';
import { aimNextRocket, aimRocket } from './aimRockets';
import { markFireZone } from './markFireZones';
import { orderFormation } from './orderFormation';
import { cancelInput } from './panelCommands';

/**
 * What a tap on the map means in the present input mode. Players, officers, the computer and other players
 * all give their formations orders through here.
 */
export function mapClick(
  s: BattleState,
  x: number,
  y: number,
  placement: MapClickPlacement = {},
): MapClickResult {
  if (s.phase !== 'running' && s.phase !== 'targeting') return { kind: 'ignored' };
  const point = offTheEdge(x, y);
  const mode = s.inputMode;
  if (mode.kind === 'joint_defense' || placement.joint) return layJointLine(s, point, placement);
  switch (mode.kind) {
    case 'deployment':
      return deploymentTap(s, mode, point);
    case 'formation':
      return orderFormations(s, [mode.id], point, placement);
    case 'formations':
      return orderFormations(s, mode.ids, point, placement);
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

function layJointLine(s: BattleState, point: Point, placement: MapClickPlacement): MapClickResult {
  const era = s.activeEra;
  deployJointDefense(s, point.x, era, { ...placement, y: point.y });
  cancelInput(s);
  s.sequence++;
  const onLine = activeFormations(s, era).filter((f) => f.jointSector && livingMembers(s, f).length > 0);
  // With nobody left to hold a line there may never have been one.
  const x = s.eraControls[era].jointDefense?.x ?? point.x;
  return { kind: 'joint_defense', x, count: onLine.length, era };
}

function orderFormations(
  s: BattleState,
  ids: readonly string[],
  point: Point,
  placement: MapClickPlacement,
): MapClickResult {
  s.sequence++;
  const orders: FormationOrderResult[] = [];
  for (const id of ids) {
    const f = s.formations.find((formation) => formation.id === id);
    if (f && (!f.officerId || placement.officer)) orders.push(orderFormation(s, f, point, placement));
  }
  planOrderedFirst(s);
  cancelInput(s);
  if (orders.length === 0) return { kind: 'ignored' };
  s.command = orders[0].command;
  s.option = orders[0].option;
  return orders.length === 1 ? { kind: 'formation', ...orders[0] } : { kind: 'formations', orders };
}

/** Units with an order get their routes before everybody else. */
function planOrderedFirst(s: BattleState): void {
  const ordered: string[] = [];
  const others: string[] = [];
  for (const id of s.planQueue) (s.actorIndex.get(id)?.commandRoute ? ordered : others).push(id);
  if (ordered.length > 0) s.planQueue = ordered.concat(others);
}

function callRecon(s: BattleState, point: Point): MapClickResult {
  const drop = callAirDrop(s, point);
  if (!drop || s.reconSupport.charges <= 0) cancelInput(s);
  return { kind: drop ? 'recon' : 'recon_unavailable' };
}

export type ModeOf<K extends InputMode['kind']> = Extract<InputMode, { kind: K }>;
