import type { BattleState, OwnerId } from '../../records/battleTypes';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { emit } from '../events/eventLog';
import { displayName } from '../match/matchResult';
import { formationMembers } from '../state/forces';
import { recallOfficers } from './assignOfficer';
import { balanceOfficers } from './balanceOfficers';

const DEPUTIES = '副官与军长';

/**
 * Hands the battle of a player who has left to his officers. Whoever else he names as his deputy, these are
 * the ones who take over.
 */
export function delegate(s: BattleState, _persona?: string): boolean {
  if (s.phase !== 'running') return false;
  if (s.delegated) return true;
  s.hostedEver = true;
  s.delegated = { persona: DEPUTIES, nextOrder: 0, level: 6 };
  balanceOfficers(s, null, { hosted: true });
  emit(s, 'player_departed', { name: displayName(s.playerName), delegate: DEPUTIES });
  return true;
}

/**
 * The player commands again. Hosting has shared all his regiments out among his officers; unless they give them
 * back, he has none to command.
 */
export function endDelegation(s: BattleState): void {
  if (!s.delegated) return;
  s.delegated = null;
  recallOfficers(s, s.network?.player);
}

/**
 * Gives the officers of players who are away whatever has no officer yet, waves too: they would find no formation to join.
 */
export function distributeHosted(s: BattleState): void {
  const owners = new Set<OwnerId>();
  const delegated = isDelegated(s);
  for (const f of s.formations) {
    if (f.mergeInto || f.officerId || f.officerAI) continue;
    const owner = f.networkOwner ?? null;
    if (owners.has(owner) || !(delegated || profileFor(s, owner)?.hosted)) continue;
    if (formationMembers(s, f).length > 0) owners.add(owner);
  }
  for (const owner of owners) balanceOfficers(s, owner, { hosted: true });
}

/** In a battle that has been left, once a second. */
export function delegateOrders(s: BattleState): void {
  if (!s.delegated || s.elapsed < s.delegated.nextOrder) return;
  s.delegated.nextOrder = s.elapsed + 1;
  distributeHosted(s);
}

/** A view of the right side sees through to the left side's delegation: only one of its own counts. */
function isDelegated(s: BattleState): boolean {
  return Boolean(s.delegated) && (s.commandTeam !== 1 || Object.hasOwn(s, 'delegated'));
}
