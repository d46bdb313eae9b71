import type { Actor, BattleState } from '../state/battleTypes';
import { assaultArmor, dropArmorAssault } from './armorAssault';
import type { Target, TargetList } from './combatTargets';
import { demolition } from './demolition';
import type { AssaultPlan } from './demolitionSquads';
import { ARMOR_KINDS, opponentsOf } from './opponents';

const HUNTING_RANGE = 700;

/** A robot dog carries charges to buildings and to armour; its gun is served with the other machines'. */
export function fightAsDog(s: BattleState, a: Actor, targets: TargetList, plan: AssaultPlan): void {
  if ((a.demolition || plan.members.has(a.id)) && demolition(s, a, plan)) return;
  if (a.charges <= 0) {
    dropArmorAssault(s, a);
    return;
  }
  const armor = firstArmor(a, targets);
  if (armor || a.armorAssault) assaultArmor(s, a, armor, false, 'rifle');
}

/** Of the known enemy armour within range the first in the list, so that a pack goes for one vehicle. */
function firstArmor(a: Actor, targets: TargetList): Target | null {
  const { listed } = opponentsOf(targets, a.team);
  let first = Number.POSITIVE_INFINITY;
  for (const kind of ARMOR_KINDS) {
    for (const place of listed[kind]) {
      if (place >= first) break;
      const { x, y } = targets.entries[place];
      if ((x - a.x) ** 2 + (y - a.y) ** 2 > HUNTING_RANGE ** 2) continue;
      first = place;
      break;
    }
  }
  return Number.isFinite(first) ? targets.entries[first] : null;
}
