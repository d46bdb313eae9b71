import type { Actor, BattleState, OwnerId } from '../../records/battleTypes';
import type { BattleOperations, NetworkModelHooks } from '../battleModel';
import { commandView, sync } from './commandView';
import { frameKeys } from './frameColumns';
import { input } from './panelInput';
import { order, promote } from './playerOrders';
import { regroup } from './playerRegroup';
import { reassignSupport } from './reassignSupport';
import { resultForTeam } from './resultForTeam';
import { tickEnemy } from './rightSideUpkeep';
import { setRoster, startNetworkBattle } from './startNetworkBattle';
import { birthIdentity, nextOwner } from './unitOwnership';

export const OrvaneRiVoNetworkModel = {
  /**
   * The operations by which several players share a battle. Members of `M` are looked up at each call, never
   * here: its table is still being built, and hosts wrap some of them later.
   */
  create(M: BattleOperations, hooks: NetworkModelHooks) {
    return {
      start: startNetworkBattle.bind(null, M, hooks),
      setRoster,
      reassignSupport: reassignSupport.bind(null, hooks),
      assignBirth: (s: BattleState, a: Partial<Actor>, owner: OwnerId) =>
        birthIdentity(s, { ...a, networkOwner: owner }),
      order: order.bind(null, M),
      promote: promote.bind(null, M),
      regroup: regroup.bind(null, hooks),
      resultForTeam,
      tickEnemy: tickEnemy.bind(null, M, hooks),
      input,
      frameKeys,
      commandView,
      sync,
      routeTo: hooks.routeTo,
      rocket: hooks.startRocketSalvo,
      launch: hooks.launch,
      replenishSupport: hooks.replenishSupport,
    };
  },
  birthIdentity,
  nextOwner,
};
