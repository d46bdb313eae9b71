// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type {
  BattleState,
  FactionId,
  Formation,
  LayoutShape,
  MapClickPlacement,
  MapClickResult,
} from '../state/battleTypes';

export function start(s: BattleState, n: number, faction: FactionId): boolean {
  return false;
}

export function beginBattle(s: BattleState): void {}

export function openingShape(): LayoutShape {
  return '保持';
}

export function openingFacing(f: Formation): number {
  return 0;
}

export function deploymentTap(
  s: BattleState,
  x: number,
  y: number,
  placement: MapClickPlacement,
): MapClickResult {
  return { kind: 'ignored' };
}
