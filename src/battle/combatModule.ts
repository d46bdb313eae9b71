/*
 * Puts the combat tables, the damage rules and the modern machines into one object, passing them
 * on unchanged except for `reference`, which is bound to those machines.
 */
import { OrvaneRiVoModern } from '../ai/machines/modernModule';
import { damage, directWeapon, emptyLosses } from '../rules/combat/combatDamage';
import {
  CAPABILITIES,
  capabilities,
  equipmentName,
  eraLabel,
  rocketName,
} from '../rules/combat/factionTables';
import { reference, UNIT_TYPES } from '../rules/combat/unitCatalogue';
import { vitals } from '../rules/combat/unitVitals';
import { LABORATORY, WEAPONS } from '../rules/combat/weaponTable';

/** Assembled here because the catalogue joins the combat rules with the machines of 2030. */
export const OrvaneRiVoCombat = {
  WEAPONS,
  CAPABILITIES,
  LABORATORY,
  UNIT_TYPES,
  capabilities,
  equipmentName,
  rocketName,
  eraLabel,
  emptyLosses,
  directWeapon,
  vitals,
  damage,
  // Callers name only a faction and an era; the machines go in here as the third argument, so the
  // catalogue need not import them itself.
  reference: (faction: string, era: string) => reference(faction, era, OrvaneRiVoModern),
  modern: OrvaneRiVoModern,
};
