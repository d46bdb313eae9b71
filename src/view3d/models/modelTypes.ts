import type { Actor, Era, FactionId } from '../../records/battleTypes';
import type { TankDesign } from './tankDesigns';

/** Three colours, as in "#555d49"; the first covers most of a model. */
export type Paint = readonly [string, string, string];

/** Model units; the gun's length and height are those of the drawn barrel. */
export interface TankShape {
  /** Length and width. */
  readonly hull: readonly [number, number];
  /** Length, width and height. */
  readonly turret: readonly [number, number, number];
  /** Road wheels a side. */
  readonly wheels: number;
  readonly skirts: boolean;
  readonly barrel: number;
  readonly gunHeight: number;
}

export type Helmet = 'highcut' | 'm1' | 'rim' | 'dome';

/**
 * How an actor looks. The same look is the same record, so it can be compared by identity; nobody changes it.
 * Whatever is made for a look is kept by its `key`.
 */
export interface Appearance {
  readonly key: string;
  readonly faction: FactionId;
  readonly era: Era;
  /** What the model is built as: "heavy" for every vehicle of 2030. */
  readonly role: string;
  readonly design: TankDesign;
  readonly tank: TankShape;
  readonly paint: Paint;
  /** The player painted it himself. */
  readonly personal: boolean;
  readonly pattern: string;
  /** What a personally painted vehicle wears: "ears", "pennant", "antenna" or "none". */
  readonly accessory: string;
  readonly helmet: Helmet;
  readonly hair: string;
}

/** What an actor's look follows from. */
export interface DrawnActor extends Pick<Actor, 'type'>, Partial<Pick<Actor, LookField>> {
  /** Drawn dark, for a film scene. */
  cinematic?: boolean;
}

type LookField = 'faction' | 'era' | 'role' | 'modernRole' | 'paint' | 'personalPaint';

/** A tile of the atlas, a region of it, a colour, or a look's whole paint. */
export type Tint = number | string | Paint;

/** Unit shapes: boxes and lofted shapes measure 1 along each axis, round ones have the radius 1. */
export type Shape = 'brick' | 'box' | 'sphere' | 'joint' | 'dome' | 'disc' | `proto-${string}`;

/**
 * A unit shape in a model: x forward, y to the side, z up. It is scaled by (sx, sy, sz), turned about z, then about y,
 * then about x, and moved to the centre (x, y, z).
 */
export type PartRow<Cover> = readonly [
  shape: Shape,
  x: number,
  y: number,
  z: number,
  sx: number,
  sy: number,
  sz: number,
  cover: Cover,
  rx?: number,
  ry?: number,
  rz?: number,
];

export type AddPart = (...part: PartRow<Tint | undefined>) => void;

/** Places a cube of a machine's usual block size. */
export type AddBlock = (x: number, y: number, z: number, tint?: Tint) => void;

/** How an actor moves and fires, as its model shows it. */
export interface ActorMotion {
  x: number;
  y: number;
  /** Battle seconds. */
  time: number;
  /** Of the gait, in radians; grows with the way. */
  phase: number;
  /** World units a second. */
  speed: number;
  /** 0 to 1. */
  recoil: number;
}
