import type { BattleState, Era, Formation, OwnerId } from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { ERAS } from '../../rules/eras';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { emit } from '../events/eventLog';
import { displayName } from '../match/matchResult';
import { noteCount } from '../opening/formationGroups';
import { commandedFormations, formationMembers } from '../state/forces';
import { standStill } from '../stations/standStill';
import { assignOfficer, recallOfficers } from './assignOfficer';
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
  const owner = s.network?.player;
  // A loadout that he changed meanwhile says that he is away: his officers would take everything again.
  const profile = profileFor(s, owner);
  if (profile) profile.hosted = undefined;
  if (s.phase !== 'running' || s.finale) return;
  recallOfficers(s, owner);
  for (const era of ERAS) awaitOrders(s, era);
}

function awaitOrders(s: BattleState, era: Era): void {
  if (regiments(s, era).length === 0) recallCommander(s, era);
  const own = regiments(s, era);
  for (const f of own) standStill(s, f);
  if (own.length > 0) noteCount(s, era, own.length);
}

/** He keeps his share of the army, but not the last of it. */
function recallCommander(s: BattleState, era: Era): void {
  const led = s.formations.find((f) => f.era === era && f.officerId === COMMANDER);
  if (led) assignOfficer(s, led.id, true);
}

function regiments(s: BattleState, era: Era): Formation[] {
  return commandedFormations(s, era).filter((f) => formationMembers(s, f).length > 0);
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
