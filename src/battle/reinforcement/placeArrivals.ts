/*
 * Finds a station for each new member of a formation and sends him there. An arrival first tries
 * the slot of somebody who is gone, then a place beside his escort vehicle or in rows behind the
 * formation. One shared record per call holds the occupied ground, escort loads, vacancies and
 * rear rows, and each placement changes it for those who follow. The arrivals must already carry
 * the formation's id. Whoever finds no place is flagged, and can be passed in again later.
 */
import type { Actor, BattleState, Formation, Placement, Point, StationSlot } from '../../records/battleTypes';
import { distance } from '../../rules/distances';
import { noise } from '../../rules/formations/stableNoise';
import { routeTo } from '../motion/routeRequests';
import { escortPoint } from '../squads/escortPairing';
import { centroid, livingMembers } from '../state/forces';
import { growArea } from '../stations/defenderPlaces';
import { assignFormation, inStationOrder } from '../stations/formationStations';
import { SPIRAL_POINTS } from '../stations/placeSpiral';
import { rememberStation } from '../stations/rememberStation';
import { inFrame } from '../stations/stationPlacement';
import { type ArrivalGround, arrivalGround, seekPlace, takePlace } from './arrivalGround';
import { type EscortLoads, escortLoads, joinEscorts } from './escortLoads';

/** Arrivals step in for fallen comrades no further than this from their own vehicle. */
const ESCORT_REACH = 90;
/**
 * The spiral widens by 8 times the root of the attempt, so the last of these lies about 112 from
 * the station.
 */
const ATTEMPTS_AT_STATION = 196;
/** Distance between vehicles in the rows behind a formation. */
const REAR_SPACING = 50;

interface Placing {
  s: BattleState;
  f: Formation;
  frame: Placement;
  defending: boolean;
  ground: ArrivalGround;
  loads: EscortLoads;
  vacancies: StationSlot[];
  rear: RearRows;
}

/**
 * Lengths are in the formation's own frame, where a smaller x is further back; count is the number
 * of rear places already given to vehicles.
 */
interface RearRows {
  back: number;
  rows: number;
  count: number;
}

/** Gives new members of a formation the stations of the fallen, or places behind it. */
export function fillReinforcementSlots(s: BattleState, f: Formation, arriving: Actor[]): void {
  if (arriving.length === 0) return;
  const members = livingMembers(s, f);
  const newcomers = new Set(arriving);
  const settled = members.filter((u) => !newcomers.has(u));
  // With no settled member, no recorded station and no joint line there is nothing to fit into, so
  // the whole formation is laid out anew.
  if (settled.length === 0 && f.stationSlots.length === 0 && !f.jointSector) {
    takeFreshStations(s, f, arriving);
    return;
  }
  const defending = Boolean(f.jointSector) || f.stage.startsWith('defend');
  // The frame is stored on the formation, so that later arrivals continue in the same rows even
  // when its centre has shifted.
  const frame = f.stationOrigin ?? firstFrame(s, f);
  f.stationOrigin = frame;
  f.stationShape = f.shape;
  f.stationDefending = defending;
  const placing: Placing = {
    s,
    f,
    frame,
    defending,
    ground: arrivalGround(s, f, newcomers),
    loads: escortLoads(members, newcomers),
    vacancies: f.stationSlots.filter((slot) => isVacant(s, f, slot)),
    rear: rearRows(f, frame),
  };
  for (const u of inStationOrder([...arriving])) placeArrival(placing, u);
}

function takeFreshStations(s: BattleState, f: Formation, arriving: readonly Actor[]): void {
  assignFormation(s, f, f.defenseAnchor);
  // They are the formation now, so there is nobody to catch up with and both flags are cleared.
  for (const u of arriving) {
    u.reinforcementJoining = false;
    u.joiningNeedsSlot = false;
  }
}

function firstFrame(s: BattleState, f: Formation): Placement {
  const { x, y } = f.defenseAnchor ?? f.goal ?? centroid(s, f);
  return { x, y, heading: f.defenseFacing ?? 0 };
}

function isVacant(s: BattleState, f: Formation, slot: StationSlot): boolean {
  const holder = s.actorIndex.get(slot.unitId);
  // A slot is also open when its holder lives but has changed to another formation.
  return !holder?.alive || holder.formationId !== f.id;
}

function rearRows(f: Formation, frame: Placement): RearRows {
  let back = -80;
  for (const slot of f.stationSlots) back = Math.min(back, inFrame(frame, slot).x);
  const sector = f.jointSector;
  // Without an area the span is 288, which gives 5 rows; a joint sector 600 long gives 560 and 11
  // rows. The minimum of three matters for short sectors.
  const span = sector ? sector.endY - sector.startY - 40 : Math.max(180, 1.6 * (f.area?.ry ?? 180));
  return { back: back - 55, rows: Math.max(3, Math.floor(span / REAR_SPACING)), count: 0 };
}

