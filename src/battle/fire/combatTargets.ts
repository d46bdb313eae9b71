import type { ShotTarget } from '../../ai/battleServices';
import type { SpatialIndex } from '../../rules/collision/spatialIndex';
import type { BattleState, Team } from '../state/battleTypes';
import { livingActors } from '../state/forces';
import type { CrowdGrid } from './grenadeCrowds';
import type { OpponentGrid } from './opponentGrid';

export type Target = ShotTarget;

/**
 * Everything that can be shot at, in the order that breaks every tie. A list serves one pass; what is worked
 * out over it on first use stands here and goes with it.
 */
export class TargetList implements Iterable<Target> {
  readonly entries: readonly Target[];
  /** By team: what its units can aim at. */
  readonly opponents: [OpponentGrid | null, OpponentGrid | null] = [null, null];
  /** By team: the enemy soldiers whom its grenades can reach. */
  readonly crowds: [CrowdGrid | null, CrowdGrid | null] = [null, null];
  armor: TargetList | null = null;
  /** For escorts on patrol. */
  patrolIndex: SpatialIndex<Target> | null = null;
  byId: Map<string, Target> | null = null;

  constructor(entries: readonly Target[]) {
    this.entries = entries;
  }

  [Symbol.iterator](): Iterator<Target> {
    return this.entries[Symbol.iterator]();
  }
}

export function combatTargets(s: BattleState): TargetList {
  const entries: Target[] = s.matchEnabled ? [...s.contacts, ...livingActors(s)] : [...s.contacts];
  if (s.matchEnabled) {
    for (const base of s.bases) {
      if (base.active && base.capturedBy === null && base.health > 0) entries.push(base);
    }
  }
  for (const lab of s.research) {
    if (lab.status !== 'building' && lab.status !== 'researching') continue;
    entries.push({ ...lab, id: `lab_${lab.id}`, labId: lab.id, active: true });
  }
  return new TargetList(entries);
}

export function targetById(targets: TargetList, id: string | null | undefined): Target | null {
  if (!id) return null;
  if (!targets.byId) {
    targets.byId = new Map();
    for (const target of targets.entries) targets.byId.set(target.id, target);
  }
  return targets.byId.get(id) ?? null;
}

/** The armour among the targets, a list of its own. */
export function armorCandidates(targets: TargetList): TargetList {
  targets.armor ??= new TargetList(targets.entries.filter(armored));
  return targets.armor;
}

/** Whether it can be hit at all: actors are alive, everything else is active. */
export function activeTarget(t: Target): boolean {
  if (t.airborne || t.type === 'aircraft') return false;
  return t.active === true || (t.alive === true && t.active !== false);
}

export function armored(t: { type?: string }): boolean {
  return t.type === 'vehicle' || t.type === 'artillery' || t.type === 'rocket';
}

/** Whether a side sees it at present. */
export function knownTo(t: Pick<Target, 'known' | 'enemyKnown'>, team: Team): boolean {
  return (team === 0 ? t.known : t.enemyKnown) === true;
}

/** Strongpoints have no team and count as the right side's. */
export function teamOf(t: Pick<Target, 'team'>): Team {
  return t.team ?? 1;
}

export function isPerson(t: { type?: string }): boolean {
  return t.type === 'infantry' || t.type === 'scout' || t.type === 'engineer';
}
