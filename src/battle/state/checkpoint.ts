// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState } from './battleTypes';

export interface Checkpoint {
  version: 1;
  data: Record<string, unknown>;
  actors: Map<string, Actor>;
  queued: Set<string>;
  pass: boolean;
  danger: boolean;
}

export function checkpoint(s: BattleState): Checkpoint | null {
  return null;
}

export function restoreCheckpoint(record: Checkpoint): BattleState {
  throw new Error('not built yet: restoreCheckpoint');
}
