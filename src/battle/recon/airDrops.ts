/*
 * Carries out reconnaissance drops: a call uses up a charge and sends an aircraft, the aircraft
 * releases scouts over its target, and the scouts join the ground forces once their descent is
 * over. Flights and scouts in the air wait in lists of their own, and the regular update moves
 * them on from one to the next. Flight progress is counted per aircraft, while recharging and
 * landing compare stored moments with the battle's elapsed time, so that time must be advanced
 * along with the updates.
 */
import type { Actor, BattleState, Era, OwnerId, Point, ReconSupport, Team } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { nearest } from '../../rules/battlefield/pathGrid';
import { GOLDEN_ANGLE } from '../../rules/bearings';
import { clamp } from '../../rules/clamp';
import { vitals } from '../../rules/combat/unitVitals';
import { emit } from '../events/eventLog';
import { routeTo } from '../motion/routeRequests';
import { ensureEra } from '../opening/formationGroups';
import { supplyEra } from '../research/supplyEra';
import { actor } from '../state/actorFactory';
import { AIRDROP_DESCENT, AIRDROP_SPREAD } from '../state/battleTables';
import { activeFormations } from '../state/forces';

/**
 * An upper limit: a drop releases only as many scouts as there are landing spots.
 */
const PASSENGERS = 20;
/** The aircraft enters and leaves this far outside the map. */
const BEYOND_EDGE = 200;
/** Seconds from the call to the drop, and from there until the aircraft is gone. */
const APPROACH = 8;
const DEPARTURE = 7;

/** Gives back the calls that are due, each a full period after the one before. */
export function rechargeRecon(s: BattleState, support: ReconSupport = s.reconSupport): void {
  // A loop, because a long gap can cover several periods. With room for two calls, none left, a
  // period of 200 and the next one due at 210, an update at 410 gives back both. The small
  // tolerance absorbs rounding in times that are added up from short steps.
  while (support.rechargeAt != null && s.elapsed >= support.rechargeAt - 1e-8) {
    support.charges = Math.min(support.capacity, support.charges + 1);
    const missing = support.charges < support.capacity;
    // Null means a full store with no clock running. The next period is counted from the due time,
    // not from now, so late updates don't delay later calls.
    support.rechargeAt = missing ? support.rechargeAt + support.rechargeSeconds : null;
  }
}

/** Calls an aircraft that drops scouts around a point. */
export function callAirDrop(
  s: BattleState,
  point: Point,
  team: Team = 0,
  support: ReconSupport = s.reconSupport,
  owner: OwnerId = null,
): Actor | false {
  // Comes first so that a call due by now can be used, and so that an overdue clock is settled
  // before a charge is taken.
  rechargeRecon(s, support);
  if (s.phase !== 'running' || support.charges < 1) return false;
  // Checked before anything is created or spent, so a refused call costs nothing.
  if (!Number.isFinite(point.x) || !Number.isFinite(point.y)) return false;
  const flightEra = supplyEra(s, team);
  // Must precede the making of the flight, which looks for the main formation of this era.
  if (team === 0) ensureEra(s, flightEra);
  const flight = createFlight(s, point, team, flightEra, owner);
  s.flights.push(flight);
  support.charges--;
  // A clock that is already running is kept, so a second call doesn't put off the return of the
  // first.
  support.rechargeAt ??= s.elapsed + support.rechargeSeconds;
  emit(s, 'recon_aircraft_requested', { groups: PASSENGERS, members: PASSENGERS, era: flightEra });
  return flight;
}

/** Where the scouts of a drop go: spots around the centre that keep their distance from each other. */
export function scatterPoints(center: Point): Point[] {
  const spots: Point[] = [];
  const apart = 42 * AIRDROP_SPREAD;
  // The number of tries is limited too, since near an edge or on blocked ground there may never be
  // room for everybody.
  for (let i = 0; i < 220 && spots.length < PASSENGERS; i++) {
    // The square root spreads the candidates evenly over the area of the spiral: the fourth lies
    // twice as far out as the first, the ninth three times.
    const distance = 38 * AIRDROP_SPREAD * Math.sqrt(i + 1);
    const spot = nearest(
      {
        x: clamp(center.x + Math.cos(i * GOLDEN_ANGLE) * distance, 50, WIDTH - 50),
        y: clamp(center.y + Math.sin(i * GOLDEN_ANGLE) * distance, 50, HEIGHT - 50),
      },
      'infantry',
    );
    // Measured after the move to passable ground, which can bring two candidates together. The
    // first candidate is always taken, as the list is still empty.
    if (spots.every(({ x, y }) => Math.hypot(x - spot.x, y - spot.y) >= apart)) {
      spots.push({ x: spot.x, y: spot.y });
    }
  }
  return spots;
}

/** Flies the aircraft, drops their scouts and lands those who are down. */
export function updateFlights(s: BattleState, dt: number): void {
  if (s.flights.length > 0) {
    // All aircraft move before any is removed, so a long last step still makes its drop.
    for (const flight of s.flights) fly(s, flight, dt);
    s.flights = s.flights.filter((flight) => !leaves(s, flight));
  }
  if (s.airborneTeams.some((scout) => hasLanded(s, scout))) land(s);
}

