/*
 * Assembles jets from simple solids, with the airframe chosen by shape and the colours by era. A
 * jet is a group of four meshes: airframe, canopy, nozzles and flames. Each call creates new
 * geometries and materials, so that one jet can fade or be disposed of without touching another.
 * The shadow is a separate flat mesh, which does not turn with the group.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  DoubleSide,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  ShapeGeometry,
  SphereGeometry,
} from 'three';
import type { JetShape } from '../../ai/flyovers/fleet';
import type { Era } from '../../records/battleTypes';
import { JET_OUTLINE } from '../../view/flyoverDrawing';
import { flatOutline, joinParts, plate, turnedBody } from './aircraftShapes';

interface Airframe {
  wing: keyof typeof WINGS;
  /** A small wing in front of the large one, in place of a tailplane. */
  foreplane?: true;
  /** Two engines, and two fins that lean towards each other. */
  twin?: true;
}

const AIRFRAMES: Readonly<Record<JetShape, Airframe>> = {
  delta: { wing: 'delta' },
  swept: { wing: 'swept' },
  twin: { wing: 'swept', twin: true },
  canard: { wing: 'swept', foreplane: true, twin: true },
  stealth: { wing: 'stealth', twin: true },
};

/**
 * Outlines as [x, y] points in order around the edge, mirrored about y = 0. The delta runs from
 * its tip at x = 27 back to corners 66 out on either side.
 */
const WINGS = {
  delta: [
    [27, 0],
    [-42, 66],
    [-42, -66],
  ],
  stealth: [
    [28, 0],
    [-19, 68],
    [-48, 56],
    [-25, 0],
    [-48, -56],
    [-19, -68],
  ],
  swept: [
    [12, 0],
    [-30, 65],
    [-49, 59],
    [-21, 0],
    [-49, -59],
    [-30, -65],
  ],
} as const;

/** [radius, x] */
const FUSELAGE = [
  [5, -58],
  [8, -38],
  [9, -12],
  [8, 12],
  [6, 31],
  [3, 48],
  [0, 60],
] as const;

/**
 * The exhaust colour goes to an unlit material, so the flames look equally bright in any light.
 */
const PAINT: Readonly<Record<Era, { body: string; exhaust: string }>> = {
  1970: { body: '#b5c1b7', exhaust: '#ffc087' },
  2030: { body: '#929eaa', exhaust: '#9ddcff' },
};

/** How dark the shadow of a jet in level flight is. */
export const SHADOW_OPACITY = 0.22;

/** The nose at +x, the wings along y. */
export function makeJet(shape: JetShape, era: Era): Group {
  const { wing, foreplane, twin } = AIRFRAMES[shape];
  const { body, exhaust } = PAINT[era];
  // Sideways places of the engines; each entry yields one nozzle and one flame.
  const engines = twin ? [-7, 7] : [0];
  const jet = new Group();
  jet.add(
    joinParts(
      [
        turnedBody(FUSELAGE),
        plate(WINGS[wing], 3),
        foreplane ? box(16, 45, 3, 28, 0, 0) : box(21, 50, 3, -43, 0, 5),
        ...(twin ? [leaningFin(1), leaningFin(-1)] : [box(24, 3, 22, -42, 0, 11)]),
      ],
      painted(body),
    ),
    new Mesh(canopy(), painted('#304f64')),
    joinParts(engines.map(nozzle), painted('#323d44')),
    joinParts(
      engines.map(flame),
      new MeshBasicMaterial({ color: exhaust, transparent: true, depthWrite: false }),
    ),
  );
  return jet;
}

/**
 * Lies in the xy plane facing +z, ready to be turned onto a slope. The material is not shared,
 * since each shadow gets its own opacity.
 */
export function makeJetShadow(): Mesh<ShapeGeometry, MeshBasicMaterial> {
  const material = new MeshBasicMaterial({
    color: '#202a2a',
    transparent: true,
    opacity: SHADOW_OPACITY,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  });
  return new Mesh(new ShapeGeometry(flatOutline(JET_OUTLINE)), material);
}

function painted(color: string): MeshLambertMaterial {
  // Transparent from the start, because otherwise a lower opacity would have no effect when the
  // jet fades.
  return new MeshLambertMaterial({ color, transparent: true });
}

function box(length: number, width: number, height: number, x: number, y: number, z: number): BufferGeometry {
  // Built around the origin and then moved, so x, y and z name the centre of the box.
  return new BoxGeometry(length, width, height).translate(x, y, z);
}

/** `side` 1 or −1, seen along y. */
function leaningFin(side: number): BufferGeometry {
  // Turned about its own centre before it is moved. For side 1 the top shifts about 3 units
  // towards the middle, and for side -1 it mirrors that.
  return new BoxGeometry(23, 3, 20).rotateX(0.3 * side).translate(-39, 12 * side, 12);
}

function canopy(): BufferGeometry {
  // The sphere becomes an ellipsoid with half-axes 16, 5.6 and 5.2, reaching from x = 7 to 39.
  return new SphereGeometry(8, 8, 6).scale(2, 0.7, 0.65).translate(23, 0, 8);
}

function nozzle(y: number): BufferGeometry {
  // The quarter turn lays the cylinder along x with its wider end forward; it spans x = -56 to
  // -42.
  return new CylinderGeometry(5, 4, 14, 10).rotateZ(-Math.PI / 2).translate(-49, y, -1);
}

function flame(y: number): BufferGeometry {
  // Turned the other way from the nozzle, so the tip points backwards. Its base at x = -55 sits 1
  // unit inside the nozzle.
  return new ConeGeometry(4, 28, 10).rotateZ(Math.PI / 2).translate(-69, y, -1);
}
