// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

export const OrvaneRiVoOpponent = {
  init(): void {},
  tick(): void {},
  reinforce(): boolean {
    return false;
  },
  rebalance(): void {},
  profileFor(): null {
    return null;
  },
};
