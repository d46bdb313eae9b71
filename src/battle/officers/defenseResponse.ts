// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type {
  Actor,
  BattleState,
  DefenseResponse,
  Formation,
  Lab,
  MapSignal,
  Officer,
  OfficerPlan,
} from '../state/battleTypes';

export type ResponseLab = Lab & { friendly: boolean };

export function officerDefenseResponse(
  s: BattleState,
  f: Formation,
  plan: OfficerPlan,
  allies: Formation[],
  enemies: Actor[],
  labs: ResponseLab[],
  signals: MapSignal[] | undefined,
  officers: Officer[],
): DefenseResponse | null {
  return null;
}
