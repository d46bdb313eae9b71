/*
 * Gathers the registry's functions and the settings groups into one object; importing it registers
 * the groups.
 */
import { modelTextures, performance, rules, setup, sound } from './gameSettings';
import { merge, overrides, register, registry } from './settingsRegistry';

export const OrvaneRiVoSettings = {
  register,
  merge,
  registry,
  overrides,
  setup,
  performance,
  rules,
  sound,
  modelTextures,
};
