// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Point } from '../../battle/state/battleTypes';

export const OrvaneRiVoAirshow = {
  schedule(): void {},
  update(): void {},
  trails(): Point[] {
    return [];
  },
  illuminated(): boolean {
    return false;
  },
  planes(): unknown[] {
    return [];
  },
};