function placeArrival(placing: Placing, u: Actor): void {
  const { s, f, frame, ground } = placing;
  const escort = u.type === 'infantry' ? joinEscorts(placing.loads, u) : null;
  const besideEscort = escort && escortPoint(u, escort, true);
  const vacancy = takeVacancy(placing, u, besideEscort);
  const destination =
    vacancy?.place ?? seekPlace(ground, u, besideEscort ?? rearPlace(placing, u), SPIRAL_POINTS);
  u.reinforcementJoining = true;
  // Without a destination the unit keeps its old role and station. A vehicle flagged here is
  // passed over by joinEscorts, so soldiers placed after it get another one.
  u.joiningNeedsSlot = !destination;
  if (!destination) return;
  takeRole(placing, u, escort, vacancy?.slot);
  u.jointHome = f.jointSector ? { x: destination.x, y: destination.y } : null;
  u.reserveSupport = null;
  routeTo(s, u, destination, f.task === 'rush');
  rememberStation(f, u, destination);
  // Must follow each success, or the next arrival could be given the same ground.
  takePlace(ground, u, destination);
  f.area ??= { rx: 175, ry: 225, heading: frame.heading };
  growArea(f, destination);
}

/** The station of a fallen comrade: one of the same role first, then the nearest, if there is room around it. */
function takeVacancy(
  { f, ground, vacancies }: Placing,
  u: Actor,
  besideEscort: Point | null,
): { slot: StationSlot; place: Point } | null {
  const candidates = vacancies.filter((slot) => {
    return slot.type === u.type && (!besideEscort || distance(slot, besideEscort) <= ESCORT_REACH);
  });
  // Role outweighs distance: a slot of the same role 400 away is tried before one of another role
  // 50 away.
  candidates.sort(
    (a, b) => Number(b.role === u.role) - Number(a.role === u.role) || distance(a, u) - distance(b, u),
  );
  for (const slot of candidates) {
    const place = seekPlace(ground, u, slot, ATTEMPTS_AT_STATION);
    if (!place) continue;
    // The slot leaves both lists: the first keeps it from the other arrivals of this call, the
    // second from those of later calls.
    vacancies.splice(vacancies.indexOf(slot), 1);
    f.stationSlots.splice(f.stationSlots.indexOf(slot), 1);
    u.filledStationOf = slot.unitId;
    return { slot, place };
  }
  return null;
}

/** The next place in the rows behind the formation. Soldiers gather around the one of the next vehicle. */
function rearPlace({ frame, rear }: Placing, u: Actor): Point {
  // With 5 rows and a count of 7 this is row 2, column 1: the middle of the second column, 50
  // further back than the first. Arrivals who filled a vacancy never get here and use up no place.
  const row = rear.count % rear.rows;
  const column = Math.floor(rear.count / rear.rows);
  if (u.type === 'vehicle') rear.count++;
  const x = rear.back - REAR_SPACING * column;
  const y = (row - (rear.rows - 1) / 2) * REAR_SPACING;
  const ahead = Math.cos(frame.heading);
  const aside = Math.sin(frame.heading);
  return { x: frame.x + (x * ahead - y * aside), y: frame.y + (x * aside + y * ahead) };
}

function takeRole(placing: Placing, u: Actor, escort: Actor | null, slot: StationSlot | undefined): void {
  const { f, frame, defending } = placing;
  // An empty role in the slot also leads to a new one, while the values below are replaced only
  // when missing.
  u.tacticalRole = slot?.tacticalRole || newRole(placing, u, escort);
  u.defenseHeading = slot?.defenseHeading ?? frame.heading;
  u.pace = slot?.pace ?? 0.92 + 0.16 * noise(u.id, 53);
  u.coverKind = slot?.coverKind ?? (defending ? 'fieldwork' : null);
  u.stage = f.stage;
  u.moveSpeed = f.task === 'rush' ? 37 : 27;
}

function newRole({ f, defending }: Placing, u: Actor, escort: Actor | null): string {
  const soldier = u.type === 'infantry';
  if (f.jointSector) {
    if (!soldier) return 'line_reserve';
    // Reads the role that the vehicle has by now, so a vehicle of the same wave has to be placed
    // before its soldiers. A soldier without an escort becomes line infantry.
    return escort?.tacticalRole === 'line_reserve' ? 'reserve_escort' : 'line_infantry';
  }
  if (soldier) return 'vehicle_escort';
  return defending ? 'reserve' : 'march';
}
