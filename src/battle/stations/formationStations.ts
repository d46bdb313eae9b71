import type { Actor, BattleState, Formation, Point } from '../../records/battleTypes';
import type { FormationOffset } from '../../records/layoutTypes';
import { bearing } from '../../rules/bearings';
import { orderedPlace } from '../../rules/formations/orderedPlace';
import { dimensions } from '../../rules/formations/shapeCatalogue';
import { routeTo } from '../motion/routeRequests';
import { escortPoint } from '../squads/escortPairing';
import { BASES } from '../state/battleTables';
import { centroid, formationMembers, livingMembers } from '../state/forces';
import { carriesOrder, isHurried } from '../state/orderInForce';
import { defendingInfantry } from '../state/soldierDuties';
import { defenderPlace } from './defenderPlaces';
import { assignJointFormation, returnToLine } from './jointDefenseLine';
import { marchingOffsets } from './marchSlots';
import { emptyGround, type OccupiedGround } from './occupiedGround';
import { rememberStation } from './rememberStation';
import {
  fitShield,
  formationOffsets,
  formationPoint,
  inFrame,
  offTheEdge,
  type StationCenter,
} from './stationPlacement';

/** What the members of one assignment have in common. */
interface Assignment {
  goal: Point;
  heading: number;
  preserve: boolean;
  center: StationCenter;
  offsets: ReadonlyMap<string, FormationOffset>;
  /** Places kept from the last assignment. */
  kept: Map<string, FormationOffset> | null;
  /** The stations given so far; only defenders keep their distance. */
  ground: OccupiedGround | null;
}

/**
 * Gives every member of a formation its station around `center` (by default where the formation belongs) and sends
 * it there. With `preserve` the members keep their places; `wings` splits the squads between two points.
 */
export function assignFormation(
  s: BattleState,
  f: Formation,
  center?: Point | null,
  preserve = false,
  wings?: readonly Point[] | null,
): void {
  if (f.jointSector && f.shape === '联防') {
    if (preserve) returnToLine(s, f);
    else assignJointFormation(s, f);
    return;
  }
  const placed = marchesToPlacedPoint(f);
  const members = inStationOrder(placed ? formationMembers(s, f) : livingMembers(s, f));
  if (placed) callArrivals(s, f, members);
  const from = centroid(s, f);
  const goal = center ?? orderedPlace(f) ?? from;
  const defending = f.stage.startsWith('defend');
  const heading = facing(s, f, from, goal, defending);
  if (defending) f.defenseFacing = heading;
  const kept = preserve ? keptOffsets(f, defending) : null;
  let offsets: ReadonlyMap<string, FormationOffset> =
    kept && members.every((u) => kept.has(u.id))
      ? kept
      : formationOffsets(s, inItsSize(f), members, defending);
  let shapeCenter: StationCenter = goal;
  if (!kept && !wings) {
    if (f.shape === '强盾') shapeCenter = fitShield(goal, heading, offsets.values());
    if (placed && f.shape !== '保持') {
      offsets = marchingOffsets(f, members, offsets, shapeCenter, heading);
    }
  }
  openStations(f, goal, heading, defending, members.length, kept !== null);
  const ground = defending ? emptyGround() : null;
  const assignment = { goal, heading, preserve, center: shapeCenter, offsets, kept, ground };
  const wingOf = wings ? dealWings(members) : null;
  for (const u of members) {
    const wing = wings && wingOf ? wings[wingOf.get(leaderOf(u)) ?? 0] : null;
    placeMember(s, f, u, assignment, wing);
  }
}

/** Who keeps the arrangement in which he stands has the size of his order already: he would grow each time. */
function inItsSize(f: Formation): Formation {
  return f.shape === '保持' && !f.heldOffsets ? { ...f, pocketScale: 1 } : f;
}

/** The order that decides who stands where: armour first, the best protected ahead. */
export function inStationOrder(members: Actor[]): Actor[] {
  return members.sort(
    (a, b) =>
      Number(a.type === 'infantry') - Number(b.type === 'infantry') ||
      b.defense - a.defense ||
      (a.id < b.id ? -1 : 1),
  );
}

function marchesToPlacedPoint(f: Formation): boolean {
  return (
    Boolean(f.placedMarch && !f.hold && !f.openingOrder) && (f.stage === 'advance' || f.stage === 'rush')
  );
}

/** Who is still catching up asks for a new place behind the others: the old one lies where nobody stays. */
function callArrivals(s: BattleState, f: Formation, members: readonly Actor[]): void {
  // Before anybody has settled, the arrivals are the members and get their stations here.
  if (members.some((u) => u.reinforcementJoining)) return;
  for (const u of s.units) {
    if (u.formationId === f.id && u.reinforcementJoining) u.joiningNeedsSlot = true;
  }
}

