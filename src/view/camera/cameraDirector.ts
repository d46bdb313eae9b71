import type { Point } from '../../records/battleTypes';
import { wrapDegrees } from '../../rules/bearings';
import { clamp } from '../../rules/clamp';
import type { CameraPose, CameraSnapshot } from './cameraTypes';

/** The event camera's shots, in the order in which they follow each other. */
export const MODES = ['push', 'pull', 'pan', 'track', 'orbit', 'rise', 'descend'] as const;

export type ShotMode = (typeof MODES)[number];

interface ShotEnd {
  x: number;
  y: number;
  zoom: number;
  pitch: number;
  yaw: number;
}

export interface Shot {
  mode: ShotMode;
  from: CameraSnapshot;
  end: ShotEnd;
  /** Seconds played. */
  time: number;
  duration: number;
  /** How far the flight bows to the side, in world units. */
  arc: number;
  width: number;
  height: number;
}

export interface ShotOptions {
  width: number;
  height: number;
  reducedMotion?: boolean;
  /** Where a shot that starts at the whole map looks in the end, in degrees. */
  heading?: number;
}

interface Movement {
  zoom?: (from: number) => number;
  /** Degrees, to the side whose turn it is. */
  turn?: number;
  pitch?: (base: number) => number;
  bows?: boolean;
}

const MOVEMENTS: Record<ShotMode, Movement> = {
  push: { zoom: (from) => clamp(from * 1.3, 4.5, 8) },
  pull: { zoom: (from) => clamp(from / 1.3, 2.6, 6) },
  pan: { turn: 24 },
  track: { bows: true },
  orbit: { turn: 62, bows: true },
  rise: { pitch: (base) => clamp(base + 22, 32, 65) },
  descend: { pitch: (base) => clamp(base - 22, 10, 43) },
};

/** A frame moves a shot by no more than this, however long the frame was. */
const LONGEST_FRAME = 0.1;

/** Plans and plays the flights of the event camera, from a snapshot to a point where something happens. */
export class Director {
  /** Shots since the last reset. */
  sequence = 0;
  shot: Shot | null = null;

  reset(): void {
    this.sequence = 0;
    this.cancel();
  }

  cancel(): void {
    this.shot = null;
  }

  /** False when a value is no number; the running shot then goes on. */
  start(from: CameraSnapshot, target: Point, options: ShotOptions): boolean {
    const { width, height } = options;
    if (
      ![from.x, from.y, from.zoom, from.pitch, from.yaw, target.x, target.y, width, height].every(
        Number.isFinite,
      )
    ) {
      return false;
    }
    const mode = MODES[this.sequence % MODES.length];
    const side = Math.floor(this.sequence / MODES.length) % 2 === 0 ? 1 : -1;
    this.sequence++;

    const movement = options.reducedMotion ? {} : MOVEMENTS[mode];
    const end = shotEnd(from, target, options, movement, side);
    const distance = Math.hypot(end.x - from.x, end.y - from.y);
    this.shot = {
      mode,
      from: { ...from },
      end,
      time: 0,
      duration: clamp(3.2 + distance / 1800, 3.2, 5.6),
      arc: movement.bows ? side * Math.min(200, 65 + 0.08 * distance) : 0,
      width,
      height,
    };
    return true;
  }

  /** Goes on by `dt` seconds and answers the view to show; null without a shot. */
  update(dt: number): (ShotEnd & Pick<CameraPose, 'done'>) | null {
    const { shot } = this;
    if (!shot) return null;
    shot.time = Math.min(shot.duration, shot.time + (Number.isFinite(dt) ? clamp(dt, 0, LONGEST_FRAME) : 0));
    if (shot.time < shot.duration) return { ...poseAt(shot), done: false };
    this.shot = null;
    return { ...shot.end, done: true };
  }

  snapshot(): { mode: ShotMode; progress: number; duration: number; target: Point } | null {
    const { shot } = this;
    if (!shot) return null;
    const { mode, time, duration, end } = shot;
    return { mode, progress: time / duration, duration, target: { x: end.x, y: end.y } };
  }
}

function shotEnd(
  from: CameraSnapshot,
  target: Point,
  { width, height, heading = -90 }: ShotOptions,
  { zoom, turn = 0, pitch }: Movement,
  side: number,
): ShotEnd {
  const fromWholeMap = from.zoom === 1;
  const basePitch = clamp(fromWholeMap ? 28 : from.pitch, 10, 65);
  const yaw = (fromWholeMap ? heading : from.yaw) + side * turn;
  return {
    x: clamp(target.x, 0, width),
    y: clamp(target.y, 0, height),
    zoom: zoom ? zoom(from.zoom) : clamp(from.zoom, 3.5, 7),
    pitch: pitch ? pitch(basePitch) : basePitch,
    yaw: from.yaw + wrapDegrees(yaw - from.yaw),
  };
}

function poseAt({ from, end, time, duration, arc, width, height }: Shot): ShotEnd {
  const e = ease(time / duration);
  // Zero at both ends, and with zero slope there: the flight neither starts nor ends sideways.
  const bow = Math.sin(Math.PI * e) ** 2 * arc;
  const aside = Math.atan2(end.y - from.y, end.x - from.x) + Math.PI / 2;
  return {
    x: clamp(from.x + (end.x - from.x) * e + Math.cos(aside) * bow, 0, width),
    y: clamp(from.y + (end.y - from.y) * e + Math.sin(aside) * bow, 0, height),
    zoom: Math.exp(Math.log(from.zoom) + (Math.log(end.zoom) - Math.log(from.zoom)) * e),
    pitch: from.pitch + (end.pitch - from.pitch) * e,
    yaw: from.yaw + (end.yaw - from.yaw) * e,
  };
}

function ease(t: number): number {
  return t ** 3 * (10 + t * (-15 + 6 * t));
}
