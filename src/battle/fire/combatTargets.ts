import type { Actor, BattleState, Lab, Team } from '../../records/battleTypes';
import { livingBetween } from '../state/forces';
import { type Target, TargetList } from './targetList';

const NOTHING: readonly Target[] = [];

/** Whoever has just listed the living hands them in. */
export function combatTargets(s: BattleState, living?: readonly Actor[]): TargetList {
  const sites: Target[] = [];
  if (s.matchEnabled) {
    for (const base of s.bases) {
      if (base.active && base.capturedBy === null && base.health > 0) sites.push(base);
    }
  }
  for (const lab of s.research) {
    if (lab.status !== 'building' && lab.status !== 'researching') continue;
    sites.push(laboratoryTarget(lab));
  }
  const entries = listTargets(s, living, sites);
  return new TargetList(entries, s.contacts.length, entries.length - sites.length);
}

function listTargets(s: BattleState, living: readonly Actor[] | undefined, sites: Target[]): Target[] {
  if (!s.matchEnabled) return NOTHING.concat(s.contacts, sites);
  return living ? NOTHING.concat(s.contacts, living, sites) : livingBetween<Target>(s, s.contacts, sites);
}

/** A laboratory has these fields from the start. */
function laboratoryTarget(lab: Lab): Target {
  const target = { ...lab };
  target.id = `lab_${lab.id}`;
  target.labId = lab.id;
  target.active = true;
  return target;
}

/**
 * The entry with that id. All the living but the engineers are on the list while a match is on, so the battle's
 * own index finds most of them: an index of the list would cost more than all the looks at it.
 */
export function targetById(
  s: BattleState,
  targets: TargetList,
  id: string | null | undefined,
): Target | null {
  if (!id) return null;
  const a = s.matchEnabled ? s.actorIndex.get(id) : undefined;
  if (a?.alive && a.type !== 'engineer') return a;
  targets.sites ??= targets.entries.filter(isSite);
  for (const site of targets.sites) if (site.id === id) return site;
  return null;
}

function isSite(t: Target): boolean {
  return t.alive === undefined || t.type === 'engineer';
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
