// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, LayoutShape, Point } from '../state/battleTypes';

export function selectFormation(s: BattleState, id: string): boolean {
  return false;
}

export function formationPreview(
  s: BattleState,
  id: string,
  point: Point,
  heading: number,
  shape: LayoutShape,
  pocketScale = 1,
  orderId?: number | string,
): (Point & { id: string })[] {
  return [];
}

export function jointPreview(
  s: BattleState,
  point: Point,
  heading: number,
  size: number,
): (Point & { id: string })[] {
  return [];
}
