import type { PersonalProfile } from '../../battle/state/battleTypes';
import { completeFaction } from './cleanLoadout';
import { slotRole } from './unitChoice';
import type { FactionPreset } from './unitTables';
import { eras, rosterKey } from './unitTables';

/** Spreads a faction preset over the 60 slots of all five regiments, in each era that it covers fully. */
export function factionRoster(preset: FactionPreset): PersonalProfile['roster'] {
  const roster: PersonalProfile['roster'] = {};
  for (const era of eras) {
    if (!completeFaction(preset, era)) continue;
    const slots: Record<number, string> = {};
    for (let index = 0; index < 60; index += 1) {
      const role = slotRole(era, index);
      slots[index] = `${preset.choices[era][role]}:${role}`;
    }
    for (let regiment = 1; regiment <= 5; regiment += 1) roster[rosterKey(regiment, era)] = { ...slots };
  }
  return roster;
}
