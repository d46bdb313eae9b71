/*
 * Seats and unseats players in a running battle and deals out anew the forces of each side
 * concerned. changeRoster checks the whole list before it touches the session, then replaces the
 * roster and shares out team by team. On a side with players, redistribute names an owner for each
 * living actor, and splitFormations then reads those owners to sort the men into formations, so
 * their order matters. A side without players goes to the computer. Views are sent last, when
 * everything has its new owner.
 */
import type { Actor, Formation, RosterMember, Team } from '../../records/battleTypes';
import { ERAS } from '../../rules/eras';
import { copy } from '../../rules/plainCopy';
import { SEATS } from '../../rules/roomSeats';
import { ROOM_FACTIONS } from '../roomSettings';
import { relieveOfficers, stopMarches } from './awayPlayers';
import { shareRecon } from './reconShares';
import { sendViews } from './seatDelivery';
import {
  branchOf,
  forgetFormation,
  freeId,
  giveActor,
  giveFormation,
  moveMembers,
  noteFormerHolding,
  regroupPlayer,
  sharesOf,
} from './seatOwnership';
import { formationsOf, memberOf, outfit, type Session, seatsOf, setFormations } from './session';
import { allocateIntactSquads } from './squadAllocation';

/** Players come into a running battle or leave their seats for good; their team shares its forces out anew. */
export function changeRoster(session: Session, next: unknown): void {
  const { s, model, context } = session;
  if (!isRoster(next)) throw new Error('Invalid updated roster');
  // All seats are compared before the first change, so a refused roster leaves the battle as it
  // was.
  for (const { player, team } of next) {
    const seat = memberOf(session, player);
    if (seat && seat.team !== team) throw new Error('A running participant cannot change sides');
  }
  const added = next.filter(({ player }) => !memberOf(session, player));
  const removed = session.roster.filter(({ player }) => !next.some((member) => member.player === player));
  // Only who comes and who goes counts. A new name or flag alone changes nothing, not even the
  // roster.
  if (added.length === 0 && removed.length === 0) return;

  for (const member of removed) removeMarkers(session, member, next);
  // takeSeat looks up the old roster, which is replaced only when all seats have been made.
  session.roster = copy(next.map((member) => takeSeat(session, member)));
  s.networkRoster = copy(session.roster);
  model.network.setRoster(s, session.roster);
  for (const { player } of added) {
    outfit(session, player);
    // An entry without charges to begin with; shareRecon overwrites it with his share of the pool.
    session.ownRecon.set(player, { ...s.reconSupport, charges: 0, rechargeAt: null });
  }
  // The owners of his units stay noted, because redistribute still asks who had each of them.
  for (const { player } of removed) dismiss(session, player);
  // A set, so a side that one player leaves and another joins is shared out once and not twice.
  for (const team of new Set([...added, ...removed].map((member) => member.team))) shareTeam(session, team);
  // Only after the sharing has the newcomer any troops that could be halted.
  for (const member of added) stopMarches(session, member);

  s.playerName = namesOf(session, 0);
  s.opponentPlayerName = namesOf(session, 1);
  // To whoever is behind, the next frames bring what concerns him. The whole battle at each change would cut him off.
  const watching = [...context.players()].filter((player) => {
    return (memberOf(session, player) || session.spectators.has(player)) && !context.isBehind?.(player);
  });
  // Without this entry sendViews starts over with a whole view. Those who are behind keep theirs.
  for (const player of watching) session.views.sent.delete(player);
  sendViews(session, watching);
}

/**
 * An empty list is valid and leaves both sides to the computer. Two entries without a player count
 * as the same one twice. Unlike checkRoom, this settles no 'random' faction, so it must be settled
 * before.
 */
function isRoster(value: unknown): value is RosterMember[] {
  if (!Array.isArray(value) || value.length > SEATS) return false;
  if (new Set(value.map((member) => member?.player)).size < value.length) return false;
  return value.every((member) => {
    const seated = typeof member?.player === 'string' && (member.team === 0 || member.team === 1);
    return seated && ROOM_FACTIONS.some(({ id }) => id === member.faction);
  });
}

/** The faction of a late player's units is his side's; only his flag is his own. */
function takeSeat(session: Session, member: RosterMember): RosterMember {
  const { s } = session;
  const seat = memberOf(session, member.player);
  // Whoever stays keeps how he came in, whatever the new list says. Someone who left earlier has
  // no seat here any more and counts as late when he returns.
  if (seat) return { ...member, entryFaction: seat.entryFaction, joinedLate: seat.joinedLate };
  const entryFaction = (member.team === 1 ? s.enemyFaction : s.faction) ?? member.faction;
  const displayFaction = member.displayFaction ?? entryFaction;
  return { ...member, joinedLate: true, entryFaction, displayFaction };
}

function removeMarkers(
  session: Session,
  { player, team }: RosterMember,
  next: readonly RosterMember[],
): void {
  const { context, markers, alertOwners, markerRates, spectators } = session;
  markerRates.delete(player);
  // His team and the spectators are told to take the drawings away; the other side isn't.
  const readers = next.filter((member) => member.team === team).map((member) => member.player);
  // Taking the current entry out of a map while going through it skips none of the others.
  for (const [markerId, owner] of alertOwners) {
    if (owner !== player) continue;
    markers.delete(markerId);
    alertOwners.delete(markerId);
    for (const reader of [...readers, ...spectators]) {
      context.sendTo(reader, { type: 'battle.alert', player, markerId, remove: true });
    }
  }
}

