/*
 * Gets the page ready for a shared battle and keeps its opening in step. The view is laid out and
 * drawn in full first, and the scene's own preparations are awaited. As long as the clock stands
 * at zero, openings that arrive then replace the one held by the network battle, which need not be
 * the one on display.
 */
import { updateBadges } from '../../map/badges/worldBadges';
import { drawFog } from '../../map/fog/fogCanvas';
import { renderVisibility } from '../../map/fog/renderVisibility';
import { drawCanvas } from '../../map/overview/overviewCanvas';
import { syncActiveView } from '../../map/view/activeView';
import { layoutView } from '../../map/view/viewLayout';
import type { BattleOpening } from '../../network/wire/battlePackets';
import { wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { renderNetworkOpening } from '../openingCue';
import { prepareOpeningView } from '../openingPreparation';
import { quietBattle } from '../quietBattle';
import { isSameSeat, networkBattle } from './networkBattle';

/** ms. */
const LONGEST_FRAME = 100;

/** Draws the battle once before its time begins to count. */
export async function prepareNetwork(page: BattlePage): Promise<void> {
  quietBattle(page);
  // An animation callback runs before its frame is painted, so only the second one follows a
  // paint.
  await nextFrame();
  await nextFrame();
  syncActiveView(page);
  layoutView(page);
  drawCanvas(page, renderVisibility(page), true);
  updateBadges(page, true);
  drawFog(page);
  prepareOpeningView(page);
  await page.scene?.programPreparation;
  await page.scene?.entryPreparation;
}

/** A hidden page draws nothing, and the others must not wait for it. */
function nextFrame(): Promise<unknown> {
  // Whichever comes first settles the promise, and the later call has no effect.
  return new Promise((resolve) => {
    requestAnimationFrame(resolve);
    setTimeout(resolve, LONGEST_FRAME);
  });
}

/** While players choose their first targets nothing else changes. False: it is about another battle. */
export function applyOpening(page: BattlePage, opening: BattleOpening): boolean {
  const battle = networkBattle(page);
  const { network: shown } = battle;
  const { network: told, networkOpening } = opening;
  if (!battle.networkOpening || !networkOpening || !shown || !told) return false;
  // Both clocks must stand at 0: an opening sent at 0 is refused once this battle has reached 0.5.
  const atStart = battle.elapsed === 0 && opening.elapsed === 0 && battle.phase === 'running';
  if (!atStart || opening.phase !== battle.phase || !isSameSeat(shown, told)) return false;
  battle.networkOpening = networkOpening;
  shown.sequence = told.sequence;
  // Behind a replay only the data changes.
  if (battle === page.state) renderNetworkOpening(page);
  wake(page);
  return true;
}
