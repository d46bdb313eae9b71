// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Wreck } from '../battle/state/battleTypes';

export function wreckKind(wreck: Pick<Wreck, 'era' | 'role'>): 'tank' | 'armor' | 'vehicle' {
  return 'vehicle';
}
