import type { Actor, BattleState } from '../../records/battleTypes';
import { due } from '../../rules/dueTime';
import { assaultArmor, dropArmorAssault } from './armorAssault';
import { demolition } from './demolition';
import type { AssaultPlan } from './demolitionSquads';
import { firstArmor } from './huntedArmor';
import type { TargetList } from './targetList';

/** A robot dog carries charges to buildings and to armour; its gun is served with the other machines'. */
export function fightAsDog(s: BattleState, a: Actor, targets: TargetList, plan: AssaultPlan): void {
  const inSquad = plan.members.size > 0 && plan.members.has(a.id);
  if ((a.demolition || inSquad) && demolition(s, a, plan)) return;
  if (a.charges <= 0) {
    dropArmorAssault(s, a);
    return;
  }
  // A dog that isn't after anything yet, and couldn't begin now, needn't look.
  if (!a.armorAssault && (a.reaction || !due(s.elapsed, a.armorReadyAt))) return;
  const armor = firstArmor(targets, a.team, a.x, a.y);
  if (armor || a.armorAssault) assaultArmor(s, a, armor, false, 'rifle');
}
