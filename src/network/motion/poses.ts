import type { Actor } from '../../records/battleTypes';
import { wrap } from '../../rules/bearings';

/** Where an actor is and where he looks: what glides. Places in this list are used as slots of number lists. */
export const POSE = ['x', 'y', 'z', 'heading', 'aimHeading'] as const;

const HEADING = 3;

/** An actor as his pose is written. */
export type Posed = Record<(typeof POSE)[number], number | null> & Pick<Actor, 'alive'>;

/** How far it is from one value to another; turns go the short way round. */
export function distance(slot: number, from: number, to: number): number {
  return slot < HEADING ? to - from : wrap(to - from);
}

/** The part of a time that has passed, from 0 to 1. */
export function progress(passed: number, time: number): number {
  return Math.min(1, Math.max(0, passed / time));
}
