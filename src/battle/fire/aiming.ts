import type { Actor, BattleState, GroundPoint, Point } from '../../records/battleTypes';
import { ground } from '../../rules/battlefield/groundHeight';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { standingPlace } from '../../rules/battlefield/standingPlace';
import { wrap } from '../../rules/bearings';
import { clamp } from '../../rules/clamp';
import { due } from '../../rules/dueTime';
import { noise } from '../../rules/formations/stableNoise';
import { targetPoint } from '../../rules/weapons/weaponPose';
import { redirect } from '../motion/routeRequests';

/** Whatever a weapon can be turned to: a target, or a zone on the ground. */
export interface AimedAt extends GroundPoint {
  id?: string;
  defenseTargetId?: string | null;
}

/** A weapon that points this close to its target needn't turn. */
const ON_TARGET = 0.09;

/** Turns the weapon toward the target; true once it points there steadily and its crew has reacted. */
export function aimReady(s: BattleState, a: Actor, target: AimedAt): boolean {
  if (a.type !== 'artillery' && a.type !== 'rocket' && !s.physicsRuntime.clearSight(s, a, target)) {
    seekFireLane(s, a, target);
    return false;
  }
  const now = s.elapsed;
  const modern = a.era === '2030';
  const aimFactor = a.aimFactor ?? 1;
  const desired = Math.atan2(target.y - a.y, target.x - a.x);
  a.aimPoint = targetPoint(target, ground, a.aimPoint);
  const current = a.aimHeading ?? a.heading ?? desired;
  const difference = desired - current;
  const delta = Math.abs(difference) < Math.PI ? difference : wrap(difference);

  const key = target.id ?? target.defenseTargetId ?? `${Math.round(target.x)}:${Math.round(target.y)}`;
  if (key !== a.aimTargetKey) {
    a.aimTargetKey = key;
    a.targetReactAt = now + noise(a.id, s.eventSequence) * 0.95;
    a.aimStableAt = now + (modern ? 0.16 : 0.35) * aimFactor;
  }

  const onFoot = movementProfile(a) === 'infantry';
  const turn = (onFoot ? 3.5 : 1.2) * (modern ? 1.6 : 1) * Math.min(0.25, now - (a.aimUpdatedAt ?? now));
  a.aimHeading = current + clamp(delta, -turn, turn);
  a.aimUpdatedAt = now;
  if (Math.abs(delta) > ON_TARGET) {
    a.aimStableAt = now + (modern ? 0.12 : 0.25) * aimFactor;
    return false;
  }
  return due(now, a.aimStableAt) && due(now, a.targetReactAt);
}

/** Where an actor goes back to after a fight: his station under an order, else the place he left. */
export function combatHome(a: Actor, saved: Point): Point {
  return (a.commandActive && a.formationStation) || saved;
}

export function combatRush(a: Actor): boolean {
  if (a.commandActive) return a.stage === 'rush' || a.stage === 'defend_move';
  return Boolean(a.avoidVision);
}

/** Steps aside for a free line of fire, for two seconds. */
function seekFireLane(s: BattleState, a: Actor, target: AimedAt): void {
  if (!due(s.elapsed, a.nextFireLaneAt)) return;
  if (a.reaction || a.demolition || a.armorAssault || a.bombRun) return;
  a.nextFireLaneAt = s.elapsed + 2;
  const bearing = Math.atan2(target.y - a.y, target.x - a.x);
  const aside = { x: 65 * Math.sin(bearing), y: 65 * Math.cos(bearing) };
  const lane =
    openLane(s, a, target, a.x - aside.x, a.y + aside.y) ??
    openLane(s, a, target, a.x + aside.x, a.y - aside.y);
  if (!lane) return;
  const { x, y } = combatHome(a, a.goal ?? a);
  a.reaction = { until: s.elapsed + 2, resumeGoal: { x, y }, resumeRush: combatRush(a) };
  redirect(s, a, lane);
}

function openLane(s: BattleState, a: Actor, target: Point, x: number, y: number): Point | null {
  const place = standingPlace({ x, y }, movementProfile(a));
  const runtime = s.physicsRuntime;
  return runtime.clearSight(s, place, target) && !runtime.blocker(s, a, place) ? place : null;
}
