/*
 * Puts a formation under command and works out where a drafted order would place units. Selecting
 * writes to the battle state, while the previews only compute map points tagged with unit ids. For
 * one formation, offsets are laid out, the centre is settled and slots are matched to units before
 * they become points. For a joint line, the formations first share it out, then each sector is
 * laid out in the line's own frame and carried to the map.
 */
import type { BattleState, Formation, LayoutShape, Point } from '../../records/battleTypes';
import { layout as lineLayout } from '../../rules/formations/defenseLineLayout';
import { setActiveEra } from '../opening/formationGroups';
import { promoteReinforcement } from '../reinforcement/joinFormation';
import { endMerge } from '../state/endMerge';
import { commandedFormations, formationMembers } from '../state/forces';
import { inStationOrder } from './formationStations';
import { shareLine } from './jointDefenseLine';
import { jointPlacement, jointPoint } from './jointLineFrame';
import { matchFormationOffsets } from './marchSlots';
import { commandCenter, fitShield, formationOffsets, formationPoint } from './stationPlacement';

type PreviewPoint = Point & { id: string };

/** Takes a formation under command; the next tap on the map gives it an order. */
export function selectFormation(s: BattleState, id: string): boolean {
  if (s.phase !== 'running') return false;
  const f = s.formations.find((formation) => formation.id === id);
  if (!f) throw new Error('Unknown formation');
  // A formation with an officer is refused before anything changes; an unknown id throws instead.
  if (f.officerId) return false;
  endMerge(s, f);
  if (f.incoming) promoteReinforcement(s, f);
  if (f.era !== s.activeEra) setActiveEra(s, f.era);
  s.selectedFormation = id;
  const { command, option } = s.movementOrder;
  s.command = command;
  s.option = option;
  // The joint mode carries no id, since such a line takes in the era's commanded formations and
  // not just the selected one.
  s.inputMode =
    command === 'defend' && option === '联防' ? { kind: 'joint_defense' } : { kind: 'formation', id };
  return true;
}

/** Where an order would send the members of a formation. Changes nothing. */
export function formationPreview(
  s: BattleState,
  id: string,
  point: Point,
  heading: number,
  shape: LayoutShape,
  pocketScale = 1,
  orderId?: number | string,
): PreviewPoint[] {
  const f = s.formations.find((formation) => formation.id === id);
  if (!f) return [];
  const members = inStationOrder(formationMembers(s, f));
  const heldOffsets = keepsPlaces(f, orderId) ? f.heldOffsets : null;
  // The spread copy carries the drafted shape and scale, so the live formation keeps its own.
  let offsets = formationOffsets(s, { ...f, shape, pocketScale, heldOffsets }, members, false);
  const goal = commandCenter(point);
  // The centre must be final before matching, which measures each unit's distance to slots placed
  // around it.
  const center = shape === '强盾' ? fitShield(goal, heading, offsets.values()) : goal;
  if (shape !== '保持') offsets = matchFormationOffsets(members, offsets, center, heading);
  const places: PreviewPoint[] = [];
  for (const u of members) {
    const offset = offsets.get(u.id);
    if (offset) places.push({ id: u.id, ...formationPoint(center, offset, heading) });
  }
  return places;
}

/** Where a joint defence line through the point would place the active era's units. */
export function jointPreview(s: BattleState, point: Point, heading: number, size: number): PreviewPoint[] {
  const groups = commandedFormations(s);
  const placement = jointPlacement(point.x, point.y, heading, size);
  const shares = shareLine(s, groups, placement);
  return groups.flatMap((f, i) => {
    // Shares are paired with formations by index, as on deployment.
    const { slots } = lineLayout(shares[i], formationMembers(s, f));
    return Array.from(slots, ([id, slot]) => ({ id, ...jointPoint(slot, placement) }));
  });
}

/** A changed draft of the same order keeps the arrangement of its first commit; order 0 never does. */
function keepsPlaces(f: Formation, orderId: number | string | null | undefined): boolean {
  // Without an order id the held places are kept; otherwise the id must equal placementId, and 0
  // fails even when both are 0.
  return orderId == null || (orderId !== 0 && orderId === f.placementId);
}
