/*
 * Records a team's era in the battle state and brings its living guns up to date, so that repeated
 * calls announce a change once.
 */
import type { Actor, BattleState, Era, Team } from '../../records/battleTypes';
import { vitals } from '../../rules/combat/unitVitals';
import { emit } from '../events/eventLog';
import { supplyEra } from './supplyEra';

/** Takes note of the era that a team has reached: announces a change, and renews the guns that it has. */
export function unlockEra(s: BattleState, team: Team): Era {
  const era = supplyEra(s, team);
  const modern = era === '2030';
  if (modern !== s.techUnlocked[team]) {
    s.techUnlocked[team] = modern;
    if (modern) emit(s, 'era_unlocked', { team, era: '2030' });
    else emit(s, 'era_supply_reverted', { team, era: '1970' });
  }
  // This runs on every call in the modern era, not just at the change, so older guns that joined
  // since are renewed too.
  if (modern) {
    s.supportModern ??= [false, false];
    s.supportModern[team] = true;
    upgradeSupport(s, team);
  }
  return era;
}

function upgradeSupport(s: BattleState, team: Team): void {
  for (const u of team === 0 ? s.supportUnits : s.enemies) {
    if (u.era === '2030' || !u.alive || (u.type !== 'artillery' && u.type !== 'rocket')) continue;
    modernise(u);
    emit(s, 'support_upgraded', { unitId: u.id, team });
  }
}

function modernise(u: Actor): void {
  // Taken before the new values overwrite them.
  const { hp, maxHp, aimHeading, targetId } = u;
  u.era = '2030';
  Object.assign(u, vitals(u), { aimHeading, targetId });
  // The share of health is kept: 50 of 100 becomes 80 of 160.
  u.hp = u.maxHp * (hp / maxHp);
}
