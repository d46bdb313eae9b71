/*
 * Releases units, shadows and facilities, empties the cache of low models and builds everything
 * again from the current state. Textures survive, since `releaseModel` leaves them alone.
 */
import type { Visible } from '../../page/handles/visible';
import { renderOptions } from '../../page/renderOptions';
import type { BattleState } from '../../records/battleTypes';
import { OrvaneRiVoLowModels } from '../models/lowModels';
import { createUnits } from './buildScene';
import { releaseModel } from './release';
import type { Scene } from './scene';

/** Makes all models anew for another level of detail. Blasts that are under way go on. */
export function rebuildModels(scene: Scene, state: BattleState, observed: Visible): void {
  // Read before the fields are reset: the old units still hand over their events, and the map is
  // set again from these values.
  const { units, groundShadows, mapId, mapObjects } = scene;
  if (groundShadows) releaseModel(groundShadows);
  scene.groundShadows = null;
  units?.dispose();
  OrvaneRiVoLowModels.clear();
  scene.units = createUnits(scene);
  if (units) {
    scene.units.effectEvents = units.effectEvents;
    scene.units.eventCursor = units.eventCursor;
  }
  for (const facility of scene.facilities.values()) releaseModel(facility);
  scene.facilities = new Map();
  scene.mapId = null;
  if (mapId !== null) scene.setMap(mapId, mapObjects);
  scene.updateFacilities(state, observed);
  scene.setSurface(renderOptions().material ?? 'efficient');
  // The render lists can still refer to objects that were just released.
  scene.renderer?.renderLists.dispose();
}
