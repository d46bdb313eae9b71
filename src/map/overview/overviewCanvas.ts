/*
 * Decides whether the canvas is out of date and, if so, paints all layers from the ground up.
 * `drawCanvas` compares stamps kept on the page, clears the canvas, sets the battlefield transform
 * and hands one shared frame to the layers. Later layers cover earlier ones, so the order of the
 * calls is the order of depth.
 */
import type { Visible } from '../../page/handles/visible';
import type { BattlePage } from '../../page/pageState';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { drawOverview as drawFlyovers } from '../../view/flyoverDrawing';
import { renderVisibility } from '../fog/renderVisibility';
import { drawFacilities } from '../ground/facilityDrawing';
import { drawOverviewTerrain } from '../ground/overviewRaster';
import { markersShown } from '../signals/markersShown';
import {
  drawArtilleryAreas,
  drawCaptureBars,
  drawContacts,
  drawMapMarkers,
  drawReconDots,
  drawRocketAreas,
  drawStrategicAreas,
} from './annotationDrawing';
import { annotationAlpha, type DrawnFrame, drawnFrame, sceneDrawsUnits } from './drawnFrame';
import {
  drawDefenseGuns,
  drawLabFlashes,
  drawParachutes,
  drawProjectiles,
  drawSparks,
  drawTargetBeams,
  drawTransports,
} from './effectLayers';
import { drawEngineers, drawFallen, drawForces, drawGroundMist, drawWrecks } from './forceLayers';
import { annotationStamp, overviewStamp } from './redrawStamps';

/**
 * Draws all that moves, burns or is noted down on the battlefield, when any of it has changed. In 3D the canvas lies
 * on the ground as a texture.
 */
export function drawCanvas(page: BattlePage, observed?: Visible, cameraChanged = false): void {
  // Leaves before any stamp is touched, so a change made while the page is hidden is still found
  // when it shows again.
  if (document.hidden) return;
  const alpha = annotationAlpha(page);
  if (!isOutdated(page, alpha, cameraChanged)) return;
  if (page.scene) page.scene.actorDirty = true;
  clearCanvas(page);
  // Visibility is worked out just when a drawing is due and the caller has not supplied it.
  drawLayers(page, drawnFrame(page, observed ?? renderVisibility(page), alpha));
}

/**
 * More than a question: it stores the new stamps and on the flat map draws the terrain too.
 * Calling it twice for one drawing would make the second answer false on an unchanged flat map.
 */
function isOutdated(page: BattlePage, alpha: number, cameraChanged: boolean): boolean {
  const { state } = page;
  if (page.camera.is3D) {
    // Forgotten in 3D, so that the first flat drawing afterwards is never skipped.
    page.overviewFrame = null;
  } else {
    const stamp = overviewStamp(page, alpha);
    const last = page.overviewFrame;
    // The state object is compared as well, because another battle could have the same stamp.
    if (!cameraChanged && last?.state === state && last.stamp === stamp) return false;
    page.overviewFrame = { state, stamp };
    drawOverviewTerrain(page);
  }
  // A flat map has passed its test by now. In 3D without the models no stamp holds the drawing
  // back, and each call draws.
  if (!sceneDrawsUnits(page)) {
    page.overlayStamp = '';
    return true;
  }
  const stamp = annotationStamp(page, alpha);
  if (stamp === page.overlayStamp) return false;
  page.overlayStamp = stamp;
  return true;
}

function clearCanvas({ ctx, projection: p, renderSize }: BattlePage): void {
  const { w, h, dpr } = renderSize;
  ctx.setTransform(dpr, 0, 0, dpr, 0, 0);
  // Cleared before the projection is added, since width and height are screen sizes, not field
  // sizes.
  ctx.clearRect(0, 0, w, h);
  ctx.transform(p.a, p.b, p.c, p.d, p.x, p.y);
}

function drawLayers(page: BattlePage, frame: DrawnFrame): void {
  const { camera, ctx, renderOptions, state } = page;
  const flat = !camera.is3D;
  // The flat map always draws units here; in 3D they are drawn until the scene takes them over.
  const units = !sceneDrawsUnits(page);
  const effects = units && renderOptions.effects;

  drawReconDots(page, frame, flat);
  if (flat && markersShown(page)) drawMapMarkers(page);
  drawFacilities(page, frame.observed);
  drawStrategicAreas(page, frame.alpha);
  drawContacts(page);
  drawArtilleryAreas(page, frame);
  drawRocketAreas(page, frame);
  if (units) drawWrecks(page, frame);
  if (effects) drawFallen(page);
  if (units) drawForces(page, frame);
  // Above the forces but below engineers, transports and flyovers, which therefore stay clear of
  // the mist.
  if (flat) drawGroundMist(page);
  if (units) drawEngineers(page, frame);
  drawCaptureBars(page, frame.alpha);
  if (units) drawTransports(page);
  if (flat) drawFlyovers(ctx, state, WIDTH, HEIGHT);
  if (units) drawParachutes(page);
  if (!effects) return;
  drawTargetBeams(page, frame);
  drawDefenseGuns(page, frame);
  drawLabFlashes(page, frame);
  drawProjectiles(page, frame);
  drawSparks(page);
}
