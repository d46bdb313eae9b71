import type { Actor, BattleState } from '../../records/battleTypes';
import { combatTargets } from '../fire/combatTargets';
import { artillerySalvos, artilleryStages } from '../support/artilleryGun';
import { tickRocket } from '../support/rocketLauncher';
import { supportDefense } from '../support/supportDefense';

/** Guns and launchers of both sides: their own defence first, then their orders. */
export function fireSupport(s: BattleState): void {
  const support = supportWeapons(s);
  if (support.length === 0) return;
  supportDefense(s, support, combatTargets(s).entries);
  for (const u of support) if (u.type === 'rocket') tickRocket(s, u);
  artilleryStages(s, support);
  artillerySalvos(s, support);
}

/** The right side's stand among its other forces. */
function supportWeapons(s: BattleState): Actor[] {
  const support = [...s.supportUnits];
  for (const u of s.enemies) {
    if ((u.type === 'artillery' || u.type === 'rocket') && u.alive) support.push(u);
  }
  return support;
}
