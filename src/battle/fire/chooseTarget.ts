import { directWeapon } from '../../rules/combat/combatDamage';
import { formationOf } from '../damage/formationOf';
import { defendingInfantry } from '../squads/defensiveManeuver';
import type { Actor, BattleState } from '../state/battleTypes';
import { livingActors } from '../state/forces';
import { aimReady } from './aiming';
import { armorCandidates, combatTargets, type Target, type TargetList } from './combatTargets';
import { opponentGrid, TargetKind } from './opponentGrid';
import { rowAt, rowEnd, rowStart } from './placeGrid';

/** The target of the highest rank, of these the nearest, of these the first in the list. */
export function chooseTarget(
  a: Actor,
  targets: TargetList,
  _s: BattleState,
  attackRange = a.attackRange,
  antiArmor = false,
): Target | null {
  if (!(attackRange > 0)) return null;
  const grid = opponentGrid(targets, a.team);
  const { places, xs, ys, kinds } = grid;
  if (places.length === 0) return null;
  const ranks = ranksFor(a, antiArmor);
  const { x, y } = a;
  const reach = attackRange * attackRange;
  const lastRow = rowAt(y + attackRange);
  let best = -1;
  let bestRank = 0;
  let bestDistance = Number.POSITIVE_INFINITY;
  for (let row = rowAt(y - attackRange); row <= lastRow; row++) {
    const end = rowEnd(grid, row, x, attackRange);
    for (let slot = rowStart(grid, row, x, attackRange); slot < end; slot++) {
      const rank = ranks[kinds[slot]];
      if (rank < bestRank) continue;
      const dx = xs[slot] - x;
      const dy = ys[slot] - y;
      const distance = dx * dx + dy * dy;
      if (distance > reach || Math.abs(dx) > attackRange || Math.abs(dy) > attackRange) continue;
      if (rank === bestRank) {
        if (distance > bestDistance) continue;
        if (distance === bestDistance && places[slot] > best) continue;
      }
      best = places[slot];
      bestRank = rank;
      bestDistance = distance;
    }
  }
  return best < 0 ? null : targets.entries[best];
}

/** The armour that a soldier without an anti-tank weapon would attack at close quarters. */
export function armorContact(s: BattleState, a: Actor, targets: TargetList): Target | null {
  if (a.type !== 'infantry' || a.role === 'antitank') return null;
  const armor = armorCandidates(targets);
  const escort = a.escortId ? s.actorIndex.get(a.escortId) : undefined;
  if (escort?.targetId) return chooseTarget(a, armor, s, a.visionRange, true);
  // Few soldiers have armour near them, and only theirs are worth a look at their orders.
  if (!chooseTarget(a, armor, s, 160, true)) return null;
  if (formationOf(s, a)?.task === 'rush') return chooseTarget(a, armor, s, 38, true);
  return chooseTarget(a, armor, s, defendingInfantry(s, a) ? 100 : 160, true);
}

/** Gives every unit its target and turns its weapon there, so that it is ready when its shot is due. */
export function orientUnits(s: BattleState): void {
  const targets = combatTargets(s);
  for (const a of livingActors(s)) {
    if (a.modernRole) continue;
    const target = chooseTarget(a, targets, s);
    a.targetId = target?.id ?? null;
    const armor = !target || escortFights(s, a) ? armorContact(s, a, targets) : null;
    a.armorTargetId = armor?.id ?? null;
    const aim = target ?? armor;
    if (aim && a.type !== 'artillery' && a.type !== 'rocket') aimReady(s, a, aim);
  }
}

/** Whether a soldier's vehicle has found a target. */
export function escortFights(s: BattleState, a: Actor): boolean {
  return a.type === 'infantry' && Boolean(a.escortId && s.actorIndex.get(a.escortId)?.targetId);
}

const BARRED = -1;

// What decides how a unit ranks its targets; the sum of its marks is its row in the table.
const HAS_CANNON = 1;
const HUNTS_PEOPLE = 2;
const FIGHTS_ARMOR = 4;
const FIGHTS_LABORATORIES = 8;

const RANKS = Array.from({ length: 16 }, (_, marks) => {
  const ranks = new Int8Array(7);
  const armor = (marks & FIGHTS_ARMOR) !== 0;
  const cannon = (marks & HAS_CANNON) !== 0;
  ranks[TargetKind.Barracks] = 0;
  ranks[TargetKind.Heavy] = armor ? (cannon ? 7 : 1) : BARRED;
  ranks[TargetKind.Tank] = armor ? (cannon ? 6 : 1) : BARRED;
  ranks[TargetKind.Armor] = armor ? (cannon ? 5 : 1) : BARRED;
  ranks[TargetKind.Person] = marks & HUNTS_PEOPLE ? 3 : 1;
  ranks[TargetKind.Laboratory] = marks & FIGHTS_LABORATORIES ? 1 : BARRED;
  ranks[TargetKind.Other] = 1;
  return ranks;
});

/** By kind of target: its rank for this unit. */
function ranksFor(a: Actor, antiArmor: boolean): Int8Array {
  const { type } = a;
  if (type === 'vehicle') {
    const cannon = directWeapon(a) === 'cannon';
    const armor = cannon || antiArmor ? FIGHTS_ARMOR : 0;
    return RANKS[armor + (cannon ? HAS_CANNON + FIGHTS_LABORATORIES : HUNTS_PEOPLE)];
  }
  if (type === 'infantry') {
    if (a.role === 'antitank') return RANKS[HUNTS_PEOPLE + FIGHTS_ARMOR + FIGHTS_LABORATORIES];
    return RANKS[HUNTS_PEOPLE + (antiArmor ? FIGHTS_ARMOR : 0)];
  }
  if (type === 'scout') return RANKS[HUNTS_PEOPLE + (antiArmor ? FIGHTS_ARMOR : 0)];
  return RANKS[FIGHTS_ARMOR];
}
