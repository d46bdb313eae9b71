import type { Actor, BattleState } from '../../records/battleTypes';
import { desktopRuntime } from '../../rules/collision/runtimes';
import { dropDead, livingActors } from './forces';

const ACTOR_LISTS = [
  'units',
  'scouts',
  'supportUnits',
  'flights',
  'enemies',
  'airborneTeams',
  'autonomous',
] as const;

/** Seconds that the push of a hit is shown. */
const HIT_EFFECT = 1.4;

/** Takes the dead and the effects that are over off the field. */
export function cleanDead(s: BattleState): void {
  const now = s.elapsed;
  if (s.targetBeams?.some((beam) => now >= beam.start + beam.duration)) {
    s.targetBeams = s.targetBeams.filter((beam) => now < beam.start + beam.duration);
  }
  removeDead(s);
  clearOldMarks(s);
}

/** What remained of the dead, and what was to be seen of their hits, is gone after a while. */
export function clearOldMarks(s: BattleState): void {
  const now = s.elapsed;
  // Both lists begin with the oldest: after a long fight there are hundreds, and none of them is over in most steps.
  if (s.wrecks.length > 0 && now >= s.wrecks[0].expiresAt) {
    s.wrecks = s.wrecks.filter((wreck) => now < wreck.expiresAt);
  }
  if (s.hitEffects.length > 0 && now - s.hitEffects[0].time >= HIT_EFFECT) {
    s.hitEffects = s.hitEffects.filter((effect) => now - effect.time < HIT_EFFECT);
  }
}

/**
 * Takes only the dead off the field, which is all there is to do again within a step. Mostly nobody has died, so a
 * list is only replaced when it has to be; nobody may keep one across a step.
 */
export function removeDead(s: BattleState): void {
  for (const list of ACTOR_LISTS) if (holdsDead(s[list])) s[list] = dropDead(s[list].slice());
}

/** Forgets actors that are gone and, when memory runs short, all that can be worked out again. */
export function cleanup(s: BattleState, caches = false): number {
  cleanDead(s);
  const kept = new Set(livingActors(s).map((a) => a.id));
  for (const { engineer } of s.research) kept.add(engineer.id);
  let dropped = 0;
  for (const id of s.actorIndex.keys()) {
    if (!kept.has(id)) {
      s.actorIndex.delete(id);
      dropped++;
    }
  }
  s.planQueue = s.planQueue.filter((id) => kept.has(id));
  for (const id of s.queued) if (!kept.has(id)) s.queued.delete(id);
  if (s.machineAnchors) {
    dropped += s.machineAnchors.size;
    s.machineAnchors.clear();
  }
  if (caches) {
    dropped += s.nav.graphs.size;
    s.nav.graphs.clear();
    collisionRuntime(s).clear(s);
  }
  return dropped;
}

/**
 * Closes a battle. Its lists are emptied in place: whoever still holds one sees it empty. Records that are
 * only displayed may lack the hidden fields.
 */
export function dispose(s: BattleState): void {
  s.phase = 'closed';
  collisionRuntime(s).clear(s);
  for (const value of Object.values(s)) if (Array.isArray(value)) value.length = 0;
  s.actorIndex?.clear();
  s.queued?.clear();
  s.nav?.graphs.clear();
  s.machineAnchors?.clear();
  s.delegated = null;
}

function holdsDead(actors: readonly Actor[]): boolean {
  for (const a of actors) if (a.alive === false) return true;
  return false;
}

function collisionRuntime(s: BattleState) {
  return s.physicsRuntime ?? desktopRuntime;
}
