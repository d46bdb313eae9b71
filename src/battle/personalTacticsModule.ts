// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Formation, OfficerPlan } from './state/battleTypes';

/** Assembled here because it joins the strategy of the computer's side with the loadout tables. */
export const OrvaneRiVoPersonalTactics = {
  decide(): boolean {
    return false;
  },
  cancel(f: Formation): void {
    f.personalPlan = null;
    f.personalControl = false;
  },
  strategicPlan(): OfficerPlan | null {
    return null;
  },
  capabilities(): { level: number; strategies: number; cooperation: number } {
    return { level: 4, strategies: 4, cooperation: 1 };
  },
};
