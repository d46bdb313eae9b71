import type { Actor, Point3 } from '../records/battleTypes';
import { heightAt } from '../rules/battlefield/groundHeight';
import { clamp } from '../rules/clamp';
import type { Camera } from '../view/camera/camera';
import type { ViewRect } from '../view/camera/cameraTypes';
import type { Projector } from '../view/camera/lens';
import type { Subject } from './mixingLaw';

/** What the view says about what can be heard. */
export interface ViewAnalysis {
  listener: Point3;
  view: { global: boolean; gain: number };
  /** Who fills a good part of the view. */
  subjects: Map<string, Subject>;
  /** Who fills most of it. */
  subject: Actor | null;
  backgroundLevel: number;
}

const FLAT_GAIN = 0.2;
/** Added in 3D when the lens is close to what it looks at. */
const CLOSE_GAIN = 0.2;
const REACH = 6000;
/** Part of the view that a subject fills at least, and at its full level. */
const SUBJECT_SHARE = 0.08;
const FULL_SHARE = 0.28;
/** Around a subject the battle steps back. */
const BACKGROUND_LEVEL = 0.3;
/** From so many of all visible units in the picture on, it shows the whole battle. */
const WHOLE_BATTLE = 0.8;
const FLYING_HEIGHT = 90;
const LARGEST_RADIUS = 90;

/** The flat map hears everything from the middle of the view; a lens hears from its own place. */
export function analyseView(camera: Camera, actors: Iterable<Actor>): ViewAnalysis {
  if (!camera.is3D) return flatView(camera);
  const project = camera.projector();
  const { rect } = camera;
  const subjects = new Map<string, Subject>();
  let subject: Actor | null = null;
  let largest = 0;
  let visible = 0;
  let inFrame = 0;
  for (const a of actors) {
    if (!a.alive || a.airborne || (a.team !== 0 && !a.known)) continue;
    visible++;
    const { x, y, visible: ahead } = project(a.x, a.y, 0, a.z);
    if (!ahead || !isInside(rect, x, y)) continue;
    inFrame++;
    const share = shareOfView(project, rect, a);
    if (share < SUBJECT_SHARE) continue;
    const level = 0.7 + 0.3 * clamp((share - SUBJECT_SHARE) / (FULL_SHARE - SUBJECT_SHARE), 0, 1);
    subjects.set(a.id, { actor: a, level });
    if (share <= largest) continue;
    largest = share;
    subject = a;
  }

  const { x, y, z } = (camera.displayLens ?? camera.lens).position;
  const listener = { x, y: -y, z };
  const away = Math.hypot(listener.x - camera.x, listener.y - camera.y, z);
  return {
    listener,
    view: {
      global: !subject && visible > 0 && inFrame >= WHOLE_BATTLE * visible,
      gain: FLAT_GAIN + CLOSE_GAIN * clamp(1 - away / REACH, 0, 1),
    },
    subjects,
    subject,
    backgroundLevel: subject ? BACKGROUND_LEVEL : 1,
  };
}

function flatView({ x, y }: Camera): ViewAnalysis {
  return {
    listener: { x, y, z: 0 },
    view: { global: true, gain: FLAT_GAIN },
    subjects: new Map(),
    subject: null,
    backgroundLevel: 1,
  };
}

function isInside({ x, y, w, h }: ViewRect, px: number, py: number): boolean {
  return px >= x && px <= x + w && py >= y && py <= y + h;
}

/** Which part of the view the box around an actor covers; 0 for those who are too far away to matter. */
function shareOfView(project: Projector, rect: ViewRect, a: Actor): number {
  const altitude = a.flying ? FLYING_HEIGHT : 0;
  const middle = (a.z ?? heightAt(a.x, a.y)) + altitude + 12;
  if (project.couldCover?.(a.x, a.y, middle, LARGEST_RADIUS, SUBJECT_SHARE) === false) return 0;

  const vehicle = a.type === 'vehicle';
  const radius = vehicle ? 18 : a.modernRole ? 12 : 6;
  const top = altitude + (vehicle ? 22 : 14);
  let left = Number.POSITIVE_INFINITY;
  let upper = Number.POSITIVE_INFINITY;
  let right = Number.NEGATIVE_INFINITY;
  let lower = Number.NEGATIVE_INFINITY;
  for (let corner = 0; corner < 8; corner++) {
    const x = a.x + (corner & 1 ? radius : -radius);
    const y = a.y + (corner & 2 ? radius : -radius);
    const seen = project(x, y, corner & 4 ? top : altitude);
    left = Math.min(left, seen.x);
    right = Math.max(right, seen.x);
    upper = Math.min(upper, seen.y);
    lower = Math.max(lower, seen.y);
  }
  const width = Math.min(right, rect.x + rect.w) - Math.max(left, rect.x);
  const height = Math.min(lower, rect.y + rect.h) - Math.max(upper, rect.y);
  return (Math.max(0, width) * Math.max(0, height)) / Math.max(1, rect.w * rect.h);
}
