// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { OffsetEntry } from '../../rules/formations/formationTypes';
import type { Actor, Formation, Point } from '../state/battleTypes';

export function matchFormationOffsets(
  members: Actor[],
  offsets: Map<string, OffsetEntry>,
  center: Point,
  heading: number,
): Map<string, OffsetEntry> {
  throw new Error('not built yet: matchFormationOffsets');
}

export function forgetMarchSlots(f: Formation): void {}