function dismiss(session: Session, player: string): void {
  const { controls, desiredCounts, ownFire, ownRecon, openingTargets, activeEras, views } = session;
  const tables = [controls, desiredCounts, ownFire, ownRecon, openingTargets, activeEras, views.sent];
  for (const table of tables) table.delete(player);
}

function shareTeam(session: Session, team: Team): void {
  const { s, model } = session;
  shareRecon(session, team);
  const seats = seatsOf(session, team);
  const side = model.livingActors(s).filter((a) => a.team === team);
  if (seats.length === 0) {
    handToComputer(session, team, side);
    return;
  }
  // The owners must be settled first: splitFormations sorts the men of a formation by who has them
  // now.
  redistribute(session, side, seats);
  const taken = splitFormations(session, team);
  if (team === 1) s.aiEnabled = false;
  else s.delegated = null;
  relieveOfficers(session, team, taken);
  for (const player of seats) for (const era of ERAS) regroupPlayer(session, player, era);
}

function handToComputer(session: Session, team: Team, side: readonly Actor[]): void {
  const { s, model, owners, context } = session;
  for (const a of side) {
    owners.delete(a.id);
    a.networkOwner = null;
    // The fire zones were a player's orders and end with him.
    if (a.type === 'artillery') a.networkFire = null;
  }
  const formations = formationsOf(session, team);
  for (const f of formations) {
    forgetFormation(session, f.id);
    f.networkOwner = null;
  }
  // Side 0 is led through delegate. Only side 1 has enemyGroups, so what follows is for it alone.
  if (team === 0) {
    model.delegate(s, context.metadata.settings.persona);
    return;
  }
  // A wave that is still on its way has nobody to follow, and becomes a group like the others.
  for (const a of side) a.reinforcementJoining = false;
  for (const f of formations) f.incoming = false;
  s.aiEnabled = true;
  // The groups are numbered from 0 in the order of the formations, and their next order is due at
  // the present battle time.
  s.enemyGroups = formations.map((f, number) => ({ ...copy(f), number, nextOrder: s.elapsed }));
}

function redistribute(session: Session, side: readonly Actor[], seats: readonly string[]): void {
  const { s, model, owners } = session;
  const { allocations } = allocateIntactSquads(side, seats);
  const launchers = side.filter(({ type }) => type === 'rocket');
  for (const a of side) {
    const previous = owners.get(a.id);
    // An actor that the allocation leaves out goes to the first seat, so none is without an owner.
    const share = allocations.get(a.id) ?? seats[0];
    // The only launcher of a side doesn't change hands for nothing.
    const stays = launchers.length === 1 && a === launchers[0] && previous && seats.includes(previous);
    // If b has the only launcher and the allocation names a, b keeps it as long as he has a seat;
    // when he has left, a gets it.
    const player = stays ? previous : share;
    if (previous && previous !== player) noteFormerHolding(session, previous, a.id);
    giveActor(session, a, player);
    model.network.reassignSupport(s, a, player);
  }
}

/**
 * Players keep their regiments and take their new men into them: regrouped, these go on with their orders and not with
 * a friend's. Whoever has none of an era gets formations like those that his men come from. Answers the latter.
 */
function splitFormations(session: Session, team: Team): Formation[] {
  // A formation counts as living while anybody has men in it. So a player keeps a regiment, with
  // its orders, even if its last men have just gone to someone else.
  const living = formationsOf(session, team).filter((f) => sharesOf(session, team, f).size > 0);
  const kept = living.filter((f) => f.networkOwner && memberOf(session, f.networkOwner));
  const taken: Formation[] = [];
  for (const f of living) {
    for (const [player, members] of sharesOf(session, team, f)) {
      if (player === f.networkOwner) continue;
      // Only a numbered regiment of the same era can take the men in.
      const own = kept.find((g) => g.networkOwner === player && g.era === f.era && g.number);
      // Men who are still on their way don't join a regiment: they get a branch of the arriving
      // formation, even if their player has regiments.
      if (own && !f.incoming) {
        moveMembers(members, own);
        continue;
      }
      // A part of main_1 that goes to e becomes main_1_join_e, or a variant of it if that id is
      // taken.
      const branch = branchOf(f, freeId(session, team, `${f.id}_join_${player}`));
      giveFormation(session, branch, player);
      moveMembers(members, branch);
      taken.push(branch);
    }
  }
  // Must run before the list is replaced, since it looks for the formations that drop out of it.
  for (const f of formationsOf(session, team)) if (!kept.includes(f)) forgetFormation(session, f.id);
  setFormations(session, team, [...kept, ...taken]);
  return taken;
}

function namesOf(session: Session, team: Team): string {
  // A seat without a name adds an empty one. A side without seats bears the name of the computer.
  const names = session.roster.filter((member) => member.team === team).map(({ name }) => name ?? '');
  return names.length > 0 ? names.join(' / ') : '电脑';
}
