/*
 * Publishes the opponent's functions under shorter names, for instance bringWave as reinforce and
 * commandForces as tick, and adds no logic or state of its own.
 */
import { commandForces } from './command';
import { fieldForces } from './openingForces';
import { PERSONAS, personaProfile, rollProfile, SETTINGS, settingsFor } from './personas';
import { rebalance } from './rebalance';
import { bringWave } from './waves';

export const OrvaneRiVoOpponent = {
  SETTINGS,
  PERSONAS,
  profileFor: personaProfile,
  rollProfile,
  settingsFor,
  init: fieldForces,
  reinforce: bringWave,
  rebalance,
  tick: commandForces,
};
