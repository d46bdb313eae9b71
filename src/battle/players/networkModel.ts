/*
 * Gathers what a shared battle offers its players into one table, from starting it to orders,
 * regrouping and results. Apart from two adapters and the column list, the entries are the
 * imported functions themselves. `routeTo` is read from `tacticalApi` once, when the module loads,
 * so a later replacement there doesn't reach this table.
 */
import type {
  Actor,
  BattleState,
  Era,
  EraControls,
  Formation,
  OwnerId,
  PerEra,
  Team,
} from '../../records/battleTypes';
import { launch } from '../fire/launchProjectile';
import { tacticalApi } from '../serviceTables';
import { commandView, sync } from '../state/commandView';
import { birthIdentity, nextOwner } from '../state/unitOwnership';
import { startRocketSalvo } from '../support/rocketLauncher';
import { replenishSupport } from '../support/supportSupply';
import { frameKeys } from './frameColumns';
import { input } from './panelInput';
import { order, promote } from './playerOrders';
import { regroup } from './playerRegroup';
import { reassignSupport } from './reassignSupport';
import { resultForTeam } from './resultForTeam';
import { tickEnemy } from './rightSideUpkeep';
import { setRoster, startNetworkBattle } from './startNetworkBattle';

/** The operations by which several players share a battle. */
export const network = {
  start: startNetworkBattle,
  setRoster,
  reassignSupport,
  // The owner stands after the spread, so it wins over a `networkOwner` that the record already
  // carries. The caller's record itself isn't changed.
  assignBirth: (s: BattleState, a: Partial<Actor>, owner: OwnerId) =>
    birthIdentity(s, { ...a, networkOwner: owner }),
  order,
  promote,
  // Callers pass these values by position, while `regroup` takes a record; changing the order here
  // breaks them.
  regroup: (
    s: BattleState,
    team: Team,
    oldFormations: readonly Formation[],
    actors: Actor[],
    count: number,
    era: Era,
    prefix: string,
    controls: PerEra<EraControls>,
  ) => regroup(s, { team, oldFormations, actors, count, era, prefix, controls }),
  resultForTeam,
  tickEnemy,
  input,
  frameKeys,
  commandView,
  sync,
  routeTo: tacticalApi.routeTo,
  rocket: startRocketSalvo,
  launch,
  replenishSupport,
};

/** Older hosts build the operations themselves, and hand over tables that nobody needs any more. */
export const OrvaneRiVoNetworkModel = {
  // Whatever is passed in, the answer is the same `network` object, shared by its users.
  create: (..._tables: unknown[]) => network,
  birthIdentity,
  nextOwner,
};
