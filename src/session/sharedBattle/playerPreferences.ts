/*
 * Gathers the setup panel's choices, the entered name and the personal loadout into one record.
 */
import { displayName } from '../../battle/match/matchResult';
import { currentPersonal } from '../../map/orders/personalLoadout';
import type { PlayerPreferences } from '../../network/gameBridge';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';

const USUAL_COUNT = 5;

/** What the player goes into a battle with, as others need it. */
export function playerPreferences(page: BattlePage): PlayerPreferences {
  const chosen = page.setup?.get();
  // The spread comes first so that the fields below win. A count of 0 also falls through:
  // setupCount 0 with a battle count of 3 gives 3.
  return {
    ...chosen,
    faction: chosen?.factionSelection,
    count: page.setupCount || page.state.count || USUAL_COUNT,
    name: displayName(element('playerName', HTMLInputElement).value),
    personal: currentPersonal(page, page.account.loadout()),
  };
}
