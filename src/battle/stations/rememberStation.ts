/*
 * Gives a member a fresh copy of the point and appends a matching slot to the formation; a second
 * call for him adds another slot.
 */
import type { Actor, Formation, Point, StationSlot } from '../../records/battleTypes';

/** Records where a member belongs. */
export function rememberStation(f: Formation, u: Actor, point: Point): StationSlot {
  const { x, y } = point;
  u.formationStation = { x, y };
  const { id: unitId, type, role, tacticalRole, defenseHeading, pace, coverKind } = u;
  const slot = { unitId, type, role, x, y, tacticalRole, defenseHeading, pace, coverKind };
  f.stationSlots.push(slot);
  return slot;
}
