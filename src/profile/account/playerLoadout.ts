import type { PersonalProfile } from '../../records/battleTypes';
import { cleanOfficers, sanitize } from '../../rules/loadout/cleanLoadout';
import { factionRoster } from '../../rules/loadout/factionRoster';
import { factionKey } from '../../rules/loadout/unitTables';
import type { AccountRecord } from './accountRecord';

/** The profile that the player goes into battle with: what he has set up, less what isn't unlocked. */
export function playerLoadout(account: AccountRecord): PersonalProfile {
  const loadout = sanitize(account.profile);
  loadout.officers = cleanOfficers(account.officers);
  wearFaction(account, loadout);
  for (const key of Object.keys(loadout.tactics)) {
    if (!account.unlocks[key] && !account.copiedTactics.includes(key)) delete loadout.tactics[key];
  }
  loadout.paint = account.paints[account.selectedPaint] ?? null;
  return loadout;
}

/** Without a chosen preset the profile's own roster and icon stay. */
function wearFaction(account: AccountRecord, loadout: PersonalProfile): void {
  const { selectedFaction, useFaction, unlocks, factionPresets } = account;
  const used = useFaction && unlocks[factionKey(selectedFaction)];
  if (used && selectedFaction < 0) return;
  const preset = used ? factionPresets[selectedFaction] : undefined;
  loadout.roster = preset ? factionRoster(preset) : {};
  if (preset?.icon) loadout.factionIcon = preset.icon;
  else delete loadout.factionIcon;
}
