import type { BattlePage } from '../../page/pageState';
import { forgetVisibility } from '../fog/renderVisibility';

// Each layer is drawn anew when what it depends on has changed. Here one says what a layer can't notice by itself.

/** The fog, or who looks out: what is seen decides which units are drawn, too. */
export function fogChanged(page: BattlePage): void {
  page.fogStamp = '';
  forgetVisibility(page);
  unitsChanged(page);
}

/** The look of units, wrecks or notes on the ground. */
export function unitsChanged(page: BattlePage): void {
  const { scene } = page;
  page.overviewFrame = null;
  page.overlayStamp = '';
  if (!scene) return;
  scene.frozenUnitsState = null;
  if (scene.units) scene.units.lastUpdate = null;
}

/** Another battle: badges and regiment controls are built anew as well. */
export function everythingChanged(page: BattlePage): void {
  fogChanged(page);
  page.badgeKey = '';
  page.uiFormationKey = '';
}
