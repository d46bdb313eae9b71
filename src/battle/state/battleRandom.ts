import type { BattleState } from './battleTypes';

/** The next number of the battle's own generator, in [0, 1). Nothing else in a battle is random. */
export function random(s: BattleState): number {
  s.randomState = (Math.imul(s.randomState, 1664525) + 1013904223) >>> 0;
  return s.randomState / 4294967296;
}

export function clamp(n: number, low: number, high: number): number {
  return Math.max(low, Math.min(high, n));
}

/** A deep copy of plain data. Absent members are dropped and numbers that are not finite become null. */
export function copy<T>(value: T): T {
  return JSON.parse(JSON.stringify(value));
}
