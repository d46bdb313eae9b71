/*
 * Changes the loadout in the account's record: the profile, tactics copied between regiments,
 * faction presets and paints. Conditions are checked before the first write, so an answer of false
 * leaves the record as it was. Nothing is stored here; that is left to the caller.
 */
import type { PersonalPaint, PersonalProfile } from '../../records/battleTypes';
import { ERAS } from '../../rules/eras';
import { cleanFaction, cleanPaint, completeFaction, sanitize } from '../../rules/loadout/cleanLoadout';
import { regimentTactic } from '../../rules/loadout/regimentTactic';
import type { TacticRegiment } from '../../rules/loadout/tacticTables';
import { slotKey, tacticKinds, tacticPositions, tacticRegiments } from '../../rules/loadout/tacticTables';
import type { FactionPreset } from '../../rules/loadout/unitTables';
import { factionKey, prices } from '../../rules/loadout/unitTables';
import { isWhole } from '../../rules/outsideRecord';
import { pay } from './accountPurchases';
import type { AccountRecord } from './accountRecord';
import { isPreset, PAINTS } from './accountRecord';
import { playerLoadout } from './playerLoadout';

export function saveProfile(account: AccountRecord, profile: PersonalProfile): boolean {
  account.profile = sanitize(profile);
  return true;
}

/** Lets another regiment fight as the first one does. */
export function copyRegiment(account: AccountRecord, regiment: TacticRegiment): boolean {
  // Regiment 1 is the source and can't be its own target.
  if (regiment === 1 || !tacticRegiments.includes(regiment)) return false;
  const loadout = playerLoadout(account);
  // A set, so that copying the same regiment twice lists no key twice.
  const copied = new Set(account.copiedTactics);
  for (const kind of tacticKinds) {
    for (const position of tacticPositions) {
      const key = slotKey(regiment, kind, position);
      const tactic = regimentTactic(loadout, 1, kind, position);
      if (tactic) {
        // Each slot gets an object of its own; a shared one would carry a later change into the
        // other regiment.
        account.profile.tactics[key] = { ...tactic };
        copied.add(key);
      } else {
        // Where regiment 1 has no tactic the target loses its own too, or it would still fight
        // differently.
        delete account.profile.tactics[key];
        copied.delete(key);
      }
    }
  }
  account.copiedTactics = [...copied];
  return true;
}

export function saveFaction(account: AccountRecord, index: number, preset: FactionPreset): boolean {
  if (!isPreset(index) || !account.unlocks[factionKey(index)]) return false;
  const cleaned = cleanFaction(preset);
  if (!playable(cleaned)) return false;
  account.factionPresets[index] = cleaned;
  account.selectedFaction = index;
  account.useFaction = true;
  return true;
}

export function selectFaction(
  account: AccountRecord,
  enabled: boolean,
  index: number = account.selectedFaction,
): boolean {
  // Switching off needs neither an unlock nor a playable preset, and by default keeps the selected
  // index.
  if (enabled === true) {
    if (!account.unlocks[factionKey(index)]) return false;
    if (index >= 0 && !playable(account.factionPresets[index])) return false;
  }
  account.selectedFaction = index;
  account.useFaction = enabled === true;
  return true;
}

/** The first paint and changes of a paint are free. */
export function savePaint(account: AccountRecord, index: number, paint: PersonalPaint): boolean {
  const { paints, unlocks } = account;
  const cleaned = cleanPaint(paint);
  if (!unlocks.personalPaint || !cleaned) return false;
  // An index equal to the length appends. With 3 paints 0 to 3 are allowed; with 12 the limit is
  // 11, so paints can only be replaced.
  if (!isWhole(index, 0, Math.min(paints.length, PAINTS - 1))) return false;
  // Stands last because pay takes the ticket or coins at once. With 2 paints, index 2 costs and
  // index 1 is free.
  if (index > 0 && index === paints.length && !pay(account, prices.customPaint)) return false;
  paints[index] = cleaned;
  account.selectedPaint = index;
  return true;
}

export function selectPaint(account: AccountRecord, index: number): boolean {
  if (index !== -1 && !account.paints[index]) return false;
  account.selectedPaint = index;
  return true;
}

function playable(preset: FactionPreset | undefined): boolean {
  // One era in which the preset can be completed is enough.
  return ERAS.some((era) => completeFaction(preset, era));
}
