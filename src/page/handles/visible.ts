import type { Point } from '../../records/battleTypes';

/** Whether the player sees a place or an actor. One and the same function for a whole drawn frame. */
export type Visible = (thing: Point) => boolean;
