// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, MapClickPlacement, MapClickResult } from '../state/battleTypes';

export function mapClick(
  s: BattleState,
  x: number,
  y: number,
  placement: MapClickPlacement = {},
): MapClickResult {
  return { kind: 'ignored' };
}
