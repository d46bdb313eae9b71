import type { Actor, BattleState } from '../state/battleTypes';
import { assaultArmor, dropArmorAssault } from './armorAssault';
import { armorCandidates, type Target, type TargetList } from './combatTargets';
import { demolition } from './demolition';
import type { AssaultPlan } from './demolitionSquads';
import { opponentGrid } from './opponentGrid';
import { rowAt, rowEnd, rowStart } from './placeGrid';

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
  const armor = armorCandidates(targets);
  const grid = opponentGrid(armor, a.team);
  const { places, xs, ys } = grid;
  if (places.length === 0) return null;
  let first = Number.POSITIVE_INFINITY;
  const lastRow = rowAt(a.y + HUNTING_RANGE);
  for (let row = rowAt(a.y - HUNTING_RANGE); row <= lastRow; row++) {
    const end = rowEnd(grid, row, a.x, HUNTING_RANGE);
    for (let slot = rowStart(grid, row, a.x, HUNTING_RANGE); slot < end; slot++) {
      if (places[slot] >= first) continue;
      const dx = xs[slot] - a.x;
      const dy = ys[slot] - a.y;
      if (dx * dx + dy * dy <= HUNTING_RANGE * HUNTING_RANGE) first = places[slot];
    }
  }
  return Number.isFinite(first) ? armor.entries[first] : null;
}
