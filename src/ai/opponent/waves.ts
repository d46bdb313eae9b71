import type { BattleState, EnemyGroup } from '../../records/battleTypes';
import type { OpponentApi } from '../battleServices';
import { networkWave } from './networkWaves';
import { createGroup } from './openingForces';
import { rebalance } from './rebalance';
import { regiment } from './regiments';

/** Brings the right side its next wave, two regiments and the guns that are due; false when it gets no more. */
export function bringWave(s: BattleState, api: OpponentApi): boolean {
  s.pendingEnemyReinforcement = false;
  if (!api.supplyAvailable(s, 1)) return false;
  s.spawnOrigins ??= [undefined, undefined];
  s.spawnOrigins[1] = api.spawnPoint(s, 1);
  s.enemyBatchId++;
  s.modernBatches ??= [0, 0];
  if (api.era(s, 1) === '2030') s.modernBatches[1]++;

  if (s.networkFactionState && Array.isArray(s.networkEnemyFormations) && !s.aiEnabled) {
    networkWave(s, s.networkEnemyFormations, api);
  } else {
    // It may have taken over a single regiment, or nobody at all.
    if (s.enemyGroups.length === 0) s.enemyGroups.push(createGroup(0));
    const [weakest, next = weakest] = weakestGroups(s);
    regiment(s, weakest, api, true);
    regiment(s, next, api, true);
    api.replenishSupport(s, 1);
  }
  rebalance(s);
  // Everybody thinks again with the new strength.
  for (const group of s.enemyGroups) group.nextOrder = 0;
  return true;
}

function weakestGroups(s: BattleState): EnemyGroup[] {
  const strength = new Map<string, number>();
  for (const { formationId, alive } of s.enemies) {
    if (formationId && alive !== false) strength.set(formationId, (strength.get(formationId) ?? 0) + 1);
  }
  const members = (group: EnemyGroup) => strength.get(group.id) ?? 0;
  return [...s.enemyGroups].sort((a, b) => members(a) - members(b));
}
