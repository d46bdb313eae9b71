// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { ScoutPlan, ScoutSlot } from '../state/battleTypes';

export type ReconnaissancePlan = ScoutPlan & { slots: ScoutSlot[] };

export function reconnaissancePlan(): ReconnaissancePlan {
  return { radius: 300, columns: 0, rows: 0, dx: 0, dy: 0, count: 0, slots: [] };
}