function facing(s: BattleState, f: Formation, from: Point, goal: Point, defending: boolean): number {
  if (f.openingOrder && f.orderFacing != null) return f.orderFacing;
  if (f.lastContact) return bearing(from, f.lastContact);
  if (defending) return f.defenseFacing ?? bearing(from, (s.commandBases ?? BASES)[1]);
  return f.orderFacing ?? bearing(from, goal);
}

/** The places of the last assignment, when the formation still stands in the same way. */
function keptOffsets(f: Formation, defending: boolean): Map<string, FormationOffset> | null {
  const origin = f.stationOrigin;
  if (!origin || f.stationShape !== f.shape || f.stationDefending !== defending) return null;
  const kept = new Map<string, FormationOffset>();
  for (const slot of f.stationSlots) {
    const { x, y } = inFrame(origin, slot);
    kept.set(slot.unitId, {
      x,
      y,
      sector: (slot.defenseHeading ?? origin.heading) - origin.heading,
      role: slot.tacticalRole ?? '',
      pace: slot.pace ?? 1,
    });
  }
  return kept;
}

function openStations(
  f: Formation,
  goal: Point,
  heading: number,
  defending: boolean,
  total: number,
  keeping: boolean,
): void {
  const { rx, ry } = (keeping && f.area) || dimensions(defending ? f.shape : '分散', total);
  f.area = { rx, ry, heading };
  f.formationVersion = (f.formationVersion ?? 0) + 1;
  f.stationSlots = [];
  f.stationOrigin = { x: goal.x, y: goal.y, heading };
  f.stationShape = f.shape;
  f.stationDefending = defending;
}

/** Squads go to the first and the second wing in turn. */
function dealWings(members: readonly Actor[]): Map<string, number> {
  const wingOf = new Map<string, number>();
  for (const u of members) {
    const leader = leaderOf(u);
    if (!wingOf.has(leader)) wingOf.set(leader, wingOf.size % 2);
  }
  return wingOf;
}

function leaderOf(u: Actor): string {
  return u.escortId ?? u.id;
}

function placeMember(s: BattleState, f: Formation, u: Actor, a: Assignment, wing: Point | null): void {
  if (!a.preserve && u.patrolJob) leavePatrol(s, u);
  const kept = a.kept?.get(u.id);
  const offset = kept ?? a.offsets.get(u.id);
  if (!offset) return;
  u.tacticalRole = offset.role;
  u.defenseHeading = a.heading + offset.sector;
  u.pace = offset.pace;
  u.commandActive = carriesOrder(f);
  // Kept, they would draw soldiers back to the joint line that the formation has left.
  u.jointHome = null;
  u.reserveSupport = null;
  // Only leaders of squads come back from helping others. He led himself until he got a vehicle.
  if (u.escortId) u.battleSupport = null;
  let point = formationPoint(a.center, offset, a.heading);
  if (wing) point = offTheEdge(point.x + wing.x - a.goal.x, point.y + wing.y - a.goal.y);
  if (a.ground) point = defenderPlace(f, u, point, a.ground, f.stage === 'defend_hold' && !kept);
  else u.coverKind = null;
  const station = isBusy(s, u, a.preserve) ? point : sendToStation(s, f, u, point);
  // Whoever helps others goes there afterwards, and not to where his last regiment stood.
  if (u.battleSupport) u.battleSupport.resume = { x: point.x, y: point.y };
  u.stage = f.stage;
  u.moveSpeed = isHurried(f) ? 37 : 27;
  rememberStation(f, u, station);
}

function leavePatrol(s: BattleState, u: Actor): void {
  u.patrolJob = null;
  const vehicle = u.escortId ? s.actorIndex.get(u.escortId) : undefined;
  if (vehicle) vehicle.patrolUnitId = null;
}

function isBusy(s: BattleState, u: Actor, preserve: boolean): boolean {
  if (u.battleSupport || u.demolition || u.armorAssault || u.bombRun) return true;
  return preserve && u.type === 'infantry' && defendingInfantry(s, u);
}

/** Answers the station to record: on a drawn route the place that can be reached, so that arrival counts. */
function sendToStation(s: BattleState, f: Formation, u: Actor, point: Point): Point {
  const vehicle = followedVehicle(s, f, u);
  routeTo(s, u, vehicle ? escortPoint(u, vehicle) : point, isHurried(f));
  return f.marchRoute && !vehicle && !u.reaction ? u.goal : point;
}

/** Without an explicit order, soldiers on the march stay with their vehicle. */
function followedVehicle(s: BattleState, f: Formation, u: Actor): Actor | null {
  if (u.type !== 'infantry' || f.explicit || !u.escortId) return null;
  const vehicle = s.actorIndex.get(u.escortId);
  if (!vehicle || vehicle.alive === false) return null;
  const marching = f.stage === 'advance' || f.stage === 'rush' || f.stage === 'defend_move';
  return marching || vehicle.battleSupport ? vehicle : null;
}
