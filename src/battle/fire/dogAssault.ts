import { due } from '../../rules/dueTime';
import type { Actor, BattleState } from '../state/battleTypes';
import { assaultArmor, dropArmorAssault } from './armorAssault';
import type { Target, TargetList } from './combatTargets';
import { demolition } from './demolition';
import type { AssaultPlan } from './demolitionSquads';
import { armorOf } from './opponents';

const HUNTING_RANGE = 700;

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
  const armor = firstArmor(a, targets);
  if (armor || a.armorAssault) assaultArmor(s, a, armor, false, 'rifle');
}

/** Of the known enemy armour within range the first in the list, so that a pack goes for one vehicle. */
function firstArmor(a: Actor, targets: TargetList): Target | null {
  const { places, xs, ys } = armorOf(targets, a.team);
  const { x, y } = a;
  for (let i = 0; i < places.length; i++) {
    const dx = xs[i] - x;
    const dy = ys[i] - y;
    if (dx * dx + dy * dy <= HUNTING_RANGE * HUNTING_RANGE) return targets.entries[places[i]];
  }
  return null;
}
