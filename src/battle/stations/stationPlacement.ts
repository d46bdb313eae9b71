// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { OffsetEntry } from '../../rules/formations/formationTypes';
import type { Actor, BattleState, Formation, MovementProfile, Point } from '../state/battleTypes';

export function formationOffsets(
  s: BattleState,
  f: Formation,
  members: Actor[],
  defending: boolean,
): Map<string, OffsetEntry> {
  throw new Error('not built yet: formationOffsets');
}

export function fitShield(
  center: Point,
  heading: number,
  offsets: Iterable<OffsetEntry>,
): Point & { scale: number } {
  throw new Error('not built yet: fitShield');
}

export function formationPoint(
  center: Point & { scale?: number },
  offset: OffsetEntry,
  heading: number,
): Point {
  throw new Error('not built yet: formationPoint');
}

export function coverPosition(
  point: Point,
  navigationProfile: MovementProfile,
): Point & { score: number; natural: boolean } {
  throw new Error('not built yet: coverPosition');
}

export function commandCenter(point: Point): Point {
  throw new Error('not built yet: commandCenter');
}
