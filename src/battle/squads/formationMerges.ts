import { cancelTactic } from '../../ai/strategy/contactTactics';
import type { Actor, BattleState, Formation, Point } from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { emit } from '../events/eventLog';
import { isTravelling } from '../motion/journey';
import { fillReinforcementSlots } from '../reinforcement/placeArrivals';
import { cancelInput } from '../state/selection';
import { assignFormation } from '../stations/formationStations';
import { isAway } from '../stations/jointDefenseLine';
import { pairEscorts } from './escortPairing';

/** Seconds without an order after which an orphaned formation looks for another to join. */
const IDLE_SECONDS = 20;
const MERGE_DISTANCE = 160;

/** Where a formation is and what it is worth: ten for a vehicle, one for anybody else. */
interface Strength {
  center: Point;
  vehicles: number;
  value: number;
}

/**
 * Idle orphans and officers' weak remnants march to the nearest formation that can take them in, and merge
 * into it on arrival. `groups` holds the living members by formation id, and follows those who change.
 */
export function updateFormationMerges(s: BattleState, groups: Map<string, Actor[]>): void {
  if (s.phase !== 'running' || !s.formations.some((f) => mayMerge(f, groups.get(f.id)))) return;
  const strengths = new Map<string, Strength>();
  for (const [id, members] of groups) strengths.set(id, strengthOf(members));
  const receiving = new Set<Formation>();
  for (const f of s.formations) {
    const strength = strengths.get(f.id);
    if (!strength || f.incoming || f.merged || receiving.has(f)) continue;
    const target = mergeTarget(s, f, strength, strengths);
    const other = target && strengths.get(target.id);
    if (!target || !other) {
      f.mergeInto = null;
      continue;
    }
    receiving.add(target);
    const isNear = squaredDistance(strength.center, other.center) < MERGE_DISTANCE * MERGE_DISTANCE;
    if (isNear || hasArrived(f, target, groups.get(f.id))) {
      other.value += strength.value;
      other.vehicles += strength.vehicles;
      merge(s, f, target, groups);
    } else {
      marchToMerge(s, f, target, other.center);
    }
  }
}

function mayMerge(f: Formation, members: readonly Actor[] | undefined): boolean {
  if (f.incoming) return false;
  if (!f.officerId) return f.orphan === true;
  return members !== undefined && members.length > 0 && members.length <= 21;
}

function strengthOf(members: readonly Actor[]): Strength {
  let x = 0;
  let y = 0;
  let vehicles = 0;
  for (const u of members) {
    x += u.x;
    y += u.y;
    if (u.type === 'vehicle') vehicles++;
  }
  const center = { x: x / members.length, y: y / members.length };
  return { center, vehicles, value: members.length + vehicles * 9 };
}

/** The nearest formation that takes this one in; none for a formation that can go on by itself. */
function mergeTarget(
  s: BattleState,
  f: Formation,
  strength: Strength,
  strengths: ReadonlyMap<string, Strength>,
): Formation | null {
  const weak = isWeakRemnant(s, f, strength);
  if (!weak && !isIdleOrphan(s, f)) return null;
  let nearest: Formation | null = null;
  let best = Number.POSITIVE_INFINITY;
  for (const g of s.formations) {
    const other = strengths.get(g.id);
    if (!other || g === f || g.era !== f.era || g.networkOwner !== f.networkOwner) continue;
    if (g.incoming || g.merged || g.mergeInto) continue;
    if (weak ? !isStronger(g, other, f, strength) : g.orphan && !g.officerId) continue;
    const distance = squaredDistance(strength.center, other.center);
    if (distance >= best) continue;
    nearest = g;
    best = distance;
  }
  return nearest;
}

/** The commander's formation is the one that others merge into; it never gives up itself. */
function isWeakRemnant(s: BattleState, f: Formation, { vehicles, value }: Strength): boolean {
  if (!f.officerId || f.officerId === COMMANDER || !due(s.elapsed, f.officerRegroupUntil)) return false;
  return vehicles <= 1 && value <= 20;
}

function isIdleOrphan(s: BattleState, f: Formation): boolean {
  if (!f.orphan || f.officerId) return false;
  return s.elapsed - (f.orphanActivityAt ?? s.elapsed) > IDLE_SECONDS;
}

/** Of two equally strong remnants the later id joins the earlier, so that they never swap places. */
function isStronger(g: Formation, other: Strength, f: Formation, strength: Strength): boolean {
  if (!g.officerId) return false;
  return other.value > strength.value || (other.value === strength.value && g.id < f.id);
}

/** Many shapes put a few men beside their middle: where their march ends they may never be that near. */
function hasArrived(f: Formation, target: Formation, members: readonly Actor[] = []): boolean {
  return f.mergeInto === target.id && members.every((u) => !isTravelling(u) && !isAway(u));
}

function merge(s: BattleState, f: Formation, target: Formation, groups: Map<string, Actor[]>): void {
  const members = groups.get(f.id) ?? [];
  for (const u of members) {
    u.formationId = target.id;
    u.orphan = target.orphan;
    u.reinforcementJoining = false;
    u.joiningNeedsSlot = false;
  }
  groups.get(target.id)?.push(...members);
  groups.delete(f.id);
  f.merged = true;
  f.mergeInto = null;
  if (s.selectedFormation === f.id) {
    s.selectedFormation = null;
    cancelInput(s);
  }
  pairEscorts(s, f.era);
  fillReinforcementSlots(s, target, members);
  emit(s, 'formation_merged', { formationId: target.id });
}

/** A new order only when the way has changed: the stations of a marching formation are dear. */
function marchToMerge(s: BattleState, f: Formation, target: Formation, center: Point): void {
  const underway = f.mergeInto === target.id && f.mergeGoal;
  if (underway && squaredDistance(underway, center) <= 60 * 60) return;
  cancelTactic(f);
  f.mergeInto = target.id;
  f.mergeGoal = { x: center.x, y: center.y };
  f.goal = { x: center.x, y: center.y };
  f.task = 'advance';
  f.orderTask = 'advance';
  f.stage = 'advance';
  f.hold = false;
  f.explicit = true;
  f.jointSector = null;
  // Their old places would lead them past the other regiment, and vehicles that they get to where they had dug in.
  f.defenseAnchor = null;
  f.heldOffsets = null;
  assignFormation(s, f, f.goal);
}
