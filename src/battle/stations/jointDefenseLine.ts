import { cancelSupport } from '../../ai/squadSupport/supportTick';
import type {
  Actor,
  BattleState,
  Era,
  Formation,
  JointSector,
  JointTransform,
  MovementCommand,
  Point,
} from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { verticalBoundsAt } from '../../rules/battlefield/battlefieldOutline';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { passable } from '../../rules/battlefield/passability';
import { clamp } from '../../rules/clamp';
import { layout, sectors } from '../../rules/formations/defenseLineLayout';
import { emit } from '../events/eventLog';
import { routeTo } from '../motion/routeRequests';
import { endMerge } from '../state/endMerge';
import { centroid, commandedFormations, livingMembers } from '../state/forces';
import { carriesOrder } from '../state/orderInForce';
import { jointPlacement, jointPoint } from './jointLineFrame';
import { rememberStation } from './rememberStation';
import { EDGE, openGround } from './stationPlacement';

/** How an order wants the line to lie and to be taken; by default it stands upright in the middle of the map. */
interface LineOrder {
  y?: number;
  heading?: number;
  pocketScale?: number;
  command?: MovementCommand;
}

/** Lays one defence line across the battlefield. Each formation that the player commands in the era gets its sector. */
export function deployJointDefense(
  s: BattleState,
  x: number,
  groupEra: Era = s.activeEra,
  order: LineOrder = {},
): void {
  const groups = commandedFormations(s, groupEra).filter((f) =>
    s.units.some((u) => u.formationId === f.id && u.alive !== false),
  );
  if (groups.length === 0) return;
  const lineX = clamp(x, 240, WIDTH - 100);
  for (const u of s.units) {
    if (groups.some((f) => f.id === u.formationId)) cancelSupport(u, s.elapsed);
  }
  s.eraControls[groupEra].jointDefense = { x: lineX, createdAt: s.elapsed, era: groupEra };
  const placement = jointPlacement(lineX, order.y ?? HEIGHT / 2, order.heading || 0, order.pocketScale);
  const shares = shareLine(s, groups, placement);
  for (let i = 0; i < groups.length; i++) {
    endMerge(s, groups[i]);
    takeSector(groups[i], shares[i], placement, order.command);
    assignJointFormation(s, groups[i]);
  }
  emit(s, 'joint_defense_deployed', { x: lineX, formations: groups.length, era: groupEra });
}

/**
 * Deals a line out among formations, in their order along the line as it will lie: on one that faces west the topmost
 * would else change places with the lowest.
 */
export function shareLine(
  s: BattleState,
  groups: readonly Formation[],
  placement: JointTransform,
): JointSector[] {
  const line = groups.map((f) => {
    return { id: f.id, main: f.main, centerY: jointPoint(centroid(s, f), placement, true).y };
  });
  return sectors(line, HEIGHT, placement.x);
}

/** Sends the members of a formation to their places in its sector of the line. */
export function assignJointFormation(s: BattleState, f: Formation): void {
  if (!f.jointSector) return;
  const members = livingMembers(s, f);
  const { slots, depth } = layout(f.jointSector, members);
  const { startY, endY } = f.jointSector;
  const scale = f.jointTransform?.scale ?? 1;
  const facing = f.orderFacing || 0;
  f.area = { rx: depth * scale, ry: ((endY - startY) / 2) * scale, heading: facing };
  f.formationVersion = (f.formationVersion ?? 0) + 1;
  f.stationSlots = [];
  f.stationOrigin = { ...(f.goal ?? centroid(s, f)), heading: 0 };
  f.stationShape = '联防';
  f.stationDefending = true;
  for (const armor of [true, false]) {
    for (const u of members) {
      const slot = slots.get(u.id);
      if (!slot || (u.type === 'vehicle') !== armor) continue;
      u.tacticalRole = slot.role;
      u.defenseHeading = slot.facing + facing;
      takePlaceInLine(s, f, u, groundNear(u, jointPoint(slot, f.jointTransform)));
    }
  }
}

/** Sends the members of a formation back to the places that they have in the line. */
export function returnToLine(s: BattleState, f: Formation): void {
  for (const u of livingMembers(s, f)) {
    if (u.jointHome && !isAway(u)) routeTo(s, u, u.jointHome, f.task === 'rush');
  }
}

/** Whether the member has something to do elsewhere. */
export function isAway(u: Actor): boolean {
  return Boolean(u.reaction || u.battleSupport || u.demolition || u.armorAssault || u.bombRun);
}

function takeSector(
  f: Formation,
  sector: JointSector,
  placement: JointTransform,
  command?: MovementCommand,
): void {
  f.jointSector = sector;
  f.jointTransform = { ...placement };
  f.task = command ?? 'defend';
  f.orderTask = f.task;
  f.shape = '联防';
  f.orderShape = '联防';
  f.stage = command ?? 'defend_move';
  f.hold = false;
  f.nearTarget = false;
  f.lastContact = null;
  f.defenseFacing = 0;
  f.orderFacing = placement.heading;
  f.explicit = true;
  f.marchRoute = null;
  f.goal = jointPoint({ x: sector.lineX - 50, y: sector.centerY }, f.jointTransform);
  f.defenseAnchor = { ...f.goal };
}

function groundNear(u: Actor, point: Point): Point {
  const x = clamp(point.x, EDGE, WIDTH - EDGE);
  const { top, bottom } = verticalBoundsAt(x);
  const y = clamp(point.y, top + 16, bottom - 16);
  const type = movementProfile(u);
  return passable(x, y, type) ? { x, y } : openGround({ x, y }, type);
}

function takePlaceInLine(s: BattleState, f: Formation, u: Actor, point: Point): void {
  const hurried = f.task === 'rush';
  u.demolition = null;
  u.armorAssault = null;
  u.armorTargetId = null;
  u.reserveSupport = null;
  u.jointHome = { x: point.x, y: point.y };
  u.stage = 'defend_hold';
  u.moveSpeed = hurried ? 37 : 27;
  u.commandActive = carriesOrder(f);
  routeTo(s, u, point, hurried);
  rememberStation(f, u, point);
}
