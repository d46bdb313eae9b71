import type { BattleState, Formation } from '../../records/battleTypes';
import { centroid } from './forces';

/** Lets a formation hold the ground on which it stands, and no sector of a line any more. */
export function holdHere(s: BattleState, f: Formation): void {
  const { x, y } = centroid(s, f);
  f.goal = { x, y };
  f.defenseAnchor = { x, y };
  f.task = 'defend';
  f.stage = 'defend_hold';
  f.hold = true;
  f.jointSector = null;
}
