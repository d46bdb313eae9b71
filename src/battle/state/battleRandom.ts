import type { BattleState } from '../../records/battleTypes';

/** The next number of the battle's own generator, in [0, 1). Nothing else in a battle is random. */
export function random(s: BattleState): number {
  s.randomState = (Math.imul(s.randomState, 1664525) + 1013904223) >>> 0;
  return s.randomState / 4294967296;
}
