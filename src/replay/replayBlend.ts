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

/** The actors of `s`, which shows the first frame, that are still there in the next one. */
export function blendActors(s: BattleState, { frame }: PlacedFrame, next: PlacedFrame): ActorBlend[] {
  const blends: ActorBlend[] = [];
  GROUPS.forEach((group, i) => {
    const rows = new Map(
      next.frame.rows[i].map((row) => [next.chunk.definitions[row[0] as number].id, row] as const),
    );
    s[group].forEach((actor, place) => {
      const to = rows.get(actor.id);
      if (to) blends.push(blendOf(actor, frame.rows[i][place], to));
    });
  });
  return blends;
}

const [X, Y, Z, HEADING] = [1, 2, 3, 4];

function blendOf(actor: Actor, from: ActorRow, to: ActorRow): ActorBlend {
  const turn = distance(from[HEADING], to[HEADING]);
  return {
    actor,
    x: from[X] as number,
    y: from[Y] as number,
    z: from[Z] as number,
    heading: from[HEADING] as number,
    dx: distance(from[X], to[X]),
    dy: distance(from[Y], to[Y]),
    dz: distance(from[Z], to[Z]),
    turn: wrap(turn),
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
