import type { Actor, BattleState } from '../../records/battleTypes';
import { type Nearest, searchNearest } from '../../rules/collision/nearestPlace';
import { isFarFrom } from '../../rules/collision/placeGrid';
import { directWeapon } from '../../rules/combat/combatDamage';
import { livingActors } from '../state/forces';
import { formationOf } from '../state/formationOf';
import { defendingInfantry } from '../state/soldierDuties';
import { aimReady } from './aiming';
import { combatTargets } from './combatTargets';
import { ARMOR_KINDS, opponentGrid, TargetKind } from './opponents';
import type { Target, TargetList } from './targetList';

/** Kinds of targets from the most to the least wanted; of equally wanted ones the nearest is chosen. */
type Priorities = readonly (readonly number[])[];

const { Barracks, Heavy, Tank, Armor, Person, Laboratory, Other } = TargetKind;

const TANK_GUN: Priorities = [[Heavy], [Tank], [Armor], [Person, Laboratory, Other], [Barracks]];
const LIGHT_WEAPON: Priorities = [[Person], [Other], [Barracks]];
const ANTITANK_SOLDIER: Priorities = [[Person], [Heavy, Tank, Armor, Laboratory, Other], [Barracks]];
const ANY_OTHER: Priorities = [[Heavy, Tank, Armor, Person, Other], [Barracks]];
const CLOSE_ASSAULT: Priorities = [ARMOR_KINDS];

/** What the unit would fire at now; of equally good targets the first in the list. */
export function chooseTarget(a: Actor, targets: TargetList, attackRange = a.attackRange): Target | null {
  return attackRange > 0 ? bestOf(prioritiesOf(a), a, targets, attackRange) : null;
}

/** The armour that a soldier without an anti-tank weapon would attack at close quarters. */
export function armorContact(s: BattleState, a: Actor, targets: TargetList): Target | null {
  if (a.type !== 'infantry' || a.role === 'antitank' || isFarFromArmor(a, targets)) return null;
  if (escortFights(s, a)) return nearestArmor(a, targets, a.visionRange);
  // Few soldiers have armour near them, and only theirs are worth a look at their orders.
  if (!nearestArmor(a, targets, 160)) return null;
  if (formationOf(s, a)?.task === 'rush') return nearestArmor(a, targets, 38);
  return nearestArmor(a, targets, defendingInfantry(s, a) ? 100 : 160);
}

/** Gives every unit its target and turns its weapon there, so that it is ready when its shot is due. */
export function orientUnits(s: BattleState): void {
  const actors = livingActors(s);
  const targets = combatTargets(s, actors);
  for (const a of actors) {
    if (a.modernRole) continue;
    const target = chooseTarget(a, targets);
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

/** Plain for most soldiers, before anybody asks for their vehicles and orders. */
function isFarFromArmor(a: Actor, targets: TargetList): boolean {
  const reach = Math.max(160, a.visionRange);
  for (const kind of ARMOR_KINDS) {
    const grid = opponentGrid(targets, a.team, kind);
    if (grid && !isFarFrom(grid, a.x, a.y, reach)) return false;
  }
  return true;
}

function nearestArmor(a: Actor, targets: TargetList, range: number): Target | null {
  return range > 0 ? bestOf(CLOSE_ASSAULT, a, targets, range) : null;
}

/** One record for all searches: a new one for every unit would be the most frequent garbage of a battle. */
const nearest: Nearest = { place: -1, squaredDistance: 0 };

function bestOf(priorities: Priorities, a: Actor, targets: TargetList, range: number): Target | null {
  nearest.place = -1;
  nearest.squaredDistance = Number.POSITIVE_INFINITY;
  for (const kinds of priorities) {
    for (const kind of kinds) {
      const grid = opponentGrid(targets, a.team, kind);
      if (grid && !isFarFrom(grid, a.x, a.y, range)) searchNearest(grid, a, range, nearest);
    }
    if (nearest.place >= 0) return targets.entries[nearest.place];
  }
  return null;
}

function prioritiesOf(a: Actor): Priorities {
  if (a.type === 'infantry') return a.role === 'antitank' ? ANTITANK_SOLDIER : LIGHT_WEAPON;
  if (a.type === 'vehicle') return directWeapon(a) === 'cannon' ? TANK_GUN : LIGHT_WEAPON;
  return a.type === 'scout' ? LIGHT_WEAPON : ANY_OTHER;
}
