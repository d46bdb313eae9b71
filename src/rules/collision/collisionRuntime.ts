import type { BattleState, CollisionMode } from '../../records/battleTypes';
import type { CollisionRuntime } from '../../records/collisionTypes';
import { constrain, isWellInside } from '../battlefield/battlefieldOutline';
import { fileActors, radius, refileActor, separate } from './actorSeparation';
import { cutsCorner, withinReach } from './freeGround';
import { keptSteering, type SteeringHabit, steerAround, steerFlyer } from './localSteering';
import { buildWorld, cellKey, moveBeside, type ObstacleWorld, staticHit } from './obstacleWorld';
import { squeezesPast } from './patience';

/**
 * Keeps actors out of obstacles and apart from each other, in the mode "spatial". In the modes "none" and
 * "basic" it only keeps them on the battlefield: they cost a look at the mode and no memory.
 */
export function createCollisionRuntime(habit: SteeringHabit): CollisionRuntime {
  const worlds = new WeakMap<BattleState, ObstacleWorld>();

  function worldOf(s: BattleState): ObstacleWorld {
    let world = worlds.get(s);
    if (!world) {
      world = buildWorld(s);
      worlds.set(s, world);
    }
    return world;
  }

  return {
    mode,
    radius,

    setMode(s, value) {
      if (value !== 'none' && value !== 'basic' && value !== 'spatial') return false;
      s.collisionMode = value;
      worlds.delete(s);
      forgetRoutes(s);
      return true;
    },

    update(s, actors) {
      if (mode(s) === 'spatial') fileActors(worldOf(s), actors);
    },

    move(s, a, p) {
      const inside = isWellInside(p.x, p.y) ? p : constrain(p);
      return mode(s) === 'spatial' ? separate(worldOf(s), a, inside, squeezesPast(s, a)) : inside;
    },

    steer(s, a, p) {
      if (mode(s) !== 'spatial') return p;
      if (a.flying) return steerFlyer(s, a, p);
      return (habit.keepSeconds > 0 && keptSteering(s, a, p)) || steerAround(s, worldOf(s), a, p, habit);
    },

    relocate(s, a, p) {
      const free = isWellInside(p.x, p.y) || a.airborne || a.type === 'aircraft';
      const place = free ? p : constrain(p);
      if (mode(s) === 'spatial' && cellKey(place.x, place.y) !== a.hashCell) {
        refileActor(worldOf(s), a, place);
      } else {
        a.x = place.x;
        a.y = place.y;
      }
    },

    step(s, a, p) {
      if (mode(s) === 'spatial' || !isWellInside(p.x, p.y)) {
        this.relocate(s, a, this.move(s, a, p));
        return;
      }
      a.x = p.x;
      a.y = p.y;
    },

    clear(s) {
      worlds.delete(s);
    },

    freePlace(s, a, p) {
      if (mode(s) !== 'spatial') return p;
      const place = { x: p.x, y: p.y };
      moveBeside(worldOf(s), place, radius(a));
      return withinReach(worldOf(s), a, place);
    },

    cutsCorner(s, a, corner, next) {
      return mode(s) === 'spatial' && cutsCorner(worldOf(s), a, corner, next);
    },

    blocker(s, a, p) {
      return mode(s) === 'spatial' ? staticHit(worldOf(s), p.x, p.y, radius(a)) : null;
    },

    diagnostics(s) {
      const world = worlds.get(s);
      return {
        mode: mode(s),
        cells: world ? occupiedCells(world) : 0,
        // Everybody finds his own way round: there are no flow fields to keep.
        fields: 0,
        pairs: world?.pairs ?? 0,
      };
    },

    // Nothing on this battlefield blocks a route, hides an actor or offers cover; callers may still ask.
    routeClear: () => true,
    clearSight: () => true,
    visionShadows: () => [],
    clearSightCache() {},
    cover: () => null,
  };
}

function mode(s: BattleState): CollisionMode {
  return s.collisionMode ?? 'basic';
}

/** Routes planned under another mode may lead through walls: every actor has to ask again. */
function forgetRoutes(s: BattleState): void {
  s.planQueue.length = 0;
  s.queued.clear();
  s.nav.graphs.clear();
  for (const a of s.actorIndex.values()) {
    if (a.localSteering) a.localSteering = undefined;
    a.blocked = false;
    a.needsPath = false;
    a.pathIndex = 0;
    a.path = a.goal ? [{ ...a.goal }] : [];
  }
}

/** Cells left empty since the last filing don't count. */
function occupiedCells(world: ObstacleWorld): number {
  let count = 0;
  for (const list of world.cells.values()) if (list.length > 0) count++;
  return count;
}
