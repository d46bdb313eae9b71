/*
 * Builds a transport plane from simple shapes, measured in its own units about the origin. Parts
 * that never move are joined by colour into two meshes, while the propellers stay separate so that
 * they can turn. The group carries them as a property, and its user sets their angle.
 */
import { BoxGeometry, type BufferGeometry, Group, Mesh, MeshLambertMaterial, SphereGeometry } from 'three';
import { joinParts, plate, turnedBody } from '../sky/aircraftShapes';

export interface TransportPlane extends Group {
  /** They spin about x. */
  propellers: Mesh[];
}

/** [radius, x] */
const FUSELAGE = [
  [4, -66],
  [9, -44],
  [12, -20],
  [12, 23],
  [9, 46],
  [4, 61],
  [0, 67],
] as const;

/**
 * [x, y] around the outline: the front edge sweeps back from 12 at the middle to -4 at the tips.
 */
const WING = [
  [12, 0],
  [-4, 76],
  [-16, 76],
  [-17, 20],
  [-17, -20],
  [-16, -76],
  [-4, -76],
] as const;

const ENGINES = [-53, -27, 27, 53];

/** Four engines, the nose at +x, the wings along y. */
export function makeTransport(): TransportPlane {
  const body = new MeshLambertMaterial({ color: '#a4b0a0' });
  const dark = new MeshLambertMaterial({ color: '#304550' });
  const hull = joinParts(
    [
      turnedBody(FUSELAGE),
      plate(WING, 3).translate(0, 0, 4),
      new BoxGeometry(19, 57, 3).translate(-49, 0, 6),
      new BoxGeometry(23, 3, 30).translate(-48, 0, 17),
      ...ENGINES.map((y) => ellipsoid(18, 5, 6).translate(10, y, 2)),
    ],
    body,
  );
  const details = joinParts(
    [ellipsoid(15, 10, 7).translate(43, 0, 8), new BoxGeometry(3, 13, 12).translate(-55, 0, -3)],
    dark,
  );
  const propellers = ENGINES.map((y) => {
    const propeller = new Mesh(new BoxGeometry(1.4, 2, 25), dark);
    // The front tip of the engine: its middle at 10 plus its half length of 18.
    propeller.position.set(28, y, 2);
    return propeller;
  });
  return Object.assign(new Group(), { propellers }).add(hull, details, ...propellers);
}

function ellipsoid(x: number, y: number, z: number): BufferGeometry {
  // From radius 1, so the three numbers are half lengths.
  return new SphereGeometry(1, 12, 8).scale(x, y, z);
}
