import type { Point } from '../../records/battleTypes';
import type { Camera } from './camera';

// How one zoom joins the two views: the overview goes from 1 to 2, then the 3D view takes over from straight above
// and leans down while it comes closer. At both borders the zoom stops first; only a new gesture passes them.

export const MIN_3D_ZOOM = 0.6;
const MAX_ZOOM = 12;
const OVERVIEW_STOP = 2;
/** A double tap needs no stop: it lifts the overview into 3D on its way. */
const TAP_PROMOTION = 1.3;
const TAP_SECONDS = 0.6;
/** Wheel steps that follow each other this closely are one gesture. */
const GESTURE_GAP = 220;

export interface ZoomGesture {
  /** Page time in ms of the last step. */
  last: number;
  direction: number;
  stopped: boolean;
}

export interface TapAnimation {
  from: number;
  to: number;
  /** Page time in ms. */
  started: number;
  anchor: Point;
  flatOnly: boolean;
}

interface TiltStop {
  zoom: number;
  yaw: number;
  pitch: number;
}

const ENTRY_TILT: readonly TiltStop[] = [
  { zoom: 2, yaw: 0, pitch: 90 },
  { zoom: 4, yaw: 0, pitch: 90 },
  { zoom: 6, yaw: -60, pitch: 20 },
  { zoom: 8, yaw: -65, pitch: 15 },
  { zoom: 12, yaw: -90, pitch: 8 },
];

export function stepZoom(camera: Camera, wanted: number, anchor?: Point): void {
  camera.tapAnimation = null;
  const held = camera.pointUnder(anchor);
  let value = wanted;
  if (camera.overview && value >= OVERVIEW_STOP && camera.zoom < OVERVIEW_STOP) {
    value = OVERVIEW_STOP;
  } else if (camera.overview && value > OVERVIEW_STOP) {
    enterFromAbove(camera);
    value = OVERVIEW_STOP;
  } else if (camera.is3D && value < camera.zoom && value <= MIN_3D_ZOOM) {
    if (camera.minimumStopped) {
      camera.reset();
      return;
    }
    value = MIN_3D_ZOOM;
    camera.minimumStopped = true;
  } else if (value > camera.zoom) {
    camera.minimumStopped = false;
  }

  if (value < camera.zoom) camera.entryTilt = false;
  camera.zoom = clampZoom(value, camera.is3D);
  if (camera.overview && camera.zoom === 1) {
    camera.reset();
    return;
  }
  if (camera.is3D && camera.entryTilt) camera.applyEntryTilt(camera.zoom);
  camera.holdUnder(anchor, held);
}

export function gestureZoom(
  camera: Camera,
  value: number,
  anchor: Point | undefined,
  now: number,
  continuous: boolean,
): void {
  const direction = Math.sign(value - camera.zoom);
  if (direction === 0) return;
  const running = camera.zoomGesture;
  if (running && running.direction === direction && (continuous || now - running.last <= GESTURE_GAP)) {
    running.last = now;
    if (running.stopped) return;
  } else {
    camera.zoomGesture = { last: now, direction, stopped: false };
  }

  const wasOverview = camera.overview;
  camera.setZoom(value, anchor);
  if (!camera.zoomGesture || camera.overview !== wasOverview) return;
  camera.zoomGesture.stopped = wasOverview
    ? camera.zoom === OVERVIEW_STOP && direction > 0
    : camera.zoom === MIN_3D_ZOOM && direction < 0;
}

export function startTapZoom(camera: Camera, anchor: Point, now: number, flatOnly: boolean): void {
  const farthest = flatOnly ? OVERVIEW_STOP : MAX_ZOOM;
  const to = Math.min(farthest, camera.zoom * 1.5);
  camera.tapAnimation = { from: camera.zoom, to, started: now, anchor, flatOnly };
}

export function advanceTapZoom(camera: Camera, now: number): boolean {
  const tap = camera.tapAnimation;
  if (!tap) return false;
  const t = Math.min(1, Math.max(0, (now - tap.started) / (TAP_SECONDS * 1000)));
  const value = tap.from + ((tap.to - tap.from) * settling(t)) / settling(1);
  camera.applyTapZoom(value, tap.anchor, tap.flatOnly);
  if (t === 1) camera.tapAnimation = null;
  return true;
}

export function stepTapZoom(camera: Camera, value: number, anchor: Point, flatOnly: boolean): void {
  const held = camera.pointUnder(anchor);
  if (camera.overview && !flatOnly && value >= TAP_PROMOTION) enterFromAbove(camera);
  camera.zoom = value;
  if (camera.is3D && camera.entryTilt) camera.applyEntryTilt(value);
  camera.holdUnder(anchor, held);
}

/** The heading and pitch, in degrees, with which a 3D view entered by zooming in looks down at this zoom. */
export function entryTiltAt(zoom: number): { yaw: number; pitch: number } {
  let upper = 1;
  while (upper < ENTRY_TILT.length - 1 && zoom > ENTRY_TILT[upper].zoom) upper++;
  const from = ENTRY_TILT[upper - 1];
  const to = ENTRY_TILT[upper];
  const raw = Math.min(1, Math.max(0, (zoom - from.zoom) / (to.zoom - from.zoom)));
  const t = raw * raw * (3 - 2 * raw);
  return {
    yaw: (from.yaw + (to.yaw - from.yaw) * t + 360) % 360,
    pitch: from.pitch + (to.pitch - from.pitch) * t,
  };
}

export function clampZoom(value: number, in3D: boolean): number {
  return Math.min(MAX_ZOOM, Math.max(in3D ? MIN_3D_ZOOM : 1, value));
}

function enterFromAbove(camera: Camera): void {
  camera.overview = false;
  camera.yaw = 0;
  camera.detailPitch = 90;
  camera.entryTilt = true;
  camera.minimumStopped = false;
}

/** Critically damped: quick at first, without overshoot. */
function settling(t: number): number {
  return 1 - (1 + 6 * t) * Math.exp(-6 * t);
}
