import { BufferGeometry, Float32BufferAttribute, Vector3 } from 'three';
import { isTankDesign, SILHOUETTES, type Silhouette } from './tankDesigns';

type Corner = readonly [x: number, y: number];

/** One layer of a lofted shape. All layers of a shape have the same number of corners, counter-clockwise. */
export interface Ring {
  /** From -0.5 to 0.5. */
  readonly z: number;
  readonly outline: readonly Corner[];
}

const PREFIX = 'proto-';

const shapes = new Map<string, readonly Ring[] | null>();

/** The layers of a hull, a track, a wheel or a tank's turret from bottom to top; null for every other name. */
export function rings(name: string): readonly Ring[] | null {
  if (!name.startsWith(PREFIX)) return null;
  let layers = shapes.get(name);
  if (layers === undefined) {
    layers = loft(name.slice(PREFIX.length));
    shapes.set(name, layers);
  }
  return layers;
}

function loft(name: string): readonly Ring[] | null {
  if (name === 'wheel') return [-0.5, 0.5].map((z) => ({ z, outline: around(8) }));
  if (name === 'hull') return tapered(HULL);
  if (name === 'track') return tapered(TRACK);
  if (!isTankDesign(name)) return null;
  const silhouette = SILHOUETTES[name];
  return silhouette.family.endsWith('Cast') ? castTurret(silhouette) : weldedTurret(silhouette);
}

// biome-ignore format: one footprint a row
const HULL: readonly Corner[] = [
  [-0.5, -0.42], [-0.42, -0.5], [0.28, -0.5], [0.5, -0.32], [0.5, 0.32], [0.28, 0.5], [-0.42, 0.5], [-0.5, 0.42],
];
/** The belt seen from its side. */
// biome-ignore format: one footprint a row
const TRACK: readonly Corner[] = [
  [-0.5, -0.28], [-0.42, -0.5], [0.4, -0.5], [0.5, -0.2], [0.5, 0.2], [0.4, 0.5], [-0.42, 0.5], [-0.5, 0.28],
];

function tapered(footprint: readonly Corner[]): Ring[] {
  return [
    { z: -0.5, outline: footprint.map(([x, y]) => [0.92 * x, y]) },
    { z: 0.08, outline: footprint },
    { z: 0.5, outline: footprint.map(([x, y]) => [0.86 * x - 0.03, 0.86 * y]) },
  ];
}

function castTurret({ nose, roof }: Silhouette): Ring[] {
  const layers = [
    [-0.5, 0.84, 0.78, 0],
    [-0.12, 1, 1, 0],
    [0.28, 0.84, 0.85, 0.055],
    [0.5, roof, roof, 0.055],
  ];
  return layers.map(([z, sx, sy, back]) => ({
    z,
    outline: around(16).map(([x, y], corner) => {
      const atNose = corner <= 4 || corner >= 13;
      return [sx * x - back, sy * y * (atNose ? 0.68 + nose : 1)];
    }),
  }));
}

function weldedTurret({ nose, rear, roof }: Silhouette): Ring[] {
  const right: Corner[] = [
    [-0.5, -rear],
    [-0.25, -0.5],
    [0.12, -0.5],
    [0.5, -nose],
  ];
  const left = right.map(([x, y]): Corner => [x, -y]).reverse();
  const layers = [
    [-0.5, 0.87, 0.88, 0],
    [0, 1, 1, 0],
    [0.5, roof, 0.76, 0.04],
  ];
  return layers.map(([z, sx, sy, back]) => ({
    z,
    outline: [...right, ...left].map(([x, y]) => [sx * x - back, sy * y]),
  }));
}

/** A regular outline of radius 0.5 with a corner on the x axis. */
function around(corners: number): Corner[] {
  return Array.from({ length: corners }, (_, corner) => {
    const angle = (corner * 2 * Math.PI) / corners;
    return [0.5 * Math.cos(angle), 0.5 * Math.sin(angle)];
  });
}

/** Whether a point of unit space lies in a lofted shape. */
export function contains(name: string, x: number, y: number, z: number): boolean {
  const layers = rings(name);
  if (!layers || !(z >= -0.5 && z <= 0.5)) return false;
  const above = Math.max(
    1,
    layers.findIndex((layer) => layer.z >= z),
  );
  const lower = layers[above - 1];
  const upper = layers[above];
  const share = (z - lower.z) / (upper.z - lower.z);
  const outline = lower.outline.map((corner, at) =>
    corner.map((value, axis) => value + share * (upper.outline[at][axis] - value)),
  );
  return outline.every(([fromX, fromY], at) => {
    const [toX, toY] = outline[(at + 1) % outline.length];
    return (toX - fromX) * (y - fromY) - (toY - fromY) * (x - fromX) >= -1e-6;
  });
}

/** A new geometry of a lofted shape; whoever asks for it releases it. */
export function loftedGeometry(name: string): BufferGeometry | null {
  const layers = rings(name);
  // A wheel stands against its track: nobody sees its rim.
  return layers && facetedGeometry(layers, name !== `${PREFIX}wheel`);
}

/** Closes the layers of a shape with flat facets. */
export function facetedGeometry(layers: readonly Ring[], withSides = true): BufferGeometry {
  const positions: number[] = [];
  const normals: number[] = [];
  const facet = (a: Vector3, b: Vector3, c: Vector3) => {
    const normal = b.clone().sub(a).cross(c.clone().sub(a)).normalize();
    for (const corner of [a, b, c]) {
      positions.push(...corner);
      normals.push(...normal);
    }
  };
  const corners = layers.map(({ z, outline }) => outline.map(([x, y]) => new Vector3(x, y, z)));
  const count = corners[0].length;
  for (let layer = 1; layer < corners.length && withSides; layer++) {
    const lower = corners[layer - 1];
    const upper = corners[layer];
    for (let at = 0; at < count; at++) {
      const next = (at + 1) % count;
      facet(lower[at], lower[next], upper[next]);
      facet(lower[at], upper[next], upper[at]);
    }
  }
  const bottom = corners[0];
  const top = corners[corners.length - 1];
  for (let at = 1; at < count - 1; at++) {
    facet(bottom[0], bottom[at + 1], bottom[at]);
    facet(top[0], top[at], top[at + 1]);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('normal', new Float32BufferAttribute(normals, 3));
  return geometry;
}
