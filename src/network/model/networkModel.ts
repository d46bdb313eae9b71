// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleOperations, NetworkModelHooks } from '../../battle/battleModel';
import { commandView, sync } from './commandView';
import { birthIdentity, nextOwner } from './unitOwnership';

export const OrvaneRiVoNetworkModel = {
  /** Members of `M` are looked up at each call, never here: the table is still being built. */
  create(M: BattleOperations, hooks: NetworkModelHooks) {
    return { commandView, sync };
  },
  birthIdentity,
  nextOwner,
};
