import type { Actor, BattleState, DamageContext, Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { passable, segmentPassable } from '../../rules/battlefield/passability';
import { wrap } from '../../rules/bearings';
import { clamp } from '../../rules/clamp';
import { isTankRole } from '../../rules/combat/vehicleRoles';
import { isWithin } from '../../rules/distances';
import { noise } from '../../rules/formations/stableNoise';
import { emit } from '../events/eventLog';
import { redirect } from '../motion/routeRequests';
import { escortPoint } from '../squads/escortPairing';
import { random } from '../state/battleRandom';
import { SUPPORT_SPACING } from '../state/battleTables';
import { formationOf } from '../state/formationOf';
import { supportFor } from '../state/livingSupport';
import { coverPosition } from '../stations/stationPlacement';

/** Seconds that an actor keeps away after the last blow. */
const EVASION = 4;
/** An escape is planned at most this often, however often the actor is hit. */
const PLAN_INTERVAL = 0.8;
/** Distance from the edges of the map that an escape keeps. */
const EDGE = 35;

/** Makes an actor that is under fire run to a better place for a while. */
export function evade(s: BattleState, a: Actor, impact: Point, unknown: boolean): void {
  if (staysUnderFire(a)) return;
  leaveJobs(s, a);
  if (a.reaction) {
    a.reaction.until = s.elapsed + EVASION;
  } else {
    a.reaction = {
      until: s.elapsed + EVASION / (a.resolve ?? 1),
      lastPlan: -99,
      resumeGoal: { x: a.goal.x, y: a.goal.y },
      resumeRush: a.avoidVision,
      unknown,
    };
  }
  const { lastPlan } = a.reaction;
  if (lastPlan !== undefined && s.elapsed - lastPlan < PLAN_INTERVAL) return;
  a.reaction.lastPlan = s.elapsed;
  if (a.type === 'rocket') a.supportStage = 'evading';
  const refuge = findRefuge(s, a, impact);
  if (refuge) redirect(s, a, refuge);
  emit(s, 'unit_evading', { unitId: a.id, unknown, impact: { x: impact.x, y: impact.y } });
}

/** Orders, escapes from danger zones and guns that are firing come before the fear of fire. */
function staysUnderFire(a: Actor): boolean {
  if (a.commandActive || a.explicitHazardOrder || a.reaction?.hazard || a.type === 'artillery') return true;
  return a.type === 'rocket' && Boolean(a.salvo || a.manualPrepare || a.pendingFireArea);
}

function leaveJobs(s: BattleState, a: Actor): void {
  if (a.armorAssault) {
    a.goal = { x: a.armorAssault.home.x, y: a.armorAssault.home.y };
    a.armorAssault = null;
    a.armorReadyAt = s.elapsed + 3;
  }
  if (a.demolition) {
    a.goal = { x: a.demolition.goal.x, y: a.demolition.goal.y };
    a.demolition = null;
  }
}

function findRefuge(s: BattleState, a: Actor, impact: Point): Point | null {
  const away = awayFrom(s, a, impact);
  const cover = s.physicsRuntime.cover(s, a, impact);
  if (cover) return cover;
  return away && a.coverState ? shelterNear(s, a, away) : away;
}

/** The best of sixteen places round the actor: far from the blow and, for a vehicle, easy to drive to. */
function awayFrom(s: BattleState, a: Actor, impact: Point): Point | null {
  const type = movementProfile(a);
  const distance = type === 'infantry' ? 70 : 110;
  const dx = a.x - impact.x;
  const dy = a.y - impact.y;
  const base = dx * dx + dy * dy > 2 * 2 ? Math.atan2(dy, dx) : 2 * Math.PI * noise(a.id, 41);
  const guns = a.type === 'rocket' ? supportFor(s, a.team) : [];
  let best: Point | null = null;
  let highest = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < 16; i++) {
    const angle = base + ((i % 2 ? 1 : -1) * Math.ceil(i / 2) * Math.PI) / 8;
    const x = clamp(a.x + Math.cos(angle) * distance, EDGE, WIDTH - EDGE);
    const y = clamp(a.y + Math.sin(angle) * distance, EDGE, HEIGHT - EDGE);
    if (!passable(x, y, type) || crowded(a, guns, x, y)) continue;
    const score = Math.hypot(x - impact.x, y - impact.y) - 2 * i - turnCost(a, type, angle);
    if (score <= highest) continue;
    highest = score;
    best = { x, y };
  }
  return best;
}

function crowded(a: Actor, guns: readonly Actor[], x: number, y: number): boolean {
  for (const gun of guns) {
    if (gun !== a && Math.hypot(x - gun.x, y - gun.y) <= SUPPORT_SPACING) return true;
  }
  return false;
}

/** A vehicle may back away as well as drive away; what takes time is turning. */
function turnCost(a: Actor, type: string, angle: number): number {
  if (type === 'infantry') return 0;
  const yaw = Math.abs(wrap(angle - a.heading));
  return 30 * Math.min(yaw, Math.PI - yaw);
}

/** A soldier who dived for cover runs behind his vehicle, or to a wall. */
function shelterNear(s: BattleState, a: Actor, refuge: Point): Point {
  const vehicle = a.escortId ? s.actorIndex.get(a.escortId) : undefined;
  if (vehicle?.alive && isWithin(a, vehicle, 100)) {
    const slot = escortPoint(a, vehicle);
    return passable(slot.x, slot.y, 'infantry') ? slot : refuge;
  }
  const cover = coverPosition(refuge, 'infantry');
  return cover.natural ? cover : refuge;
}

/**
 * A tank that holds a line and is hit by somebody whom nobody sees backs off a few steps instead of running.
 * True when that takes care of the blow.
 */
export function stationaryTankRetreat(s: BattleState, a: Actor, context: DamageContext): boolean {
  const shelled = context.kind === 'artillery' || context.kind === 'rocket';
  if (shelled) return false;
  if (a.reaction?.stationaryTank) return true;
  if (a.type !== 'vehicle' || !isTankRole(a.role)) return false;
  if (context.sourceKnown === true || context.sourceTeam === a.team) return false;
  if (!standsAtGoal(a) || !holdsLine(s, a)) return false;

  const distance = 10 + 10 * random(s);
  const back = a.heading + Math.PI;
  const point = { x: a.x + Math.cos(back) * distance, y: a.y + Math.sin(back) * distance };
  if (!isOnMap(point) || !segmentPassable(a, point, 'vehicle')) return true;
  const { x, y } = a.goal ?? a;
  a.reaction = {
    until: s.elapsed + 2,
    lastPlan: s.elapsed,
    unknown: true,
    resumeGoal: { x, y },
    resumeRush: a.avoidVision,
    stationaryTank: true,
  };
  redirect(s, a, point);
  return true;
}

function standsAtGoal(a: Actor): boolean {
  if (a.commandActive || a.reaction || a.needsPath || a.blocked || a.pathIndex < a.path.length) return false;
  if ((a.currentSpeed ?? 0) >= 0.1) return false;
  return !a.goal || isWithin(a, a.goal, 4);
}

function holdsLine(s: BattleState, a: Actor): boolean {
  const f = formationOf(s, a);
  return Boolean(f?.hold) && f?.task === 'defend' && !f.mergeInto;
}

function isOnMap(point: Point): boolean {
  return point.x >= EDGE && point.x <= WIDTH - EDGE && point.y >= EDGE && point.y <= HEIGHT - EDGE;
}
