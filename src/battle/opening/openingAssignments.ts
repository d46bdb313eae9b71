// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Formation, Point, Team } from '../state/battleTypes';

export function openingAssignments(
  s: BattleState,
  formations: Formation[],
  points: Point[],
  team?: Team,
  fill = false,
): { form: Formation; point: Point }[] {
  return [];
}
