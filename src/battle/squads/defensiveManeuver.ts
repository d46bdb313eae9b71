/*
 * Moves one soldier through a fight or back to his station. `defensiveManeuver` records the target
 * first, then picks a place from the remembered contact, the reload state and a clock shared by
 * the squad, and finally walks there directly or asks for a route. The contact outlives the
 * target, so a soldier goes on facing the last known threat until his fighting time runs out.
 */
import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { segmentPassable } from '../../rules/battlefield/passability';
import { nearest } from '../../rules/battlefield/pathGrid';
import { squaredDistance } from '../../rules/distances';
import { noise } from '../../rules/formations/stableNoise';
import { aimReady } from '../fire/aiming';
import type { Target } from '../fire/targetList';
import { routeTo } from '../motion/routeRequests';
import { isFighting } from '../state/soldierDuties';
import { coverPosition, offTheEdge } from '../stations/stationPlacement';
import { escortPoint } from './escortPairing';

/** Seconds that a soldier fights on after he last had a target. */
const FIGHTING_TIME = 9;
/** Seconds between two steps of a squad. */
const BOUND = 2.8;

/**
 * One step of a fight: the squad of a vehicle bounds forward, peeks round the threat and falls back to reload,
 * in turns. Without a fight the soldier goes back to his station. He never chases a distant enemy.
 */
export function defensiveManeuver(s: BattleState, u: Actor, v: Actor | null, target: Target | null): void {
  u.targetId = target?.id ?? null;
  u.coverVehicleId = v && squaredDistance(u, v) <= 90 * 90 ? v.id : null;
  if (target) {
    u.combatUntil = s.elapsed + FIGHTING_TIME;
    u.lastContact = { x: target.x, y: target.y };
  }
  const home = homeOf(u, v);
  const place = isFighting(s, u) ? fightingPlace(s, u, v, home, target) : returnToStation(u, home);
  const goal = offTheEdge(place.x, place.y);
  // Shifts of up to 6 leave the present path alone; a blocked soldier gets a new one in any case.
  if (u.blocked || squaredDistance(u.goal, goal) > 6 * 6) moveNearby(s, u, goal);
  u.moveSpeed = 30 + noise(u.id, 264) * 7;
}

/** Walks straight to a point, without a place in the planning queue. */
export function stepTo(u: Actor, { x, y }: Point): void {
  u.goal = { x, y };
  u.path = [{ x, y }];
  u.pathIndex = 0;
  u.needsPath = false;
  u.blocked = false;
}

function homeOf(u: Actor, v: Actor | null): Point {
  // For a vehicle in reserve support the place behind it outranks the soldier's own station.
  if (v?.reserveSupport) return escortPoint(u, v);
  return u.jointHome ?? u.formationStation ?? (v ? escortPoint(u, v) : u.goal);
}

function fightingPlace(s: BattleState, u: Actor, v: Actor | null, home: Point, target: Target | null): Point {
  const now = s.elapsed;
  // With neither contact nor vehicle, threat and anchor are both `home`, and the bearing becomes
  // 0.
  const threat = u.lastContact ?? home;
  const anchor = v ?? home;
  const bearing = Math.atan2(threat.y - anchor.y, threat.x - anchor.x);
  // Soldiers with the same `escortId` get the same phase and change step together, while squads
  // differ among themselves.
  const phase = noise(u.escortId ?? u.formationId ?? u.id, 260) * 5;
  const cycle = Math.floor((now + phase) / BOUND);
  const side = noise(u.id, 261 + cycle) > 0.5 ? 1 : -1;
  const loading = now < u.nextShotAt - 0.65;
  const slot = u.escortSlot ?? 0;
  // One slot in three bounds at a time. At time 10 with phase 2 the cycle is floor(12 / 2.8) = 4,
  // so slots 2 and 5 go; in cycle 5 it is slots 1 and 4.
  const bounding = !loading && (cycle + slot) % 3 === 0;

  let back: number;
  let lateral: number;
  if (loading) {
    back = 30 + Math.floor(slot / 3) * 10;
    lateral = ((slot % 3) - 1) * 11 + (noise(u.id, 281 + cycle) - 0.5) * 18;
    u.defenseBehavior = 'cover_reload';
  } else {
    // A negative `back` puts the soldier 12 ahead of the anchor, towards the threat.
    back = bounding ? -12 : 10 + noise(u.id, 263 + cycle) * 12;
    lateral = side * (22 + (slot % 3) * 8);
    u.defenseBehavior = side > 0 ? 'peek_right' : 'peek_left';
  }
  if (!target) u.combatBehavior = 'search_contact';
  else if (loading) u.combatBehavior = 'crawl_to_cover';
  else u.combatBehavior = bounding ? 'squad_probe' : 'observe_and_fire';
  u.posture = bounding ? 'crouched' : 'prone';
  if (target) aimReady(s, u, target);

  const cos = Math.cos(bearing);
  const sin = Math.sin(bearing);
  // Turns the offsets into map axes: with bearing 0, `back` 30 and `lateral` 11 give a point 30 to
  // the left of the anchor and 11 further down.
  const place = {
    x: anchor.x - cos * back - sin * lateral,
    y: anchor.y - sin * back + cos * lateral,
  };
  return loading && !v ? coverPosition(place, 'infantry') : place;
}

function returnToStation(u: Actor, home: Point): Point {
  u.defenseBehavior = 'return_station';
  u.combatBehavior = 'rest_by_armor';
  if (!u.coverState) u.posture = 'standing';
  return home;
}

function moveNearby(s: BattleState, u: Actor, goal: Point): void {
  // A clear straight line skips the planning queue; otherwise the goal is first moved to a place
  // infantry can reach.
  if (segmentPassable(u, goal, 'infantry')) stepTo(u, goal);
  else routeTo(s, u, nearest(goal, 'infantry'));
}
