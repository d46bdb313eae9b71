import { type Ground, measureGround, unmeasured } from '../../rules/battlefield/groundHeight';
import type { Actor } from '../state/battleTypes';

/** The ground under each actor as it was last measured. */
const grounds = new WeakMap<Actor, Ground>();

export function groundUnder(a: Actor): Readonly<Ground> {
  let ground = grounds.get(a);
  if (!ground) {
    ground = unmeasured();
    grounds.set(a, ground);
  }
  return ground.x === a.x && ground.y === a.y ? ground : measureGround(ground, a);
}
