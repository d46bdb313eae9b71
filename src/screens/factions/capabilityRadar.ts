// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Era } from '../../battle/state/battleTypes';

export function radar(id: string, era: Era): string {
  return '';
}
