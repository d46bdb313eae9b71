/*
 * Builds an OrderPlacement on the map shell and then lets three functions alter that same object
 * before handing it out.
 */
import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import { element } from '../../page/pageElements';
import { placementContext } from '../../page/presentation/placementContext';
import type { SeenBattle } from '../../page/seenBattle';

import type { Camera } from '../../view/camera/camera';
import { retainMobileFacing } from './facingPreview';
import { type CommitOrder, OrderPlacement } from './orderPlacement';
import { restorePlacementControls, shrinkPlacementDots } from './placementConfirmation';

/** The overlay in which the page takes orders: always with these changes, made in this order. */
export function orderOverlay(
  camera: Camera,
  getState: () => SeenBattle,
  commit: CommitOrder,
): OrderPlacement {
  const context = placementContext(getState, OrvaneRiVoDesignModel);
  const overlay = new OrderPlacement(element('mapShell'), camera, context, getState, commit);
  shrinkPlacementDots(overlay);
  restorePlacementControls(overlay);
  // It binds the draw and cancel it finds and installs its own around them, so anything that
  // replaces these methods has to come earlier.
  retainMobileFacing(overlay);
  return overlay;
}
