/*
 * Numbers a room's seats from 0 and splits them between two sides: slots 0 to 2 are team 0, slots
 * 3 to 5 team 1.
 */
import type { Team } from '../records/battleTypes';
import { isWhole } from './outsideRecord';

export const SEATS_OF_A_SIDE = 3;
/** The left side's come first. */
export const SEATS = 2 * SEATS_OF_A_SIDE;

export function isSlot(value: unknown): value is number {
  return isWhole(value, 0, SEATS - 1);
}

export function teamOfSlot(slot: number): Team {
  return slot < SEATS_OF_A_SIDE ? 0 : 1;
}