function createFlight(s: BattleState, point: Point, team: Team, flightEra: Era, owner: OwnerId): Actor {
  const formation =
    team === 0
      ? activeFormations(s, flightEra).find((f) => f.main)
      : s.networkEnemyFormations?.find((f) => f.era === flightEra);
  const flight = actor(s, {
    id: `flight_${s.actorSequence++}`,
    type: 'aircraft',
    team,
    era: flightEra,
    faction: team === 1 ? s.enemyFaction : s.faction,
    x: entryX(team),
    y: point.y,
    target: { x: point.x, y: point.y },
    time: 0,
    dropped: false,
    passengers: PASSENGERS,
    networkOwner: owner,
    formationId: formation?.id,
  });
  // New actors are put on open ground, facing right.
  flight.x = entryX(team);
  // Undoes the shift to open ground, so that the aircraft flies along the line of its target.
  flight.y = point.y;
  flight.heading = team === 1 ? Math.PI : 0;
  return flight;
}

function entryX(team: Team): number {
  return team === 0 ? -BEYOND_EDGE : WIDTH + BEYOND_EDGE;
}

function exitX(team: Team): number {
  return team === 0 ? WIDTH + BEYOND_EDGE : -BEYOND_EDGE;
}

function fly(s: BattleState, flight: Actor, dt: number): void {
  const { target = flight, team } = flight;
  const time = (flight.time ?? 0) + dt;
  flight.time = time;
  if (time <= APPROACH) {
    // Place follows from time instead of adding up steps. For the left side and a target at 2000,
    // the aircraft is at -200 + 2200 * 4 / 8 = 900 after 4 seconds and at 2000 after 8, where the
    // second leg takes over without a jump.
    flight.x = entryX(team) + ((target.x - entryX(team)) * time) / APPROACH;
  } else {
    flight.x = target.x + ((exitX(team) - target.x) * (time - APPROACH)) / DEPARTURE;
  }
  flight.y = target.y;
  // The flag keeps the drop to a single time, since this condition stays true for the rest of the
  // flight.
  if (!flight.dropped && time >= APPROACH - 1e-8) drop(s, flight, target);
}

function drop(s: BattleState, flight: Actor, target: Point): void {
  const origin = { x: target.x, y: target.y };
  flight.dropped = true;
  flight.passengers = 0;
  flight.dropOrigin = origin;
  const spots = scatterPoints(origin);
  // The formation is looked up again here if none was found when the aircraft was called.
  const formationId = flight.formationId ?? scoutFormation(s, flight);
  for (let i = 0; i < spots.length; i++) {
    s.airborneTeams.push(createParatrooper(s, flight, origin, spots[i], i, formationId));
  }
  const dropped = spots.length;
  emit(s, 'scouts_dropped', { groups: dropped, members: dropped, descentSeconds: AIRDROP_DESCENT });
}

function scoutFormation(s: BattleState, flight: Actor): string | undefined {
  return flight.team === 1 ? 'enemy_recon' : activeFormations(s, flight.era).find((f) => f.main)?.id;
}

function createParatrooper(
  s: BattleState,
  flight: Actor,
  origin: Point,
  spot: Point,
  i: number,
  formationId: string | undefined,
): Actor {
  // Scouts leave the aircraft in a tight cluster, from 16 to about 72 away from the target before
  // the move to passable ground. Their landing spots, kept as home, lie much further apart.
  const distance = 16 * Math.sqrt(i + 1);
  const { x, y } = nearest(
    { x: origin.x + Math.cos(2.4 * i) * distance, y: origin.y + Math.sin(2.4 * i) * distance },
    'infantry',
  );
  // The delay of a jump grows by 0.04 seconds per scout but isn't part of the landing time, so
  // scouts of one drop land in the same update.
  const scout = actor(s, {
    id: `scout_${s.actorSequence++}`,
    type: 'scout',
    team: flight.team,
    era: flight.era,
    faction: flight.team === 1 ? s.enemyFaction : s.faction,
    x,
    y,
    members: 1,
    source: 'airdrop',
    home: spot,
    airborne: true,
    descentStart: s.elapsed,
    dropOrigin: { x: origin.x, y: origin.y },
    jumpDelay: 0.04 * i,
    releaseVelocity: (exitX(flight.team) - origin.x) / DEPARTURE,
    landAt: s.elapsed + AIRDROP_DESCENT,
    formationId,
    networkOwner: flight.networkOwner,
  });
  // Set after creation so that nobody sees or shoots from the air. Landing puts the regular ranges
  // back.
  scout.attackRange = 0;
  scout.visionRange = 0;
  return scout;
}

function leaves(s: BattleState, flight: Actor): boolean {
  if ((flight.time ?? 0) < APPROACH + DEPARTURE - 1e-8) return false;
  // The index is a separate register, so dropping the flight from the list alone would leave it to
  // be found by id.
  s.actorIndex.delete(flight.id);
  return true;
}

function hasLanded(s: BattleState, scout: Actor): boolean {
  return s.elapsed >= (scout.landAt ?? 0) - 1e-8;
}

function land(s: BattleState): void {
  // The landed are picked out before the list is rebuilt, and both steps use the same test, so no
  // scout is lost or counted twice.
  const landed = s.airborneTeams.filter((scout) => hasLanded(s, scout));
  s.airborneTeams = s.airborneTeams.filter((scout) => !hasLanded(s, scout));
  for (const scout of landed) {
    const { attackRange, visionRange } = vitals(scout);
    scout.airborne = false;
    scout.attackRange = attackRange;
    scout.visionRange = visionRange;
    // The same speed that scouts from the barracks get.
    scout.moveSpeed = 34;
    s.scouts.push(scout);
    routeTo(s, scout, scout.home);
    emit(s, 'scouts_landed', { unitId: scout.id, members: scout.members ?? 1 });
  }
}
