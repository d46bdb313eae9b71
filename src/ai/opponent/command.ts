import type { Actor, BattleState } from '../../records/battleTypes';
import { due } from '../../rules/dueTime';
import { noise } from '../../rules/formations/stableNoise';
import type { OpponentApi } from '../battleServices';
import { planFire } from './firePlan';
import { aiLevel, settingsFor } from './personas';

const PLAN_SALT = 81;

/** The computer's command in one step: new plans for the groups that are due, then its artillery and rockets. */
export function commandForces(s: BattleState, api: OpponentApi): void {
  if (!s.aiEnabled) return;
  const now = s.elapsed;
  const firePlanIsDue = due(now, s.nextEnemyFirePlan);
  if (firePlanIsDue || someGroupIsDue(s)) {
    const spotted = api.livingActors(s).filter((a) => a.team === 0 && a.enemyKnown);
    planGroups(s, spotted, api);
    if (firePlanIsDue) planFire(s, aiLevel(s), spotted, api);
  }
  const mission = s.enemyFireMission;
  if (mission.expiresAt && now >= mission.expiresAt) mission.enabled = false;
}

function someGroupIsDue(s: BattleState): boolean {
  for (const group of s.enemyGroups) if (due(s.elapsed, group.nextOrder)) return true;
  return false;
}

function planGroups(s: BattleState, spotted: readonly Actor[], api: OpponentApi): void {
  const { interval } = settingsFor(s);
  const level = aiLevel(s);
  for (const group of s.enemyGroups) {
    if (!due(s.elapsed, group.nextOrder)) continue;
    // The offset keeps the groups from planning all in the same step.
    group.nextOrder = s.elapsed + interval + noise(group.id, PLAN_SALT);
    api.planGroup(s, group, level, spotted);
  }
}
