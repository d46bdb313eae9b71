/*
 * Indexes the player's rocket launchers for lookup by id; only an `alive` of exactly false keeps
 * one out.
 */
import type { Actor, BattleState } from '../../records/battleTypes';
import { ownedSupport } from '../state/forces';

/** The player's rocket launchers by id. */
export function livingLaunchers(s: BattleState): Map<string, Actor> {
  const launchers = new Map<string, Actor>();
  for (const u of ownedSupport(s)) if (u.type === 'rocket' && u.alive !== false) launchers.set(u.id, u);
  return launchers;
}
