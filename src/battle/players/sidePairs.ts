import type { BattleState } from '../../records/battleTypes';

// A player on the right side sees his own side as the left one: in his view these change places.

/** The left side's field and the right side's. */
export const SIDE_PAIRS = [
  ['faction', 'enemyFaction'],
  ['playerName', 'opponentPlayerName'],
  ['losses', 'enemyLosses'],
  ['batchId', 'enemyBatchId'],
] as const satisfies readonly (readonly [keyof BattleState, keyof BattleState])[];

/** Fields with one value for each side. */
export const PER_SIDE = [
  'eraChoices',
  'modernBatches',
  'reinforcementClocks',
  'techUnlocked',
] as const satisfies readonly (keyof BattleState)[];
