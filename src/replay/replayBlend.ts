import type { Actor, BattleState } from '../records/battleTypes';
import { wrap, wrapDegrees } from '../rules/bearings';
import type { RecordedCamera } from '../view/camera/cameraTypes';
import { type ActorRow, GROUPS, type RecordingChunk, type RecordingFrame } from './recordingTypes';

/** Where an actor stands at a sample, and how far it gets until the next one. */
export interface ActorBlend {
  actor: Actor;
  x: number;
  y: number;
  z: number;
  heading: number;
  dx: number;
  dy: number;
  dz: number;
  turn: number;
}

/** A frame with the chunk that defines its actors. */
export interface PlacedFrame {
  chunk: RecordingChunk;
  frame: RecordingFrame;
}

/** Where an actor stands, as a sample tells it. */
type Place = Readonly<Record<'x' | 'y' | 'z' | 'heading', unknown>>;

/** The actors of `s`, which shows one frame, that are still there in the next one. */
export function blendActors(s: BattleState, { chunk, frame }: PlacedFrame): ActorBlend[] {
  const blends: ActorBlend[] = [];
  GROUPS.forEach((group, i) => {
    const rows = new Map(frame.rows[i].map((row) => [chunk.definitions[row[0] as number].id, row] as const));
    for (const actor of s[group]) {
      const row = rows.get(actor.id);
      if (row) blends.push(blendOf(actor, placeOf(row)));
    }
  });
  // Engineers on their way to a laboratory stand in no list.
  const labs = (frame.shell.research ?? []) as BattleState['research'];
  for (const { engineer } of s.research) {
    const next = engineer && labs.find((lab) => lab.engineer?.id === engineer.id);
    if (next) blends.push(blendOf(engineer, next.engineer));
  }
  return blends;
}

function placeOf([, x, y, z, heading]: ActorRow): Place {
  return { x, y, z, heading };
}

function blendOf(actor: Actor, to: Place): ActorBlend {
  const { x, y, z, heading } = actor;
  return {
    actor,
    x,
    y,
    z: z as number,
    heading,
    dx: distance(x, to.x),
    dy: distance(y, to.y),
    dz: distance(z, to.z),
    turn: wrap(distance(heading, to.heading)),
  };
}

/** Puts everybody where he is when the share `alpha` of the time to the next sample has passed. */
export function moveActors(blends: readonly ActorBlend[], alpha: number): void {
  for (const { actor, x, y, z, heading, dx, dy, dz, turn } of blends) {
    actor.x = x + alpha * dx;
    actor.y = y + alpha * dy;
    if (dz !== 0) actor.z = z + alpha * dz;
    if (turn !== 0) actor.heading = heading + alpha * turn;
  }
}

const STRAIGHT = ['x', 'y', 'zoom', 'pitch', 'focalLength'] as const;

export function blendCamera(from: RecordedCamera, to: RecordedCamera, alpha: number): RecordedCamera {
  const camera = { ...from };
  for (const field of STRAIGHT) {
    const way = distance(from[field], to[field]);
    if (way !== 0) camera[field] = (from[field] as number) + alpha * way;
  }
  camera.yaw = from.yaw + alpha * wrapDegrees(distance(from.yaw, to.yaw));
  return camera;
}

/** Zero where one of both is no number: it then stays as it is. */
function distance(from: unknown, to: unknown): number {
  return Number.isFinite(from) && Number.isFinite(to) ? (to as number) - (from as number) : 0;
}
