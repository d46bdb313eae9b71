import type { Actor, Formation, MarchPlace, Point, StationSlot } from '../../records/battleTypes';

/** Records where a member belongs. */
export function rememberStation(f: Formation, u: Actor, point: Point, march?: MarchPlace): StationSlot {
  const { x, y } = point;
  u.formationStation = { x, y };
  const { id: unitId, type, role, tacticalRole, defenseHeading, pace, coverKind } = u;
  const slot = { unitId, type, role, x, y, tacticalRole, defenseHeading, pace, coverKind, march };
  f.stationSlots.push(slot);
  return slot;
}
