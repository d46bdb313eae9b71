/*
 * Both lookups filter the battle's actors afresh on each call, so a result goes stale as soon as
 * somebody falls.
 */
import type { Actor, BattleState, Team } from '../../records/battleTypes';
import { ownedSupport } from './forces';

/** A team's living guns and launchers. */
export function supportFor(s: BattleState, team: Team = 0): Actor[] {
  const support: Actor[] = [];
  for (const u of team === 0 ? s.supportUnits : s.enemies) {
    if ((u.type === 'artillery' || u.type === 'rocket') && u.alive) support.push(u);
  }
  return support;
}

/** The player's living launchers by id. */
export function livingLaunchers(s: BattleState): Map<string, Actor> {
  const launchers = new Map<string, Actor>();
  // An actor without an `alive` flag counts as living here, while `supportFor` passes him over.
  for (const u of ownedSupport(s)) if (u.type === 'rocket' && u.alive !== false) launchers.set(u.id, u);
  return launchers;
}
