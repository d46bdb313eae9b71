import type { Actor, BattleState, Era, Team } from '../../records/battleTypes';
import { vitals } from '../../rules/combat/unitVitals';
import { setup } from '../../rules/settings/gameSettings';
import { emit } from '../events/eventLog';
import { RESEARCH_SECONDS } from '../state/battleTables';
import { LAB_BUILD_SECONDS } from './laboratories';

export interface TechReadiness {
  /** Laboratories that stand and do research. */
  built: number;
  required: 3;
  /** Seconds of research of the laboratory that is furthest behind. */
  progress: number;
  ready: boolean;
}

const REQUIRED_LABS = 3;

/** The era of everything that a team receives from now on. Announces a change and renews the team's guns. */
export function era(s: BattleState, team: Team): Era {
  const modern = readyFor2030(s, team);
  if (modern !== s.techUnlocked[team]) {
    s.techUnlocked[team] = modern;
    if (modern) emit(s, 'era_unlocked', { team, era: '2030' });
    else emit(s, 'era_supply_reverted', { team, era: '1970' });
  }
  if (!modern) return '1970';
  s.supportModern ??= [false, false];
  s.supportModern[team] = true;
  upgradeSupport(s, team);
  return '2030';
}

export function techReadiness(s: BattleState, team: Team): TechReadiness {
  let labs = 0;
  let built = 0;
  let progress = Number.POSITIVE_INFINITY;
  for (const lab of s.research) {
    if (lab.team !== team) continue;
    labs++;
    progress = Math.min(progress, lab.research);
    const standing = lab.status === 'researching' && lab.owner === team && lab.health > 0;
    if (standing && lab.build >= LAB_BUILD_SECONDS) built++;
  }
  const complete = labs === REQUIRED_LABS && built === REQUIRED_LABS && progress >= RESEARCH_SECONDS;
  return { built, required: REQUIRED_LABS, progress: labs > 0 ? progress : 0, ready: complete };
}

/** Whether a team still has waves to come. */
export function supplyAvailable(s: BattleState, team: Team = 0): boolean {
  const cap = s.deploymentLimits?.modernWaves ?? setup.modernWaves;
  if (s.eraChoices?.[team] === '1970') {
    return cap === -1 || (team === 0 ? s.batchId : s.enemyBatchId) < cap;
  }
  return era(s, team) === '1970' || cap === -1 || s.modernBatches[team] < cap;
}

/** Once unlocked by research, the new era stays, even if laboratories fall later. */
function readyFor2030(s: BattleState, team: Team): boolean {
  const choice = s.eraChoices?.[team];
  if (choice === '1970') return false;
  return choice === '2030' || s.techUnlocked[team] || techReadiness(s, team).ready;
}

function upgradeSupport(s: BattleState, team: Team): void {
  for (const u of team === 0 ? s.supportUnits : s.enemies) {
    if (u.era === '2030' || !u.alive || (u.type !== 'artillery' && u.type !== 'rocket')) continue;
    modernise(u);
    emit(s, 'support_upgraded', { unitId: u.id, team });
  }
}

function modernise(u: Actor): void {
  const { hp, maxHp, aimHeading, targetId } = u;
  u.era = '2030';
  Object.assign(u, vitals(u), { aimHeading, targetId });
  u.hp = u.maxHp * (hp / maxHp);
}
