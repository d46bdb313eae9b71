import { unitsToRegroup } from '../../battle/players/playerRegroup';
import type { Actor, Era, Formation, Team } from '../../records/battleTypes';
import { copiedFormation } from '../../rules/formations/copiedFormation';
import { formationsOf, memberOf, type Session, seatsOf, setFormations, troopsOf } from './session';
import { allocateIntactSquads } from './squadAllocation';

const TEAMS: readonly Team[] = [0, 1];

/** Gives whoever has no player yet to one, and every player formations of his own. */
export function allocate(session: Session): void {
  const living = session.model.livingActors(session.s);
  for (const team of TEAMS) {
    const seats = seatsOf(session, team);
    if (seats.length === 0) continue;
    if (living.some((a) => a.team === team && !session.owners.has(a.id))) {
      const side = living.filter((a) => a.team === team);
      ownActors(session, side, seats);
      if (team === 1) enlistVehicles(session, side);
      for (const f of [...formationsOf(session, team)]) splitByOwner(session, team, f);
    }
    adoptDetachments(session, team, seats);
  }
}

/** To whom an actor belongs. New ones are born with their player, and the session notes it a moment later. */
export function ownerOf({ owners }: Session, a: Actor): string | undefined {
  return owners.get(a.id) ?? a.networkOwner ?? undefined;
}

export function giveActor({ owners, ownFire }: Session, a: Actor, player: string): void {
  owners.set(a.id, player);
  a.networkOwner = player;
  if (a.type === 'artillery') a.networkFire = ownFire.get(player);
}

export function giveFormation(session: Session, f: Formation, player: string): void {
  const { formOwners, heldEras } = session;
  if (formOwners.get(f.id) !== player) forgetFormation(session, f.id);
  formOwners.set(f.id, player);
  f.networkOwner = player;
  const eras = heldEras.get(player);
  if (eras) eras.add(f.era);
  else heldEras.set(player, new Set([f.era]));
}

/** Its player may still name it for a moment: an order of his that is late is no fault of his. */
export function forgetFormation(session: Session, id: string): void {
  const player = session.formOwners.get(id);
  if (player === undefined) return;
  noteFormerHolding(session, player, id);
  session.formOwners.delete(id);
}

export function noteFormerHolding({ formerHoldings }: Session, player: string, id: string): void {
  const held = formerHoldings.get(player);
  if (held) held.add(id);
  else formerHoldings.set(player, new Set([id]));
}

/** The formations that a player commands now. */
export function ownFormations(session: Session, player: string): Formation[] {
  const team = memberOf(session, player)?.team ?? 0;
  return formationsOf(session, team).filter((f) => session.formOwners.get(f.id) === player);
}

export function livingOf(session: Session, player: string): Actor[] {
  const team = memberOf(session, player)?.team ?? 0;
  const living = session.model.livingActors(session.s);
  return living.filter((a) => a.team === team && ownerOf(session, a) === player);
}

/** Divides a player's units of an era into as many formations as he wants; false when he has none. */
export function regroupPlayer(
  session: Session,
  player: string,
  era: Era,
  count = session.desiredCounts.get(player)?.[era] ?? 1,
): boolean {
  const { model, s, controls } = session;
  const team = memberOf(session, player)?.team ?? 0;
  const oldFormations = ownFormations(session, player).filter((f) => f.era === era);
  const actors = livingOf(session, player);
  const own = controls.get(player) ?? s.eraControls;
  if (unitsToRegroup(s, { team, oldFormations, actors, era }).length === 0) return false;
  const regrouped = model.network.regroup(s, team, oldFormations, actors, count, era, `net_${player}`, own);
  const others = formationsOf(session, team).filter((f) => !oldFormations.includes(f));
  setFormations(session, team, [...others, ...regrouped]);
  for (const f of oldFormations) forgetFormation(session, f.id);
  for (const f of regrouped) giveFormation(session, f, player);
  return true;
}

/**
 * The right side's waves arrive between two allocations, in groups that may belong to several players. Runs after
 * every tick.
 */
export function syncEnemyReinforcementOwners(session: Session): void {
  const { s, owners, formOwners } = session;
  const holders = new Map<string, string>();
  let shared: Set<string> | null = null;
  for (const { id, alive, formationId, networkOwner: owner } of s.enemies) {
    if (!owner || !formationId || alive === false) continue;
    if (owners.get(id) !== owner) owners.set(id, owner);
    const holder = holders.get(formationId);
    if (holder === undefined) {
      holders.set(formationId, owner);
    } else if (holder !== owner) {
      shared ??= new Set();
      shared.add(formationId);
    }
  }
  for (const f of formationsOf(session, 1)) {
    const owner = holders.get(f.id);
    if (owner === undefined || shared?.has(f.id)) continue;
    if (formOwners.get(f.id) !== owner || f.networkOwner !== owner) giveFormation(session, f, owner);
  }
  for (const id of shared ?? []) divideGroup(session, id);
}

