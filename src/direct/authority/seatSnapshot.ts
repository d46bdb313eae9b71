/*
 * Builds the message that gives one player or spectator the entire battle at once. What a viewer
 * sees is worked out first and kept in a map by viewer, so a caller who passes the same map for
 * several players can share that work. It starts from the fields of the battle state that need no
 * hiding, swaps the two sides for team 1, and adds filtered copies of actors, shots, wrecks and
 * events. The player's own formations, controls and active era are laid over that last.
 */
import { PER_SIDE, SIDE_PAIRS } from '../../battle/players/sidePairs';
import { ACTOR_LISTS } from '../../network/wire/actorLists';
import type { BattleSnapshot, MarkerAlert, SeatState } from '../../network/wire/battlePackets';
import type { BattleState, Era, Formation } from '../../records/battleTypes';
import { matchKey } from '../roomSettings';
import { opening } from './openingProgress';
import { clean, privateKeys } from './publicCopy';
import { deathVision, maySee, ownDisplay, roster, seenBeams, seenLab, sideCopy } from './seatDisplay';
import { snapshotExtras } from './seatExtras';
import { ownerOf } from './seatOwnership';
import { isListed, listFor, publicActor, type Viewer } from './seatViews';
import { memberOf, type Session, sessionTime, viewerOf } from './session';
import { visibleEvents } from './visibleEvents';

type SideState = Omit<Partial<BattleState>, 'airshow' | 'personalFactions'>;

/** What one side is up to. No page asks for any of it; flyovers come by themselves. */
const SECRETS: ReadonlySet<string> = new Set([
  'aiControls',
  'airshow',
  'dangerZones',
  'enemyGroups',
  'enemyScoutSlots',
  'launchWarnings',
  'networkEnemyFormations',
  'pendingSupport',
  'personalProfiles',
  'researchLost',
  'scoutSlots',
  'spawnOrigins',
]);

/** Views that several players get at the same moment; they share what their sides see. */
export type SharedStates = Map<Viewer, SideState>;

/** The whole battle for one player, or for somebody who watches. */
export function snapshot(session: Session, player: string, shared: SharedStates = new Map()): BattleSnapshot {
  // Checked before anything else, so a stranger neither fills the shared map nor uses up a
  // snapshot number.
  if (!session.spectators.has(player) && !memberOf(session, player)) {
    throw new Error('Unknown battle participant');
  }
  const viewer = viewerOf(session, player);
  // The key is the viewer object itself, not its contents. Later only the top level of the side is
  // copied, so its lists may end up in several messages and must not be changed for a single
  // player.
  let side = shared.get(viewer);
  if (!side) {
    side = sideState(session, viewer);
    shared.set(viewer, side);
  }
  return { type: 'battle.snapshot', state: ownState(session, player, viewer, side) };
}

function sideState(session: Session, viewer: Viewer): SideState {
  const { s, model } = session;
  const state: Record<string, unknown> = {};
  const fields = s as unknown as Record<string, unknown>;
  for (const name of Object.keys(s)) {
    // A field that none of the three sets names goes to both sides, so a new secret of the battle
    // state has to be listed in one of them.
    const hidden = privateKeys.has(name) || SECRETS.has(name) || SEEN_BY_SIDE.has(name);
    if (!hidden && fields[name] !== undefined) state[name] = clean(fields[name]);
  }
  // Only the fields copied above are swapped. What `seenThings` adds is already turned for the
  // viewer and must not be turned twice.
  if (viewer.team === 1) exchangeSides(state);
  const result = clean(model.network.resultForTeam(s.result, viewer.team));
  const finale = s.finale ? sideCopy(s.finale, viewer) : null;
  return { ...state, ...seenThings(session, viewer), result, finale, phase: result?.outcome ?? s.phase };
}

/** Copied one by one for whoever may see them. */
const SEEN_BY_SIDE: ReadonlySet<string> = new Set([
  ...ACTOR_LISTS,
  'flights',
  'projectiles',
  'events',
  'research',
  'bases',
  'deathVision',
  'wrecks',
  'hitEffects',
  'targetBeams',
  'networkRoster',
  'formations',
  'result',
  'finale',
]);

/**
 * The per-side values are swapped in place, so `state` has to hold copies; on the live battle this
 * would turn it round for everybody.
 */
