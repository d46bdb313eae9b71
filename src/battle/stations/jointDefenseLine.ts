// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type {
  BattleState,
  Era,
  Formation,
  JointTransform,
  MapClickPlacement,
  Point,
} from '../state/battleTypes';

export function deployJointDefense(
  s: BattleState,
  x: number,
  groupEra: Era = s.activeEra,
  placement: MapClickPlacement = {},
): void {}

export function assignJointFormation(s: BattleState, f: Formation): void {}

export function jointPoint(p: Point, transform: JointTransform | null | undefined, inverse = false): Point {
  return { x: p.x, y: p.y };
}
