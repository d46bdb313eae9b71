// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Era, FireMission, Formation, ReconSupport, Team } from '../state/battleTypes';

export function commanderSupport(
  s: BattleState,
  f: Formation,
  team: Team,
  fire: Partial<Record<Era, FireMission>>,
  recon: ReconSupport,
  reconPool: ReconSupport = recon,
): void {}