function exchangeSides(state: Record<string, unknown>): void {
  for (const [left, right] of SIDE_PAIRS) [state[left], state[right]] = [state[right], state[left]];
  for (const name of PER_SIDE) {
    const values = state[name] as Record<number, unknown> | undefined;
    if (values) [values[0], values[1]] = [values[1], values[0]];
  }
}

function seenThings(session: Session, viewer: Viewer): SideState {
  const { s, model } = session;
  const shown = model.livingActors(s).filter((a) => maySee(s, a, viewer));
  const ids = new Set(shown.map(({ id }) => id));
  const seesPlace = model.visibilityQuery(s, viewer.team);
  const lists: SideState = {
    units: [],
    enemies: [],
    scouts: [],
    supportUnits: [],
    autonomous: [],
    airborneTeams: [],
  };
  for (const list of ACTOR_LISTS) {
    for (const a of s[list]) {
      if (ids.has(a.id)) lists[listFor(list, a, viewer)]?.push(publicActor(a, ownerOf(session, a), viewer));
    }
  }
  // Shots of the viewer's own side stay even when their shooter is no longer among the living;
  // those of the other side need a shooter in `ids`. Events also pass for somebody whom the
  // viewer's running list still names.
  return {
    ...lists,
    flights: s.flights.filter(({ id }) => ids.has(id)).map((a) => sideCopy(a, viewer)),
    projectiles: s.projectiles
      .filter(({ team, unitId }) => team === viewer.team || ids.has(unitId))
      .map((shot) => sideCopy(shot, viewer)),
    events: visibleEvents(session, viewer, 0, (id) => ids.has(id) || isListed(session.views, viewer, id)),
    research: s.research.map((lab) => seenLab(lab, viewer, false)) as BattleState['research'],
    bases: s.bases.map((base) => sideCopy(base, viewer)),
    deathVision: deathVision(s, viewer),
    wrecks: s.wrecks
      .filter((wreck) => viewer.spectator || wreck.team === viewer.team || seesPlace(wreck))
      .map((wreck) => sideCopy(wreck, viewer)),
    hitEffects: clean(s.hitEffects.filter(({ id }) => ids.has(id))),
    targetBeams: seenBeams(s, (id) => ids.has(id)),
    networkRoster: roster(session, viewer),
  };
}

function ownState(session: Session, player: string, viewer: Viewer, side: SideState): SeatState {
  const { s, controls, context } = session;
  const { roomId, metadata } = context;
  const own = ownDisplay(session, player);
  const { formationCounts } = own;
  // Settled first, because orders, fire and count below are all read by it: with counts of 2 for
  // '1970' and 1 for '2030', an active '1970' gives a `count` of 2.
  const activeEra = activeEraOf(session, player, own.formations);
  const eraControls = clean(controls.get(player) ?? s.eraControls);
  const { commandOptions, movementOrder } = eraControls[activeEra];
  // The sequence runs over the whole session, so one player's numbers may have gaps: if he gets 1
  // and a friend gets 2, his next is 3.
  return {
    ...side,
    ...own,
    activeEra,
    eraControls,
    commandOptions,
    movementOrder,
    fire: own.fires[activeEra],
    eraGroups: { '1970': { count: formationCounts['1970'] }, '2030': { count: formationCounts['2030'] } },
    count: formationCounts[activeEra],
    network: {
      player,
      room: roomId,
      team: viewer.team,
      spectator: viewer.spectator,
      sequence: ++session.snapshotSequence,
      matchId: matchKey({ id: roomId, seed: metadata.seed }),
    },
    networkOpening: opening(session, player),
    networkMarkers: markersFor(session, viewer),
    delegated: null,
    inputMode: { kind: 'none' },
    selectedFormation: null,
    ...snapshotExtras(session, player, viewer),
  };
}

/** The panel stays with the era that the player was commanding, as long as he has anything there. */
function activeEraOf({ s, activeEras }: Session, player: string, formations: readonly Formation[]): Era {
  const era = activeEras.get(player) ?? s.activeEra;
  // If '2030' is noted but he only has formations of '1970', the answer is '1970'. Without any
  // formations the noted era stays.
  return formations.length === 0 || formations.some((f) => f.era === era) ? era : formations[0].era;
}

function markersFor(session: Session, { team, spectator }: Viewer): MarkerAlert[] {
  const now = sessionTime(session);
  return [...session.markers.values()].filter((marker) => {
    // A marker that expires exactly now is already left out; one without an expiry stays.
    return (marker.expiresAt === undefined || marker.expiresAt > now) && (spectator || marker.team === team);
  });
}
