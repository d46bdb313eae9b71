import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import { start } from '../opening/battleOpening';
import { mapClick } from '../orders/mapClick';
import { create } from '../state/createBattle';

/** A battle just begun, with its formations on the way to points in the west of the map. */
export function openedBattle(formations = 3): BattleState {
  const s = create(1);
  s.aiEnabled = false;
  start(s, formations, 'china');
  for (let i = 0; i < formations; i++) mapClick(s, 1500, (2300 * (i + 0.5)) / formations);
  return s;
}

export function formation(s: BattleState, id: string): Formation {
  const f = s.formations.find((candidate) => candidate.id === id);
  if (!f) throw new Error(`No formation ${id}`);
  return f;
}

export function membersOf(s: BattleState, f: Formation): Actor[] {
  return s.units.filter((u) => u.formationId === f.id);
}

/** Puts everybody where he was going. */
export function arrive(units: readonly Actor[]): void {
  for (const u of units) {
    Object.assign(u, { x: u.goal.x, y: u.goal.y, path: [], pathIndex: 0, needsPath: false, blocked: false });
  }
}
