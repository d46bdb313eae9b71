import type { BattleState, Formation } from '../../records/battleTypes';

/** Lets a formation obey its player instead of marching into another. Idle for a while, it looks for one again. */
export function endMerge(s: BattleState, f: Formation): void {
  f.orphanActivityAt = s.elapsed;
  f.mergeInto = null;
  f.mergeGoal = null;
}
