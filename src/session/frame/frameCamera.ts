import { cameraInput } from '../../map/view/cameraOwnership';
import { jumpEvent } from '../../map/view/eventCamera';
import { followEvents } from '../../map/view/eventFollow';
import { redrawView } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { openingPose } from '../../page/presentation/openingTour';
import { autoEventReady, openingAutoDeadline } from '../../profile/tactics/openingEvents';
import { worldTeam } from '../../rules/worldTeam';
import type { CameraPose } from '../../view/camera/cameraTypes';

/** Battle seconds in which the camera still turns to a barracks that blows up. */
const FINALE_FOCUS = 5;

/** The moves that nobody steers, one after the other. `dt` in seconds, `now` in page ms. */
export function moveCamera(page: BattlePage, dt: number, now: number): void {
  focusFinale(page);
  if (page.openingCamera) moveOpening(page, dt);
  if (page.openingAutoAt !== null) followAfterOpening(page);
  if (page.state.phase !== 'running') page.cameraDirector.cancel();
  if (page.cameraDirector.shot) playShot(page, dt, now);
}

/** Once for each barracks that is destroyed: afterwards the view is the player's again. */
function focusFinale(page: BattlePage): void {
  const { finale, isReplay, elapsed, bases } = page.state;
  if (finale?.reason !== 'barracks_destroyed' || finale.complete || isReplay) {
    page.finalBase = null;
    return;
  }
  if (page.finalBase === finale.start || elapsed - finale.start > FINALE_FOCUS) return;
  const base = bases.find(({ id }) => id === finale.baseId);
  if (!base) return;
  page.finalBase = finale.start;
  cameraInput(page, 'gesture');
  page.openingCamera = null;
  lookAt(page, { x: base.x, y: base.y, pitch: 54, yaw: 0, zoom: 2.7, projection: 'perspective' });
}

function moveOpening(page: BattlePage, dt: number): void {
  const { openingCamera: opening, state } = page;
  if (!opening || page.paused || state.phase !== 'running' || state.networkOpening) return;
  opening.elapsed += dt;
  const fromTheEast = worldTeam(state) === 1;
  const pose = openingPose(opening.from, opening.elapsed, fromTheEast, page.threeDisabled);
  lookAt(page, pose);
  if (!pose.done) return;
  page.openingCamera = null;
  page.openingAutoAt = openingAutoDeadline(state.elapsed, page.openingHadInput);
  if (!page.manualEventFollow) followEvents(page, false);
}

function followAfterOpening(page: BattlePage): void {
  const { openingAutoAt, state } = page;
  if (page.paused || state.finale || state.phase !== 'running') return;
  if (!autoEventReady(openingAutoAt, state.elapsed)) return;
  page.openingAutoAt = null;
  followEvents(page, true);
  page.lastEventJump = Number.NEGATIVE_INFINITY;
  jumpEvent(page);
}

function playShot(page: BattlePage, dt: number, now: number): void {
  if (page.paused || page.openingCamera) return;
  const pose = page.cameraDirector.update(dt);
  if (!pose) return;
  // A shot may pass through zooms at which a pose without projection means the whole flat map.
  lookAt(page, page.camera.is3D ? { ...pose, projection: 'perspective' } : pose);
  if (pose.done) page.lastEventJump = now;
}

function lookAt(page: BattlePage, pose: CameraPose): void {
  page.camera.focus(pose, pose.zoom);
  redrawView(page);
}

/** Without a 3D view every pose becomes one of the flat map, before anything is laid out for it. */
export function keepFlat(page: BattlePage): void {
  const { camera } = page;
  if (!page.threeDisabled || !camera.is3D) return;
  camera.focus({ x: camera.x, y: camera.y, projection: 'orthographic' }, Math.min(2, camera.zoom));
  redrawView(page);
}
