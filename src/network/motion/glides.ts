import type { ActorValues } from '../../page/handles/sessionHandles';
import { isNumber } from '../../rules/outsideRecord';
import { distance, POSE, type Posed, progress } from './poses';

/** ms from one pose to the next. */
const TIME = 100;

/** An actor's way to the last pose that was received; kept when he has arrived, for the next one. */
export interface Glide {
  actor: Posed;
  moves: boolean;
  /** ms of the page. */
  at: number;
  // By slots of `POSE`.
  from: number[];
  /** NaN for what the last values didn't tell. */
  target: number[];
  /** 0 for what stands still. */
  delta: number[];
}

export type Glides = Map<string, Glide>;

/** Writes the values into the actor, but lets his pose go on from where it is shown. */
export function startGlide(glides: Glides, id: string, actor: Posed, values: ActorValues, now: number): void {
  const glide = glideOf(glides, id, actor);
  const { from, target, delta } = glide;
  glide.at = now;
  glide.moves = false;
  for (let slot = 0; slot < POSE.length; slot++) {
    const value = values[POSE[slot]];
    const shown = actor[POSE[slot]];
    target[slot] = isNumber(value) ? value : Number.NaN;
    from[slot] = isNumber(shown) ? shown : target[slot];
    delta[slot] = isNumber(value) ? distance(slot, from[slot], value) : 0;
    if (delta[slot] !== 0) glide.moves = true;
  }
  Object.assign(actor, values);
  for (let slot = 0; slot < POSE.length; slot++) if (delta[slot] !== 0) actor[POSE[slot]] = from[slot];
}

function glideOf(glides: Glides, id: string, actor: Posed): Glide {
  let glide = glides.get(id);
  if (!glide) {
    glide = {
      actor,
      moves: false,
      at: 0,
      from: [0, 0, 0, 0, 0],
      target: [0, 0, 0, 0, 0],
      delta: [0, 0, 0, 0, 0],
    };
    glides.set(id, glide);
  }
  glide.actor = actor;
  return glide;
}

export function tickGlides(glides: Glides, now: number): void {
  for (const glide of glides.values()) if (glide.moves) advance(glide, now);
}

function advance(glide: Glide, now: number): void {
  const { actor, at, from, target, delta } = glide;
  const t = progress(now - at, TIME);
  for (let slot = 0; slot < POSE.length; slot++) {
    if (delta[slot] !== 0) actor[POSE[slot]] = t === 1 ? target[slot] : from[slot] + delta[slot] * t;
  }
  glide.moves = t < 1 && actor.alive;
}
