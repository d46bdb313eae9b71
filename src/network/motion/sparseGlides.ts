import type { FrameCell } from '../../battle/players/frameColumns';
import type { ActorValues } from '../../page/handles/sessionHandles';
import { isNumber } from '../../rules/outsideRecord';
import { distance, POSE, type Posed, progress } from './poses';

/** ms for the aim, which is sent as soon as it changes. */
const AIM_TIME = 100;
const AIM = POSE.indexOf('aimHeading');

/** An actor whose pose is told part by part: each has a way and a time of its own, by slots of `POSE`. */
interface SparseGlide {
  actor: Posed;
  legs: Leg[];
}

interface Leg {
  moves: boolean;
  from: number;
  target: number;
  delta: number;
  /** ms of the page. */
  at: number;
  time: number;
}

export type SparseGlides = Map<string, SparseGlide>;

/** Writes the values into the actor; places and headings go there in `interval` ms. */
export function startSparse(
  glides: SparseGlides,
  id: string,
  actor: Posed,
  values: ActorValues,
  now: number,
  interval: number,
): void {
  const { legs } = glideOf(glides, id, actor);
  const fields = actor as Record<string, FrameCell | undefined>;
  for (const name in values) {
    const value = values[name as keyof ActorValues];
    const shown = fields[name];
    const slot = (POSE as readonly string[]).indexOf(name);
    if (slot >= 0 && isNumber(value) && isNumber(shown) && value !== shown) {
      const leg = legs[slot];
      leg.moves = true;
      leg.from = shown;
      leg.target = value;
      leg.delta = distance(slot, shown, value);
      leg.at = now;
      leg.time = slot === AIM ? AIM_TIME : interval;
    } else {
      if (slot >= 0) legs[slot].moves = false;
      fields[name] = value;
    }
  }
}

function glideOf(glides: SparseGlides, id: string, actor: Posed): SparseGlide {
  let glide = glides.get(id);
  if (!glide) {
    glide = { actor, legs: POSE.map(() => ({ moves: false, from: 0, target: 0, delta: 0, at: 0, time: 0 })) };
    glides.set(id, glide);
  }
  glide.actor = actor;
  return glide;
}

export function tickSparse(glides: SparseGlides, now: number): void {
  for (const { actor, legs } of glides.values()) {
    for (let slot = 0; slot < POSE.length; slot++) {
      const leg = legs[slot];
      if (!leg.moves) continue;
      const t = progress(now - leg.at, leg.time);
      leg.moves = t < 1 && actor.alive;
      if (actor.alive) actor[POSE[slot]] = t === 1 ? leg.target : leg.from + leg.delta * t;
    }
  }
}
