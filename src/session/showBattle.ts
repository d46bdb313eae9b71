import { drawCommands, formationUI } from '../map/commands/commandPanel';
import { terrain } from '../map/ground/battlefieldGround';
import { buildFacilities } from '../map/ground/facilityElements';
import { resetBattleView } from '../map/view/battleViewReset';
import { fullMap } from '../map/view/viewControls';
import { hideDeploymentCue } from '../page/deploymentCue';
import type { BattlePage } from '../page/pageState';
import type { BattleState } from '../records/battleTypes';
import { resetGuide } from '../screens/guide/beginnerGuide';
import { forgetNetworkOpening } from './openingCue';

/**
 * Puts another battle on display: forgets what belonged to the view of the one before, and draws the new one with its
 * whole map. What becomes of the battle before, and whether the new one runs, is for the caller to say.
 */
export function showBattle(page: BattlePage, battle: BattleState): void {
  page.state = battle;
  page.resultPresented = false;
  hideDeploymentCue(page);
  forgetNetworkOpening(page);
  resetBattleView(page);
  resetGuide();
  page.debrief?.reset();
  terrain(page);
  buildFacilities(page);
  // The regiments' controls also mark the last command among its buttons.
  drawCommands(page);
  formationUI(page);
  // Of a battle that is under way this also ends the opening flight.
  fullMap(page);
}
