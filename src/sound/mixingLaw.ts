import type { Actor, Point3 } from '../records/battleTypes';
import { clamp } from '../rules/clamp';
import { isNumber } from '../rules/outsideRecord';
import { sound } from '../rules/settings/gameSettings';
import type { Camera } from '../view/camera/camera';
import type { ScreenPoint } from '../view/camera/cameraTypes';
import { type KindMix, mixOf } from './soundKinds';

/** Somebody whom the view shows in close-up. */
export interface Subject {
  actor: Actor;
  level: number;
}

/** From where and how the battle is heard. All but the camera stay the same between two looks at the view. */
export interface Hearing {
  readonly camera: Camera;
  readonly disabledKinds: ReadonlySet<string>;
  /** Null until the first look. */
  readonly listener: Point3 | null;
  readonly view: { readonly global: boolean; readonly gain: number };
  readonly subjects: ReadonlyMap<string, Subject>;
  /** Lower while somebody is seen in close-up. */
  readonly backgroundLevel: number;
  /** 0 while a jet drowns everything. */
  readonly airLevel: number;
}

/** Where a sound comes from; with an `id` it follows that actor. */
export interface SoundPlace {
  x?: number;
  y?: number;
  z?: number;
  id?: string;
}

export interface Mix {
  gain: number;
  /** −1 left, 1 right. */
  pan: number;
}

/** The least that a global sound keeps of its gain while the view shows only a part of the battle. */
const DISTANT_BATTLE_GAIN = clamp(sound.distantBattleGain, 0, 1);
/** How far a sound may lie outside the view and still be heard, in parts of the view. */
const EDGE = 0.2;
const EDGE_GAIN = 0.3;
/** World units up to which a sound keeps its gain, falls to `FAR_GAIN`, and is heard at all. */
const NEAR = 500;
const FAR = 1500;
const SILENT = 1800;
const FAR_GAIN = 0.2;
const WIDEST_PAN = 0.95;

/** How loud a sound of this kind is at this place, and from which side it comes. */
export function mix(hearing: Hearing, kind: string, place: SoundPlace): Mix {
  if (hearing.disabledKinds.has(kind)) return { gain: 0, pan: 0 };
  const row = mixOf(kind);
  if (row.ambient) return { gain: row.gain, pan: 0 };

  const { camera } = hearing;
  const at: Point3 = {
    x: isNumber(place.x) ? place.x : camera.x,
    y: isNumber(place.y) ? place.y : camera.y,
    z: place.z ?? 0,
  };
  const seen = camera.screen(at.x, at.y);
  const pan = clamp(bearing(hearing, at, seen), -1, 1) * WIDEST_PAN;
  return { gain: row.gain * scaleAt(hearing, row, at, seen, place.id), pan: isNumber(pan) ? pan : 0 };
}

function scaleAt(hearing: Hearing, row: KindMix, at: Point3, seen: ScreenPoint, actorId = ''): number {
  const { view, airLevel, backgroundLevel } = hearing;
  if (row.jet) return 1;
  if (row.subject) return (hearing.subjects.get(actorId)?.level ?? 0) * airLevel;
  if (view.global) return row.global ? view.gain * airLevel : 0;
  const ear = hearing.listener ?? { ...hearing.camera, z: 0 };
  const near = nearness(Math.hypot(at.x - ear.x, at.y - ear.y, at.z - ear.z));
  const outside = outsideView(hearing.camera, seen);
  return (row.global ? farReaching(near, outside) : local(near, outside)) * airLevel * backgroundLevel;
}

function farReaching(near: number, outside: number): number {
  const more = Math.max(DISTANT_BATTLE_GAIN, near) - DISTANT_BATTLE_GAIN;
  return DISTANT_BATTLE_GAIN + more * (1 - Math.min(1, outside));
}

function local(near: number, outside: number): number {
  if (outside === 0) return near;
  return outside <= 1 ? EDGE_GAIN * near : 0;
}

function nearness(distance: number): number {
  if (distance <= NEAR) return 1;
  if (distance <= FAR) return 1 - ((distance - NEAR) * (1 - FAR_GAIN)) / (FAR - NEAR);
  return distance <= SILENT ? FAR_GAIN : 0;
}

/** 0 within the view, up to 1 at its edge, more beyond. */
function outsideView({ rect }: Camera, seen: ScreenPoint): number {
  if (!seen.visible) return Number.POSITIVE_INFINITY;
  const x = Math.max(rect.x - seen.x, seen.x - (rect.x + rect.w), 0);
  const y = Math.max(rect.y - seen.y, seen.y - (rect.y + rect.h), 0);
  return Math.max(x / Math.max(1, EDGE * rect.w), y / Math.max(1, EDGE * rect.h));
}

/** From −1 (left) to 1 (right). The flat map has no lens: there the place on the screen decides. */
function bearing({ camera, listener }: Hearing, at: Point3, seen: ScreenPoint): number {
  if (!camera.is3D) {
    const { rect } = camera;
    return (seen.x - (rect.x + rect.w / 2)) / Math.max(1, rect.w / 2);
  }
  const ear = listener ?? camera;
  const [rightX, rightY] = (camera.displayLens ?? camera.lens).matrixWorld.elements;
  const dx = at.x - ear.x;
  const dy = ear.y - at.y;
  return (dx * rightX + dy * rightY) / Math.max(1, Math.hypot(dx, dy));
}
