import type { Team } from '../records/battleTypes';
import { isWhole } from './outsideRecord';

/** Three on each side, the left ones first. */
export const SEATS = 6;

export function isSlot(value: unknown): value is number {
  return isWhole(value, 0, SEATS - 1);
}

export function teamOfSlot(slot: number): Team {
  return slot < SEATS / 2 ? 0 : 1;
}
