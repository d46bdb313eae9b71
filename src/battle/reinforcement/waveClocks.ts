import { spawnPoint } from '../../ai/danger/shelter';
import { scheduleFlyover } from '../../ai/flyovers/flyoverSchedule';
import { bringWave } from '../../ai/opponent/waves';
import type { Actor, BattleState, Era, Formation, Team } from '../../records/battleTypes';
import { arrivingFormation } from '../../rules/formations/copiedFormation';
import { emit } from '../events/eventLog';
import { ensureEra } from '../opening/formationGroups';
import { supplyAvailable, supplyEra } from '../research/supplyEra';
import { opponentApi, tacticalApi } from '../serviceTables';
import { reinforcementInterval } from '../state/battleTables';
import { centroid, livingMembers } from '../state/forces';
import { assignFormation } from '../stations/formationStations';
import { replenishSupport } from '../support/supportSupply';
import { addRegiment } from './addRegiment';
import { reinforcementRecipient } from './joinFormation';

/** Brings the next waves nearer, in percent of the way, and delivers those that are due. */
export function updateReinforcementClocks(s: BattleState, dt: number): void {
  const start = 100 - (s.nextReinforcement - (s.elapsed - dt));
  s.reinforcementClocks ??= [start, start];
  advanceClock(s, s.reinforcementClocks, 0, dt);
  if (s.matchEnabled) advanceClock(s, s.reinforcementClocks, 1, dt);
  s.nextReinforcement = nextWaveAt(s);
}

/** The battle time at which the player's next wave is due, if nothing makes it faster or slower. */
export function nextWaveAt(s: BattleState): number {
  const left = 100 - (s.reinforcementClocks?.[0] ?? 0);
  return s.elapsed + (left * reinforcementInterval(supplyEra(s, 0))) / 100;
}

/** Two regiments arrive at the player's barracks, with the guns that are due. */
export function reinforce(s: BattleState): boolean {
  if (!supplyAvailable(s, 0)) {
    s.pendingOwnReinforcement = false;
    return false;
  }
  const origin = spawnPoint(s, 0, tacticalApi);
  s.pendingOwnReinforcement = !origin;
  if (!origin) return false;
  s.spawnOrigins ??= [undefined, undefined];
  s.spawnOrigins[0] = origin;

  const waveEra = supplyEra(s, 0);
  ensureEra(s, waveEra);
  const recipient = reinforcementRecipient(s, waveEra);
  if (!recipient) return false;
  const alone = livingMembers(s, recipient).length === 0;
  s.batchId++;
  if (waveEra === '2030') s.modernBatches[0]++;
  const arrivals = recruit(s, waveEra);
  const group = alone ? recipient : arrivalGroup(s, recipient);
  for (const u of arrivals) {
    u.formationId = group.id;
    u.reinforcementJoining = !alone;
  }
  assignFormation(s, group);
  const { artillery, rocket: rockets } = replenishSupport(s, 0);
  emit(s, 'reinforcement_arrived', {
    batch: s.batchId,
    vehicles: 20,
    infantry: 100,
    artillery,
    rockets,
    formationId: recipient.id,
    era: waveEra,
  });
  if (waveEra === '2030') scheduleFlyover(s, '2030', s.elapsed, 0);
  return true;
}

function advanceClock(s: BattleState, clocks: [number, number], team: Team, dt: number): void {
  if (!supplyAvailable(s, team)) return;
  clocks[team] += (dt * 100) / reinforcementInterval(supplyEra(s, team));
  if (clocks[team] < 100 - 1e-8) return;
  // Taken off first: a wave that fails to arrive must not come again in every step.
  clocks[team] -= 100;
  if (team === 0) reinforce(s);
  else if (bringWave(s, opponentApi) && supplyEra(s, 1) === '2030') {
    scheduleFlyover(s, '2030', s.elapsed, 1);
  }
}

function recruit(s: BattleState, waveEra: Era): Actor[] {
  const before = s.units.length;
  addRegiment(s, 2, true, waveEra);
  addRegiment(s, 2, true, waveEra);
  return s.units.slice(before);
}

/**
 * The wave marches as a group of its own until it has caught up with the formation that it joins. It keeps to that
 * one's way of marching: a placed march draws it along.
 */
function arrivalGroup(s: BattleState, recipient: Formation): Formation {
  const group = arrivingFormation(recipient, {
    id: `arrival_${recipient.era}_${s.batchId}`,
    reinforcementTargetId: recipient.id,
    goal: centroid(s, recipient),
  });
  s.formations.push(group);
  return group;
}
