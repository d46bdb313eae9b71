/*
 * Moves a battle on by one small slice of time. Each step advances the clock and then either plays
 * the finale or runs the full round of movement, sight, fire and capture. The parts work together
 * mainly through the shared BattleState, so a call sees what the calls before it have changed.
 * Work that isn't needed in each step keeps its next time in the state and returns early until
 * then. Fast-forward and delegated play both go through the same step.
 */
import { watchHazards } from '../../ai/danger/hazardTick';
import { updateFlyovers } from '../../ai/flyovers/flyoverSchedule';
import { tickMachines } from '../../ai/machines/machineTick';
import { commandForces } from '../../ai/opponent/command';
import { bringWave } from '../../ai/opponent/waves';
import { supportFormations } from '../../ai/squadSupport/supportTick';
import type { BattleState } from '../../records/battleTypes';
import { due } from '../../rules/dueTime';
import { finishReactions } from '../damage/finishReactions';
import { orientUnits } from '../fire/chooseTarget';
import { closeImpacts } from '../fire/impactSpace';
import { fireLabBatteries } from '../fire/labGuns';
import { projectilePass } from '../fire/projectilePass';
import { unitFire } from '../fire/unitFire';
import { crushInfantry } from '../motion/infantryCrush';
import { processPaths } from '../motion/pathQueue';
import { delegateOrders } from '../officers/delegation';
import { rechargeRecon, updateFlights } from '../recon/airDrops';
import { recoverScouts, resumePatrols, scoutHandoffs } from '../recon/scoutPatrols';
import { updateReinforcementJoining } from '../reinforcement/joinFormation';
import { reinforce, updateReinforcementClocks } from '../reinforcement/waveClocks';
import { updateLaboratories } from '../research/laboratories';
import { unlockEra } from '../research/unlockEra';
import { coordinationTickApi, modernTickApi, opponentApi, tacticalApi } from '../serviceTables';
import { updateVision } from '../sight/vision';
import { autonomousOrders } from '../squads/companions';
import { followEscorts } from '../squads/followEscorts';
import { cleanDead, cleanup, removeDead } from '../state/battleCleanup';
import { updateCapture } from './barracksCapture';
import { tickFinale } from './battleFinale';
import { evaluateMatch } from './matchResult';
import { moveForces, tanksOnTheMove, updateCollisions } from './movementPass';
import { reviewSecond } from './secondReview';
import { fireSupport } from './supportPass';

/** The only thing that moves a battle on. The order of the calls is a rule of the game. */
export function step(s: BattleState, dt: number): void {
  // Written as a negated range so that NaN, which fails both comparisons, is refused too. The
  // small excess over 0.1 leaves room for rounding.
  if (!(dt > 0 && dt <= 0.100001)) throw new Error('Invalid time step');
  if (s.phase !== 'running') return;
  s.elapsed += dt;
  forgetDeathVision(s);
  // A pass that failed half-way must not leave its victims to this step.
  closeImpacts(s);
  cleanupEachMinute(s);
  // During the finale nothing below runs: no orders, movement or damage, only the clock, the
  // cleanup above and the scene itself.
  if (s.finale) {
    tickFinale(s);
    return;
  }
  watchHazards(s, tacticalApi);
  updateFlyovers(s);
  rechargeRecon(s);
  cleanDead(s);
  updateCollisions(s);
  finishReactions(s);
  supportFormations(s, coordinationTickApi);
  forgetLostPatrols(s);
  processPaths(s);
  followWhenDue(s);
  // The tanks are picked before moveForces and used after it, so the choice rests on their state
  // before this step's movement.
  const tanks = tanksOnTheMove(s);
  moveForces(s, dt);
  crushInfantry(s, tanks);
  recoverScouts(s);
  updateLaboratories(s, dt);
  unlockEra(s, 0);
  unlockEra(s, 1);
  lookAroundWhenDue(s);
  if (s.matchEnabled) commandForces(s, opponentApi);
  reviewSecond(s);
  updateFlights(s, dt);
  fireSupport(s);
  projectilePass(s);
  updateReinforcementClocks(s, dt);
  // Comes before unitFire, so shots in this step can already use the new aim.
  aimWhenDue(s);
  unitFire(s);
  tickMachines(s, modernTickApi);
  fireLabBatteries(s);
  removeDead(s);
  // Comes after all the fire of this step, so a side that has just lost its last soldier starts
  // the finale at once.
  updateCapture(s, dt);
  // One that began in this very step starts at age 0.
  if (s.finale) tickFinale(s);
  evaluateMatch(s);
  retryWavesWhenDue(s);
}

/** Fast-forward. */
export function advance(s: BattleState, seconds: number): void {
  if (!(seconds >= 0 && seconds <= 1200)) throw new Error('Invalid advance');
  let left = seconds;
  // The tolerance keeps the rounding left by repeated subtraction from causing one more, tiny
  // step. If the battle ends on the way, the remaining steps return at once.
  while (left > 1e-8) {
    const dt = Math.min(0.1, left);
    step(s, dt);
    left -= dt;
  }
}

/** The step of a battle that its player has handed to officers. */
export function stepDelegated(s: BattleState, dt: number): void {
  // Orders are given first, so the step that follows already works with them.
  if (!s.delegated || s.phase !== 'running') return;
  delegateOrders(s);
  step(s, dt);
}

function forgetDeathVision(s: BattleState): void {
  // Looks before it filters, so a new array is made only when something has expired. A sight that
  // expires exactly now is dropped.
  if (s.deathVision?.some((sight) => sight.expiresAt <= s.elapsed)) {
    s.deathVision = s.deathVision.filter((sight) => sight.expiresAt > s.elapsed);
  }
}

function cleanupEachMinute(s: BattleState): void {
  // The first cleanup comes at 60 seconds if no time is set. Later ones count from the last run.
  if (s.elapsed < (s.cleanupAt ?? 60)) return;
  cleanup(s);
  s.cleanupAt = s.elapsed + 60;
}

function forgetLostPatrols(s: BattleState): void {
  for (const side of [s.units, s.enemies]) {
    for (const u of side) {
      // A patrol unit that is dead or no longer in the index is forgotten.
      if (u.patrolUnitId && !s.actorIndex.get(u.patrolUnitId)?.alive) u.patrolUnitId = null;
    }
  }
}

function followWhenDue(s: BattleState): void {
  if (!due(s.elapsed, s.nextFollow)) return;
  // Counts from now and not from the time that was due: a round due at 0.8 but run at 0.85 is
  // followed by one at 1.65.
  s.nextFollow = s.elapsed + 0.8;
  updateReinforcementJoining(s);
  followEscorts(s);
  autonomousOrders(s);
}

function lookAroundWhenDue(s: BattleState): void {
  if (!due(s.elapsed, s.nextVision)) return;
  s.nextVision = s.elapsed + 0.3;
  updateVision(s);
  scoutHandoffs(s);
  resumePatrols(s);
}

function aimWhenDue(s: BattleState): void {
  if (!due(s.elapsed, s.nextAim)) return;
  s.nextAim = s.elapsed + 0.2;
  orientUnits(s);
}

/** Waves that found no place to arrive. */
function retryWavesWhenDue(s: BattleState): void {
  if (!due(s.elapsed, s.nextSpawnRetry)) return;
  // Set even when no wave is waiting, so a wave that has just failed may wait up to a second. The
  // flags aren't cleared here; one that is still set leads to another try.
  s.nextSpawnRetry = s.elapsed + 1;
  if (s.pendingOwnReinforcement) reinforce(s);
  if (s.pendingEnemyReinforcement) bringWave(s, opponentApi);
}
