import { type Ground, measureGround, unmeasured } from '../../rules/battlefield/groundHeight';
import type { Actor } from '../state/battleTypes';

/** The ground under each actor as it was last measured. */
const grounds = new WeakMap<Actor, Ground>();

/** The ground under an actor, in a record of its own that `followActor` keeps up to date. */
export function groundUnder(a: Actor): Ground {
  let ground = grounds.get(a);
  if (!ground) {
    ground = unmeasured();
    grounds.set(a, ground);
  }
  followActor(ground, a);
  return ground;
}

/** Measures the ground again if its actor has moved. */
export function followActor(ground: Ground, a: Actor): void {
  if (ground.x !== a.x || ground.y !== a.y) measureGround(ground, a);
}
