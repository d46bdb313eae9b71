import type { BattleState, Era, Lab, Team } from '../../records/battleTypes';
import { setup } from '../../rules/settings/gameSettings';
import { LAB_BUILD_SECONDS, RESEARCH_SECONDS } from '../state/battleTables';

export interface TechReadiness {
  /** Laboratories that stand and do research. */
  built: number;
  required: 3;
  /** Seconds of research of the laboratory that is furthest behind. */
  progress: number;
  ready: boolean;
}

const REQUIRED_LABS = 3;

/** The era of everything that a team receives. Once unlocked by research, the new one stays, even if laboratories fall. */
export function supplyEra(s: BattleState, team: Team): Era {
  const choice = s.eraChoices?.[team];
  if (choice === '1970') return '1970';
  const modern = choice === '2030' || s.techUnlocked[team] || techReadiness(s, team).ready;
  return modern ? '2030' : '1970';
}

export function techReadiness(s: BattleState, team: Team): TechReadiness {
  let labs = 0;
  let built = 0;
  let progress = Number.POSITIVE_INFINITY;
  for (const lab of s.research) {
    if (lab.team !== team) continue;
    labs++;
    progress = Math.min(progress, lab.research);
    if (isAtWork(lab) && lab.build >= LAB_BUILD_SECONDS) built++;
  }
  const complete = labs === REQUIRED_LABS && built === REQUIRED_LABS && progress >= RESEARCH_SECONDS;
  return { built, required: REQUIRED_LABS, progress: labs > 0 ? progress : 0, ready: complete };
}

/** Whether a laboratory stands, and does research for the team that built it. */
export function isAtWork({ status, owner, team, health }: Lab): boolean {
  return status === 'researching' && owner === team && health > 0;
}

/** Whether a team still has waves to come. */
export function supplyAvailable(s: BattleState, team: Team = 0): boolean {
  const cap = s.deploymentLimits?.modernWaves ?? setup.modernWaves;
  if (s.eraChoices?.[team] === '1970') {
    return cap === -1 || (team === 0 ? s.batchId : s.enemyBatchId) < cap;
  }
  return supplyEra(s, team) === '1970' || cap === -1 || s.modernBatches[team] < cap;
}
