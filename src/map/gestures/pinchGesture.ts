import type { BattlePage } from '../../page/pageState';
import type { Pinch, TouchGeometry } from '../../page/state/gestureState';
import type { Point } from '../../records/battleTypes';
import { wrap } from '../../rules/bearings';
import { distance } from '../../rules/distances';
import { cameraInput, viewChanged } from '../view/cameraOwnership';
import { faceEnemy } from '../view/viewControls';
import { hideTapDisplays, showPanning, TILT } from './movedView';

/** Pixels that two fingers may tremble before the gesture means something. */
const DEAD_ZONE = 6;
const SLIDE_SHARE = 1.35;
/** One of turning and spreading has to be this much clearer than the other. */
const CLEARER = 1.2;
const ZOOM_INTENT = 0.035;
const TURN_INTENT = Math.PI / 36;
/** Degrees of the view per radian of the fingers. */
const TURN = 72 / Math.PI;
/** Share of the finger distance that counts as a zoom while the player lets the camera follow events. */
const FOLLOW_TOLERANCE = 0.01;

export function startPinch(page: BattlePage): void {
  const touch = touchOf(page);
  page.pinch = {
    ...touch,
    mode: null,
    intent: null,
    startDistance: touch.distance,
    startedOverview: page.camera.overview,
    returnedOverview: false,
    rotation: 0,
  };
}

/** One step of two fingers: once a frame, and before the set of pointers changes. */
export function flushPinch(page: BattlePage): void {
  if (page.pinchFrame) cancelAnimationFrame(page.pinchFrame);
  page.pinchFrame = 0;
  const { pinch } = page;
  if (!pinch || page.pointers.size !== 2 || pinch.returnedOverview) return;
  if (globalThis.OrvaneRiVoMobile?.enabled) hideTapDisplays(page);

  const touch = touchOf(page);
  pinch.mode ??= pinchMode(pinch, touch);
  if (!pinch.mode) return;
  if (page.manualEventFollow) {
    if (Math.abs(touch.distance / Math.max(1, pinch.distance) - 1) < FOLLOW_TOLERANCE) return;
    cameraInput(page, 'zoom');
  }
  if (pinch.mode === 'slide') slide(page, pinch, touch);
  else transformView(page, pinch, touch);
  Object.assign(pinch, touch);
  showPanning(true);
  viewChanged(page);
}

function touchGeometry(first: Point, second: Point): TouchGeometry {
  const dx = second.x - first.x;
  const dy = second.y - first.y;
  return {
    dx,
    dy,
    distance: Math.hypot(dx, dy),
    angle: Math.atan2(dy, dx),
    mid: { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 },
  };
}

/** Whether both fingers go the same way, or change how they lie to each other. */
function pinchMode(from: TouchGeometry, to: TouchGeometry): Pinch['mode'] {
  const translation = distance(to.mid, from.mid);
  const deformation = Math.hypot(to.dx - from.dx, to.dy - from.dy) / 2;
  if (translation <= DEAD_ZONE && deformation <= DEAD_ZONE) return null;
  return translation > SLIDE_SHARE * deformation ? 'slide' : 'transform';
}

function slide({ camera }: BattlePage, from: TouchGeometry, to: TouchGeometry): void {
  camera.pan(to.mid.x - from.mid.x, 0);
  camera.setPitch(camera.pitch + TILT * (to.mid.y - from.mid.y));
}

function transformView(page: BattlePage, pinch: Pinch, touch: TouchGeometry): void {
  const { camera, threeDisabled } = page;
  camera.pan(touch.mid.x - pinch.mid.x, touch.mid.y - pinch.mid.y);
  const spread = touch.distance / Math.max(1, pinch.distance);
  const zoom = Math.min(threeDisabled ? 2 : 12, camera.zoom * spread);
  faceEnemy(page, zoom);

  const turn = wrap(touch.angle - pinch.angle);
  pinch.rotation += turn;
  pinch.intent ??= pinchIntent(pinch, touch);
  if (!pinch.startedOverview || pinch.intent === 'zoom') {
    const was3D = camera.is3D;
    camera.entryZoom(zoom, touch.mid, performance.now(), true);
    pinch.returnedOverview = was3D && camera.overview;
  }
  if (pinch.returnedOverview || threeDisabled || camera.entryTilt) return;
  if (!pinch.startedOverview || pinch.intent === 'rotate') {
    // What the fingers turned until their intent was clear, turns the flat map into a 3D view.
    camera.rotate((camera.is3D ? turn : pinch.rotation) * TURN, touch.mid);
    pinch.rotation = 0;
  }
}

function pinchIntent(pinch: Pinch, touch: TouchGeometry): Pinch['intent'] {
  const scale = Math.abs(Math.log(touch.distance / Math.max(1, pinch.startDistance)));
  const rotation = Math.abs(pinch.rotation);
  if (scale >= ZOOM_INTENT && scale > CLEARER * rotation) return 'zoom';
  return rotation >= TURN_INTENT && rotation > CLEARER * scale ? 'rotate' : null;
}

/** The first two pointers; a third means nothing. */
function touchOf(page: BattlePage): TouchGeometry {
  const [first, second] = page.pointers.values();
  return touchGeometry(first, second);
}
