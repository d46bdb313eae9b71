import type { Point } from '../../records/battleTypes';
import type { ActorMotion } from './modelTypes';

const RECOIL_RISE = 0.07;
const RECOIL_SECONDS = 0.45;

/** A longer pause between two looks tells nothing of the speed. */
const LONGEST_LOOK = 0.5;

const motions = new WeakMap<Point, ActorMotion>();

/** How an actor moves and fires at a battle time, from its way since the last call. */
export function motion(actor: Point, time: number, firedAt?: number): ActorMotion {
  let record = motions.get(actor);
  if (!record || time < record.time) {
    record = { x: actor.x, y: actor.y, time, phase: 0, speed: 0, recoil: 0 };
    motions.set(actor, record);
  }
  const seconds = time - record.time;
  if (seconds > 0) {
    const dx = actor.x - record.x;
    const dy = actor.y - record.y;
    const travelled = Math.sqrt(dx * dx + dy * dy);
    record.speed = seconds < LONGEST_LOOK ? Math.min(100, travelled / seconds) : 0;
    record.phase += 0.24 * Math.min(travelled, 50);
    record.x = actor.x;
    record.y = actor.y;
    record.time = time;
  }
  record.recoil = firedAt === undefined ? 0 : recoil(time - firedAt);
  return record;
}

/** Rises fast, then dies away; an endless age counts as no shot. */
function recoil(age: number): number {
  if (!(age >= 0 && age < RECOIL_SECONDS)) return 0;
  const rise = Math.sin((Math.min(1, age / RECOIL_RISE) * Math.PI) / 2);
  return rise * Math.exp(-9 * Math.max(0, age - RECOIL_RISE));
}
