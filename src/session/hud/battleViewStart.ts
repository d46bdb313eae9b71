import { updateInput } from '../../map/commands/orderPrompt';
import { followEvents } from '../../map/view/eventFollow';
import type { BattlePage } from '../../page/pageState';
import { startGuide } from '../../screens/guide/beginnerGuide';
import { scheduleOpeningView } from '../openingPreparation';

/** Battle seconds in which a battle still opens with the flight over the map. */
const OPENING = 1;

/** Once for each battle that is shown running: events are followed until the player takes the camera. */
export function startBattleView(page: BattlePage, readOnly: boolean): void {
  const { state, camera } = page;
  if (state.phase !== 'running' || page.battleViewStarted) return;
  page.battleViewStarted = true;
  followEvents(page, true);
  page.lastCameraInput = performance.now();
  page.lastEventJump = Number.NEGATIVE_INFINITY;
  page.openingHadInput = false;
  page.openingCamera = !readOnly && state.elapsed < OPENING ? { elapsed: 0, from: camera.snapshot() } : null;
  if (page.openingCamera) scheduleOpeningView(page);
  page.openingAutoAt = null;
  startGuide();
  updateInput(page);
}
