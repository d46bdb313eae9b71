import type { PersonalProfile } from '../battle/state/battleTypes';
import { applyPersonalCurrent } from '../map/orders/officerControls';
import { isOwnMarker } from '../map/signals/mapSignals';
import { cleanSignals } from '../profile/loadout/cleanLoadout';
import type { BattlePage } from './pageState';

/** The loadout as the battle needs it now: with the player's own marks on the map, which his officers follow. */
export function currentPersonal(page: BattlePage, loadout: PersonalProfile): PersonalProfile {
  const own = [...page.mapSignals.values()].filter((marker) => isOwnMarker(page, marker));
  return {
    ...loadout,
    hosted: Boolean(page.state.delegated || globalThis.orvHosting),
    signals: cleanSignals(own),
  };
}

export function syncOfficerSignals(page: BattlePage): void {
  const { state, tacticalUI } = page;
  if (!tacticalUI || state.phase !== 'running') return;
  if (state.formations.some((formation) => formation.officerId)) {
    applyPersonalCurrent(page, tacticalUI.account.loadout());
  }
}
