import { deviceStorage } from '../page/deviceStorage';
import type { BattlePage } from '../page/pageState';
import { randomId } from '../profile/account/randomId';

/**
 * Tells the player's other pages that he goes on with the saved battle here, or has ended it: what they still have of it is
 * older. The claim lies under the name of the save, but in the local storage, where a page can read it at once.
 */
export function claimMatch(page: BattlePage, token: string | null): void {
  const { saveDB } = page;
  if (!saveDB) return;
  try {
    deviceStorage.setItem(saveDB.name, `${token} ${randomId()}`);
  } catch (error) {
    console.warn('Other pages can not hear who goes on with the battle:', error);
  }
  forgetClaims(page);
}

/** What other pages have claimed so far is no word against the battle that this page has now. */
export function forgetClaims(page: BattlePage): void {
  page.matchClaim = lastClaim(page);
}

/** Whether the player has gone on with the battle of this page on another one: here is only an older state of it. */
export function goesOnElsewhere(page: BattlePage): boolean {
  const claim = lastClaim(page);
  return claim !== page.matchClaim && claim?.startsWith(`${page.rewardToken} `) === true;
}

function lastClaim({ saveDB }: BattlePage): string | null {
  return saveDB && deviceStorage.getItem(saveDB.name);
}
