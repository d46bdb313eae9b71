import { tick } from './command';
import { init } from './openingForces';
import { PERSONAS, profileFor, rollProfile, SETTINGS, settingsFor } from './personas';
import { rebalance } from './rebalance';
import { reinforce } from './waves';

export const OrvaneRiVoOpponent = {
  SETTINGS,
  PERSONAS,
  profileFor,
  rollProfile,
  settingsFor,
  init,
  reinforce,
  rebalance,
  tick,
};
