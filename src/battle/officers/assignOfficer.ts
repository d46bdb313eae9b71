/*
 * Moves command of a formation between a player and his officers by rewriting the formation's
 * officer fields in place. An assignment first looks at the owner's other formations of the same
 * era. If none of them is still the player's, or six officer numbers are already taken, the work
 * goes to balanceOfficers; otherwise one free officer takes over this formation alone. Taking back
 * uses the same entry point with `takeover`, and recallOfficers repeats it for each formation that
 * qualifies.
 */
import { cancelTactic } from '../../ai/strategy/contactTactics';
import type { BattleState, Formation, Officer, OwnerId } from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { cleanOfficers } from '../../rules/loadout/cleanLoadout';
import { sameOwner } from '../../rules/ownership';
import { emit } from '../events/eventLog';
import { claimFormationNumber } from '../reinforcement/joinFormation';
import { endMerge } from '../state/endMerge';
import { formationMembers } from '../state/forces';
import { holdHere } from '../state/holdHere';
import { assignFormation } from '../stations/formationStations';
import { balanceOfficers } from './balanceOfficers';
import { updateOfficer } from './planOfficer';
import { bestOfficer } from './shareRecipients';

/** Gives a formation to an officer, or with `takeover` back to its player. */
export function assignOfficer(s: BattleState, id: string, takeover = false): boolean {
  const f = s.formations.find((formation) => formation.id === id);
  if (!f || f.incoming || s.phase !== 'running' || formationMembers(s, f).length === 0) return false;
  if (takeover) return relieveOfficer(s, f);
  if (f.officerId) return false;
  const { era, networkOwner: owner } = f;
  const others = s.formations.filter((g) => g !== f && g.era === era && sameOwner(g.networkOwner, owner));
  // Without another formation of his own in this era, the player gives away his last one here, so
  // the whole force is shared out anew as a handover.
  if (!others.some((other) => isPlayers(s, other))) {
    return balanceOfficers(s, owner, { era, sourceId: id, handover: true });
  }
  const used = new Set<number>();
  for (const g of others) {
    // Officers whose formation has no members left count as free again, and those marked officerAI
    // don't block a number either.
    if (g.officerId && !g.officerAI && formationMembers(s, g).length > 0) used.add(g.officerId);
  }
  if (used.size === 6) return balanceOfficers(s, owner, { era, sourceId: id });
  const officer = freeOfficer(cleanOfficers(profileFor(s, owner)?.officers), used);
  if (!officer) return false;
  takeCommand(f, officer);
  updateOfficer(s, f, true);
  emit(s, 'officer_assigned', { officer: officer.id, level: officer.level });
  return true;
}

/** Takes all formations back from an owner's officers. His commander stays. */
export function recallOfficers(s: BattleState, owner?: OwnerId): boolean {
  if (s.phase !== 'running' || s.finale) return false;
  let recalled = false;
  // Walks a copy, so that changes to the list during a takeover can't make the loop skip a
  // formation.
  for (const f of [...s.formations]) {
    const led = f.officerId && f.officerId <= 5 && !f.officerAI && sameOwner(f.networkOwner, owner);
    if (led && assignOfficer(s, f.id, true)) recalled = true;
  }
  return recalled;
}

function isPlayers(s: BattleState, f: Formation): boolean {
  if (!f.number || f.officerId || f.incoming || f.merged) return false;
  return formationMembers(s, f).length > 0;
}

/** The commander only leads once all the others do. */
function freeOfficer(officers: readonly Officer[], used: ReadonlySet<number>): Officer | null {
  // With 1 to 4 in use, 5 is the only choice; once 1 to 5 all lead, the list is empty and the
  // commander's turn comes.
  const free = officers.filter(({ id }) => !used.has(id) && id < COMMANDER);
  if (free.length > 0) return bestOfficer(free);
  return used.has(COMMANDER) ? null : officers[5];
}

function takeCommand(f: Formation, { id, level }: Officer): void {
  f.officerAI = false;
  f.officerId = id;
  f.officerLevel = level;
  // The number marks a formation as the player's own, so it goes before updateOfficer plans,
  // together with old merge and route state.
  f.number = null;
  f.openingOrder = false;
  f.mergeInto = null;
  f.mergeGoal = null;
  f.officerRouteStage = 0;
  f.officerIntent = null;
}

/** The formation holds where it stands until its player has an order for it. */
function relieveOfficer(s: BattleState, f: Formation): boolean {
  if (!f.officerId) return false;
  f.officerId = null;
  f.officerTactics = null;
  f.officerStrategy = null;
  f.officerIntent = null;
  f.officerSignal = undefined;
  f.officerDefenseResponse = undefined;
  endMerge(s, f);
  if (f.orphan) f.number = null;
  else claimFormationNumber(s, f);
  cancelTactic(f);
  holdHere(s, f);
  // Reads f.goal only after holdHere has run, so a goal set there is the one the stations are
  // assigned for.
  assignFormation(s, f, f.goal);
  emit(s, 'officer_relieved', { number: f.number });
  return true;
}