/** A formation like `f`, for members of it who go their own way. */
export function branchOf(f: Formation, id: string): Formation {
  return copiedFormation(f, { id, incoming: f.incoming, orphan: f.orphan });
}

export function moveMembers(members: readonly Actor[], f: Formation): void {
  for (const a of members) a.formationId = f.id;
}

/** A formation's living members by player, in the order in which these come up. */
export function sharesOf(session: Session, team: Team, f: Formation): Map<string, Actor[]> {
  const shares = new Map<string, Actor[]>();
  for (const a of troopsOf(session, team)) {
    const owner = a.formationId === f.id && a.alive !== false && ownerOf(session, a);
    if (!owner) continue;
    const share = shares.get(owner);
    if (share) share.push(a);
    else shares.set(owner, [a]);
  }
  return shares;
}

function ownActors(session: Session, side: readonly Actor[], seats: readonly string[]): void {
  const { owners } = session;
  // Nearly everybody is born with a player.
  let shares: ReadonlyMap<string, string> | null = null;
  for (const a of side) {
    if (owners.has(a.id)) continue;
    const preferred = a.networkOwner || (a.escortId ? owners.get(a.escortId) : undefined);
    if (preferred && seats.includes(preferred)) {
      giveActor(session, a, preferred);
    } else {
      shares ??= allocateIntactSquads(side, seats).allocations;
      giveActor(session, a, shares.get(a.id) ?? seats[0]);
    }
  }
}

/** Vehicles of the right side that stand in no formation of their era get one. */
function enlistVehicles(session: Session, side: readonly Actor[]): void {
  const formations = formationsOf(session, 1);
  for (const { type, formationId, era } of side) {
    if (type !== 'vehicle') continue;
    const named = formations.find((f) => f.id === formationId);
    if (named && (named.mixedEra || named.era === era)) continue;
    const pattern = named ?? formations[0];
    if (!pattern) return;
    const id = `${formationId}_${era}`;
    let f = formations.find((candidate) => candidate.id === id);
    if (!f) {
      f = { ...branchOf(pattern, id), era, number: pattern.incoming ? null : 1 };
      formations.push(f);
    }
    moveMembers(
      side.filter((a) => a.formationId === formationId && a.era === era),
      f,
    );
  }
}

/** The owner keeps the formation, or else the first player in it; each of the others gets one like it. */
function splitByOwner(session: Session, team: Team, f: Formation): void {
  const shares = sharesOf(session, team, f);
  const owner = session.formOwners.get(f.id);
  const players = [...shares.keys()];
  if (players.length === 0 || (players.length === 1 && players[0] === owner)) return;
  const keeper = owner !== undefined && shares.has(owner) ? owner : players[0];
  giveFormation(session, f, keeper);
  let i = 1;
  for (const [player, members] of shares) {
    if (player === keeper) continue;
    const branch = branchOf(f, freeId(session, team, f.id, i++));
    formationsOf(session, team).push(branch);
    giveFormation(session, branch, player);
    moveMembers(members, branch);
  }
}

function divideGroup(session: Session, id: string): void {
  const group = formationsOf(session, 1).find((f) => f.id === id);
  if (!group) return;
  const shares = sharesOf(session, 1, group);
  const others = formationsOf(session, 1).filter((f) => f !== group);
  setFormations(session, 1, others);
  forgetFormation(session, id);
  let i = 0;
  for (const [player, members] of shares) {
    const branch = branchOf(group, freeId(session, 1, `${id}_owner`, i++));
    others.push(branch);
    giveFormation(session, branch, player);
    moveMembers(members, branch);
  }
}

/** Officers share forces out by themselves too: what they make of them belongs to their player. */
function adoptDetachments(session: Session, team: Team, seats: readonly string[]): void {
  for (const f of formationsOf(session, team)) {
    const owner = f.networkOwner;
    if (!owner || session.formOwners.get(f.id) === owner || !seats.includes(owner)) continue;
    giveFormation(session, f, owner);
  }
}

/** Branches of an earlier split may still be there. Without `from` only a name that is taken gets a number. */
export function freeId(session: Session, team: Team, stem: string, from?: number): string {
  const ids = new Set(formationsOf(session, team).map((f) => f.id));
  if (from === undefined && !ids.has(stem)) return stem;
  let i = from ?? 1;
  while (ids.has(`${stem}_${i}`)) i++;
  return `${stem}_${i}`;
}
