import type { PersonalProfile } from '../../records/battleTypes';
import { REGIMENT_SIZE } from '../combat/regimentMakeup';
import { ERAS } from '../eras';
import { completeFaction } from './cleanLoadout';
import { slotRole } from './unitChoice';
import type { FactionPreset } from './unitTables';
import { rosterKey } from './unitTables';

/** Spreads a faction preset over all slots of the five regiments, in each era that it covers fully. */
export function factionRoster(preset: FactionPreset): PersonalProfile['roster'] {
  const roster: PersonalProfile['roster'] = {};
  for (const era of ERAS) {
    if (!completeFaction(preset, era)) continue;
    const slots: Record<number, string> = {};
    for (let index = 0; index < REGIMENT_SIZE; index += 1) {
      const role = slotRole(era, index);
      slots[index] = `${preset.choices[era][role]}:${role}`;
    }
    for (let regiment = 1; regiment <= 5; regiment += 1) roster[rosterKey(regiment, era)] = { ...slots };
  }
  return roster;
}
