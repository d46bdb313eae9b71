import { merge } from '../../battle/squads/formationMerges';
import { livingByFormation } from '../../battle/squads/livingByFormation';
import { centroid } from '../../battle/state/forces';
import type { Actor, Formation, RosterMember, Team } from '../../records/battleTypes';
import { nearestTo } from '../../rules/distances';
import { copy } from '../../rules/plainCopy';
import { SEATS } from '../../rules/roomSeats';
import { ROOM_FACTIONS } from '../roomSettings';
import { takeOver } from './awayPlayers';
import { shareRecon } from './reconShares';
import { sendViews } from './seatDelivery';
import { forgetFormation, giveActor, noteFormerHolding, ownRegiments, splitByOwner } from './seatOwnership';
import { formationsOf, memberOf, outfit, type Session, seatsOf, setFormations } from './session';
import { allocateIntactSquads } from './squadAllocation';

/** Players come into a running battle or leave their seats for good; their team shares its forces out anew. */
export function changeRoster(session: Session, next: unknown): void {
  const { s, model, context } = session;
  if (!isRoster(next)) throw new Error('Invalid updated roster');
  for (const { player, team } of next) {
    const seat = memberOf(session, player);
    if (seat && seat.team !== team) throw new Error('A running participant cannot change sides');
  }
  const added = next.filter(({ player }) => !memberOf(session, player));
  const removed = session.roster.filter(({ player }) => !next.some((member) => member.player === player));
  if (added.length === 0 && removed.length === 0) return;

  for (const member of removed) removeMarkers(session, member, next);
  session.roster = copy(next.map((member) => takeSeat(session, member)));
  s.networkRoster = copy(session.roster);
  model.network.setRoster(s, session.roster);
  for (const { player } of added) {
    outfit(session, player);
    session.ownRecon.set(player, { ...s.reconSupport, charges: 0, rechargeAt: null });
  }
  for (const { player } of removed) dismiss(session, player);
  for (const team of new Set([...added, ...removed].map((member) => member.team))) shareTeam(session, team);

  s.playerName = namesOf(session, 0);
  s.opponentPlayerName = namesOf(session, 1);
  // To whoever is behind, the next frames bring what concerns him. The whole battle at each change would cut him off.
  const watching = [...context.players()].filter((player) => {
    return (memberOf(session, player) || session.spectators.has(player)) && !context.isBehind?.(player);
  });
  for (const player of watching) session.views.sent.delete(player);
  sendViews(session, watching);
}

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
  const readers = next.filter((member) => member.team === team).map((member) => member.player);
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
  redistribute(session, side, seats);
  const taken = splitFormations(session, team);
  if (team === 1) s.aiEnabled = false;
  else s.delegated = null;
  for (const member of session.roster) if (member.team === team) receive(session, member, taken);
  const remaining = formationsOf(session, team).filter(({ merged, networkOwner: owner }) => {
    return !merged && seats.some((player) => player === owner);
  });
  setFormations(session, team, remaining);
}

function handToComputer(session: Session, team: Team, side: readonly Actor[]): void {
  const { s, model, owners, context } = session;
  for (const a of side) {
    owners.delete(a.id);
    a.networkOwner = null;
    if (a.type === 'artillery') a.networkFire = null;
  }
  const formations = formationsOf(session, team);
  for (const f of formations) {
    forgetFormation(session, f.id);
    f.networkOwner = null;
  }
  if (team === 0) {
    model.delegate(s, context.metadata.settings.persona);
    return;
  }
  s.aiEnabled = true;
  s.enemyGroups = formations.map((f, number) => ({ ...copy(f), number, nextOrder: s.elapsed }));
}

/** Whoever has troops keeps them, but for the share of players who have none. */
function redistribute(session: Session, side: readonly Actor[], seats: readonly string[]): void {
  const { s, model, owners } = session;
  const { allocations } = allocateIntactSquads(side, seats);
  const holders = new Set(side.map((a) => owners.get(a.id)));
  const launchers = side.filter(({ type }) => type === 'rocket');
  for (const a of side) {
    const previous = owners.get(a.id);
    const share = allocations.get(a.id) ?? seats[0];
    // Nor does the only launcher of a side change hands.
    const isKept = holders.has(share) || (launchers.length === 1 && a === launchers[0]);
    const player = isKept && previous && seats.includes(previous) ? previous : share;
    if (previous && previous !== player) noteFormerHolding(session, previous, a.id);
    giveActor(session, a, player);
    model.network.reassignSupport(s, a, player);
  }
}

/** Answers the formations that have changed hands. Waves on their way find their new player's regiments by themselves. */
function splitFormations(session: Session, team: Team): Formation[] {
  const holders = new Map(formationsOf(session, team).map((f) => [f, f.networkOwner]));
  for (const f of holders.keys()) splitByOwner(session, team, f);
  return formationsOf(session, team).filter((f) => !f.incoming && f.networkOwner !== holders.get(f));
}

/** His new troops join his nearest regiment. Where he commands none of their era, they wait for his word. */
function receive(session: Session, member: RosterMember, taken: readonly Formation[]): void {
  const { s, model } = session;
  const view = model.network.commandView(s, member.team);
  const groups = livingByFormation(view.units);
  const regiments = ownRegiments(session, member.player).filter(
    (f) => groups.has(f.id) && !taken.includes(f),
  );
  const places = regiments.map((f) => ({ f, ...centroid(view, f) }));
  const others: Formation[] = [];
  for (const f of taken) {
    if (f.networkOwner !== member.player) continue;
    const near = places.filter((place) => place.f.era === f.era);
    const nearest = nearestTo(near, centroid(view, f));
    if (nearest) merge(view, f, nearest.f, groups);
    else others.push(f);
  }
  model.network.sync(s, view);
  takeOver(session, member, others);
}

function namesOf(session: Session, team: Team): string {
  const names = session.roster.filter((member) => member.team === team).map(({ name }) => name ?? '');
  return names.length > 0 ? names.join(' / ') : '电脑';
}
