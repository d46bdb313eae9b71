/*
 * Carries out a division of forces that has already been worked out for the anchors. The
 * allocation comes in with the anchors' formations and is filled up with soldiers, scout cars and
 * companions; then the units are moved, and the formations that changed are either reset for their
 * new owner or dissolved. Escorts are paired and stations assigned last, because both depend on
 * the final membership. There must be at least one anchor.
 */
import { cancelTactic } from '../../ai/strategy/contactTactics';
import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import { squaredDistance } from '../../rules/distances';
import { pairEscorts } from '../squads/escortPairing';
import { viewOver } from '../state/battleView';
import { livingMembers } from '../state/forces';
import { holdHere } from '../state/holdHere';
import { assignFormation } from '../stations/formationStations';
import { nearestOf } from './forceShares';
import type { Muster } from './muster';
import type { Recipients } from './shareRecipients';

/** Seconds in which a formation that has just been put together doesn't merge for being weak. */
const REGROUPING = 20;

/** Moves everybody into the formation of his anchor, and lets the formations that changed form up anew. */
export function settleShares(
  s: BattleState,
  muster: Muster,
  recipients: Recipients,
  anchors: readonly Actor[],
  allocation: Map<string, Formation>,
): void {
  followAnchors(s, muster, anchors, allocation);
  const changed = moveUnits(muster, allocation);
  const receiving = recipients.list.map(({ f }) => f);
  // A recipient that neither lost nor won anybody isn't in this set, so its order and plan run on
  // undisturbed.
  for (const f of changed) {
    if (receiving.includes(f)) takeOver(s, f, f === recipients.player);
    else dissolve(f);
  }
  const view = viewOver(s);
  view.formations = [...new Set([...receiving, ...changed])];
  pairEscorts(view);
  for (const f of view.formations)
    if (changed.has(f) && livingMembers(s, f).length > 0) assignFormation(s, f);
}

/** Soldiers go with their vehicle, and whoever has none joins the nearest anchor. */
function followAnchors(
  s: BattleState,
  { pool, formations }: Muster,
  anchors: readonly Actor[],
  allocation: Map<string, Formation>,
): void {
  const armored = anchors[0].type === 'vehicle';
  // Follows the leader's formation if he has one in the allocation, otherwise that of the nearest
  // anchor. The anchor is returned just in the second case and if the anchors are vehicles, so
  // that the caller can make it the new leader.
  const join = (u: Actor, leader: string | null | undefined): Actor | undefined => {
    const led = leader ? allocation.get(leader) : undefined;
    const anchor = led ? undefined : nearestOf(anchors, (candidate) => squaredDistance(candidate, u));
    const f = led ?? (anchor && allocation.get(anchor.id));
    if (f) allocation.set(u.id, f);
    return armored ? anchor : undefined;
  };
  // First the scout cars, which are no anchors: they have soldiers too.
  for (const u of pool) if (u.type === 'vehicle' && !allocation.has(u.id)) join(u, null);
  // By now the scout cars have their formations, so their soldiers follow them. In a single pass a
  // soldier listed before his car would be given to the nearest anchor and lose his escortId.
  for (const u of pool) {
    if (allocation.has(u.id)) continue;
    const anchor = join(u, u.escortId);
    if (anchor) u.escortId = anchor.id;
  }
  // Companions aren't in the pool and get their formation here, provided they belonged to one of
  // the mustered formations.
  for (const companion of s.autonomous) {
    if (!formations.some((f) => f.id === companion.formationId)) continue;
    const anchor = join(companion, companion.leaderId);
    if (anchor) companion.leaderId = anchor.id;
    companion.formationId = allocation.get(companion.id)?.id;
  }
}

/** Answers the formations that have lost or won somebody. */
function moveUnits({ pool, formations }: Muster, allocation: ReadonlyMap<string, Formation>): Set<Formation> {
  const changed = new Set<Formation>();
  const formationOf = new Map(formations.map((f) => [f.id, f]));
  for (const u of pool) {
    const to = allocation.get(u.id);
    // Whoever stays where he is keeps his flags and doesn't mark his formation as changed.
    if (!to || u.formationId === to.id) continue;
    const from = u.formationId ? formationOf.get(u.formationId) : undefined;
    if (from) changed.add(from);
    changed.add(to);
    u.formationId = to.id;
    u.reinforcementJoining = false;
    u.joiningNeedsSlot = false;
    u.commandActive = false;
    if (u.era !== to.era) to.mixedEra = true;
  }
  return changed;
}

/**
 * Wipes what the formation was doing under its former plan. With officerNextAt at 0 its officer
 * needn't sit out the old wait.
 */
function takeOver(s: BattleState, f: Formation, isPlayers: boolean): void {
  f.mergeInto = null;
  f.mergeGoal = null;
  f.officerIntent = null;
  f.officerDefenseResponse = undefined;
  f.officerNextAt = 0;
  f.officerRouteStage = 0;
  if (f.officerId) f.officerRegroupUntil = s.elapsed + REGROUPING;
  // Needs the members already moved. Without a living vehicle, a formation that isn't the player's
  // counts as an orphan, even when it is empty.
  f.orphan = !isPlayers && !livingMembers(s, f).some((u) => u.type === 'vehicle');
  cancelTactic(f);
  if (f.stationSlots.length === 0) waitHere(s, f);
}

/** A new detachment waits where its first members stand. */
function waitHere(s: BattleState, f: Formation): void {
  // The values below come after holdHere, so they stand whatever it has set.
  holdHere(s, f);
  f.shape = '强盾';
  f.orderShape = '强盾';
  f.arrivalShape = '强盾';
  f.orderTask = 'defend';
  f.openingOrder = false;
}

/**
 * Takes away number and main role and ends a pending merge; the units have been moved before this.
 */
function dissolve(f: Formation): void {
  f.main = false;
  f.number = null;
  f.mergeInto = null;
  f.mergeGoal = null;
}
