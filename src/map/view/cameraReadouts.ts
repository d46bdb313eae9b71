/*
 * Brings the texts, buttons, slider and mini map in line with the present camera. Data flows one
 * way, from the camera to the page: nothing here moves the view. Angles are rounded once at the
 * start, so that the readouts, the slider and its spoken text agree.
 */
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { disable, setAttr, setText } from '../../page/writeChanges';
import { heightAt } from '../../rules/battlefield/groundHeight';

/** Buttons that turn the view: the flat map always faces north. */
const TURNS = ['rotateLeft', 'rotateRight', 'resetHeading'];

/** Shows where the camera looks, and which of its controls can do something. */
export function cameraReadouts(page: BattlePage): void {
  const { camera, threeDisabled } = page;
  const pitch = Math.round(camera.pitch);
  const yaw = Math.round(camera.yaw);

  setAttr(element('miniViewport', SVGPolygonElement), 'points', seenGround(page));
  setText(element('lensMetrics'), `${camera.focalLength}mm · ${pitch}° · ${camera.zoom.toFixed(1)}×`);
  setText(element('headingMetrics'), `朝向 ${yaw}°`);
  setText(element('heightMetrics'), camera.overview ? '全图顶视' : `离地 ${heightAboveGround(page)}`);
  const view = camera.overview ? '全图顶视' : `40mm · ${pitch}°`;
  setAttr(element('map', SVGSVGElement), 'aria-label', `${view}战场`);

  disable(element('zoomIn', HTMLButtonElement), camera.zoom >= 12);
  // Zooming out stays possible at zoom 1 as long as the overview has not been reached.
  disable(element('zoomOut', HTMLButtonElement), camera.overview && camera.zoom <= 1);
  for (const id of TURNS) disable(element(id, HTMLButtonElement), threeDisabled);
  setAttr(element('resetHeading'), 'title', `恢复地图原始朝向 · 当前 ${yaw}°`);

  element('mapShell').classList.toggle('flat-only', threeDisabled);
  const slider = element('cameraPitch', HTMLInputElement);
  disable(slider, threeDisabled);
  const value = String(pitch);
  // Compared as text, because a slider holds its value as a string; a pitch of 47.6 is written as
  // "48" once and then left alone.
  if (slider.value !== value) slider.value = value;
  setAttr(slider, 'aria-valuetext', `${pitch}度`);
  setText(element('pitchValue'), `${pitch}°`);
}

/** The corners of the view on the mini map; nothing when one lies above the horizon. */
function seenGround({ camera }: BattlePage): string {
  const { x, y, w, h } = camera.rect;
  // In order around the edge, since the polygon joins them as they come; another order would make
  // it cross itself.
  const corners = [
    camera.worldAtFocus(x, y),
    camera.worldAtFocus(x + w, y),
    camera.worldAtFocus(x + w, y + h),
    camera.worldAtFocus(x, y + h),
  ];
  return corners.every((corner) => corner !== null)
    ? corners.map((corner) => `${corner.x},${corner.y}`).join(' ')
    : '';
}

function heightAboveGround({ camera }: BattlePage): number {
  // Called for its effect, not its result: it has to come before the position of the drawn lens is
  // read.
  camera.matrix();
  // The y axis of the lens runs against that of the map: a lens at y = -300 stands over map y 300.
  const { x, y, z } = camera.drawnLens.position;
  return Math.round(z - heightAt(x, -y));
}
