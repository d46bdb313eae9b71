import type { BattlePage } from '../../page/pageState';
import type { PersonalProfile } from '../../records/battleTypes';
import { cleanSignals } from '../../rules/loadout/cleanLoadout';
import { applyPersonalCurrent } from '../orders/officerControls';
import { isOwnMarker } from './mapSignals';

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
