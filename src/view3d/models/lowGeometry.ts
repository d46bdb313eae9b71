/*
 * Builds the geometries of actors and wrecks once and shares them. A request looks in `models`
 * first; on a miss, `assemble` runs a builder that places unit shapes, which come from `shapes`,
 * and marks their corners with atlas tiles. Builders that name colours have these turned into
 * tiles on the way, while figures and wrecks hand theirs on unchanged. Both stores keep what they
 * hold until `releaseGeometries` disposes of it.
 */
import type { BufferGeometry } from 'three';
import type { WreckKind } from '../../view/wreckKind';
import { buildDeckAccessory } from './accessories';
import { buildActor } from './actorModels';
import { assemble } from './assembly';
import { ATLAS_CORNER, CASING_TILE, GLASS_TILE } from './atlasMapping';
import { figureParts } from './figureParts';
import { lowShape } from './lowShapes';
import { MACHINE_COLORS } from './machineParts';
import { type ModelStore, releaseAll, shared } from './modelStore';
import type { AddPart, Appearance, Shape, Tint } from './modelTypes';
import { placeParts } from './partRows';
import { build } from './prototypeModels';
import { wreckParts } from './wreckModels';

const shapes: ModelStore<BufferGeometry> = new Map();
const models: ModelStore<BufferGeometry> = new Map();

/** The shared model of a kind and a look; `distant` leaves out what nobody sees from afar. */
export function geometry(kind: string, look: Appearance, distant = false): BufferGeometry {
  return shared(models, `${kind}-${look.key}${distant ? '-far' : ''}`, () => {
    // The weapon is shortened before it is stored, so a second request can't scale it again.
    const made = assemble(shapeOf, ATLAS_CORNER, (part) => buildModel(kind, look, part, distant));
    // Soldiers hold their weapons close.
    return kind === 'weapon' ? shortened(made) : made;
  });
}

export function wreckGeometry(kind: WreckKind): BufferGeometry {
  return shared(models, `wreck-${kind}`, () =>
    assemble(shapeOf, ATLAS_CORNER, (part) => placeParts(wreckParts(kind), part, asIs)),
  );
}

export function releaseGeometries(): void {
  releaseAll(models);
  releaseAll(shapes);
}

function shapeOf(shape: Shape): BufferGeometry {
  return shared(shapes, shape, () => lowShape(shape));
}

function buildModel(kind: string, look: Appearance, part: AddPart, distant: boolean): void {
  // What is worn on deck goes in before the kind is matched, so it is added whichever builder
  // makes the rest.
  buildDeckAccessory(
    kind,
    look,
    covered(part, () => CASING_TILE),
  );
  if (build(kind, look, part, true, distant)) return;
  const figure = figureParts(kind);
  if (figure) placeParts(figure, part, asIs);
  else buildActor(kind, look, covered(part, tileOfColor), distant);
}

/** Places parts whose builder names colours. */
function covered(part: AddPart, tileOf: (tint: Tint | undefined) => number): AddPart {
  return (shape, x, y, z, sx, sy, sz, tint, rx, ry, rz) =>
    part(shape, x, y, z, sx, sy, sz, tileOf(tint), rx, ry, rz);
}

const METAL_TILE = 13;

/**
 * Strict comparison: a whole paint is an array and matches no case, so it falls to the casing like
 * other unlisted tints.
 */
function tileOfColor(tint: Tint | undefined): number {
  switch (tint) {
    case MACHINE_COLORS.glass:
    case MACHINE_COLORS.lamp:
      return GLASS_TILE;
    case MACHINE_COLORS.dark:
    case MACHINE_COLORS.metal:
      return METAL_TILE;
    default:
      return CASING_TILE;
  }
}

function asIs(tint: Tint): Tint {
  return tint;
}

function shortened(made: BufferGeometry): BufferGeometry {
  // Scales the geometry in place about x = 0: a muzzle at x = 10 ends at 7.2.
  made.scale(0.72, 1, 1);
  made.computeBoundingSphere();
  return made;
}
