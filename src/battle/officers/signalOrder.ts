// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Formation, MapSignal, Officer, OfficerPlan } from '../state/battleTypes';

export function signalOrder(
  s: BattleState,
  f: Formation,
  allies: Formation[],
  signals: MapSignal[],
  config: Officer,
): OfficerPlan | null {
  return null;
}
