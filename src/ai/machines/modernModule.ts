// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor } from '../../battle/state/battleTypes';

export const OrvaneRiVoModern = {
  SPECIAL: {},
  DOG: {},
  DRONE: {},
  configure(): void {},
  exposure(): number {
    return 1;
  },
  intercept(): Actor | null {
    return null;
  },
  formationPace(): number {
    return 0;
  },
  tick(): void {},
};
