import type { Point, Point3 } from '../../records/battleTypes';
import type { Scene } from './scene';

const CELL = 128;
/** Keeps the numbers of cells apart: no battlefield is this many cells wide. */
const CELL_ROW = 4096;
/** Twice the area of the smallest triangle that is worth drawing. */
const SLIVER = 0.000001;

type Face = readonly [Point3, Point3, Point3];

interface FaceEntry {
  face: Face;
  /** Twice the area, with the sign of its turning. */
  area: number;
}

/** The faces of the ground by the cells of the map that they touch. */
export interface MarkerSurface {
  grid: Map<number, FaceEntry[]>;
}

/**
 * Lays marks on the ground as it is drawn: its faces are flat, and a large one leaves the real hill by some units.
 * Triangles are nine numbers each, x, y and z of three corners in the scene; those that come in have no height yet.
 */
export function drapeMarker(scene: Scene, triangles: ArrayLike<number>): number[] {
  scene.markerSurface ??= createMarkerSurface(scene.ground.geometry);
  const draped: number[] = [];
  for (let i = 0; i + 8 < triangles.length; i += 9) {
    const triangle = [0, 3, 6].map((corner) => ({ x: triangles[i + corner], y: triangles[i + corner + 1] }));
    for (const entry of facesUnder(scene.markerSurface, triangle)) {
      layOn(entry, clipTo(entry, triangle), draped);
    }
  }
  return draped;
}

interface GroundShape {
  attributes: { position?: { array: ArrayLike<number> } };
  index: { array: ArrayLike<number> } | null;
}

function createMarkerSurface({ attributes, index }: GroundShape): MarkerSurface {
  const grid: MarkerSurface['grid'] = new Map();
  const positions = attributes.position?.array ?? [];
  const corners = index?.array ?? [];
  const vertex = (n: number): Point3 => ({
    x: positions[3 * n],
    y: positions[3 * n + 1],
    z: positions[3 * n + 2],
  });
  for (let i = 0; i + 2 < corners.length; i += 3) {
    const face: Face = [vertex(corners[i]), vertex(corners[i + 1]), vertex(corners[i + 2])];
    const area = cross(face[0], face[1], face[2]);
    if (area === 0) continue;
    const entry = { face, area };
    forCells(face, (cell) => {
      const entries = grid.get(cell);
      if (entries) entries.push(entry);
      else grid.set(cell, [entry]);
    });
  }
  return { grid };
}

function facesUnder({ grid }: MarkerSurface, triangle: readonly Point[]): Set<FaceEntry> {
  const found = new Set<FaceEntry>();
  forCells(triangle, (cell) => {
    for (const entry of grid.get(cell) ?? []) found.add(entry);
  });
  return found;
}

/** Every cell that the box around the points touches. */
function forCells(points: readonly Point[], visit: (cell: number) => void): void {
  const xs = points.map(({ x }) => x);
  const ys = points.map(({ y }) => y);
  for (let i = cellOf(Math.min(...xs)); i <= cellOf(Math.max(...xs)); i++) {
    for (let j = cellOf(Math.min(...ys)); j <= cellOf(Math.max(...ys)); j++) visit(i + j * CELL_ROW);
  }
}

function cellOf(place: number): number {
  return Math.floor(place / CELL);
}

/** The part of a triangle that lies over a face. */
function clipTo({ face: [a, b, c], area }: FaceEntry, triangle: readonly Point[]): readonly Point[] {
  const turn = Math.sign(area);
  let left = triangle;
  for (const [from, to] of [
    [a, b],
    [b, c],
    [c, a],
  ]) {
    if (left.length === 0) break;
    left = cutOff(left, (point) => cross(from, to, point) * turn);
  }
  return left;
}

/** What is left of a polygon where `distance` is not negative. */
function cutOff(polygon: readonly Point[], distance: (point: Point) => number): Point[] {
  const left: Point[] = [];
  let before = polygon[polygon.length - 1];
  let distanceBefore = distance(before);
  for (const point of polygon) {
    const here = distance(point);
    if (distanceBefore < 0 !== here < 0) {
      const share = distanceBefore / (distanceBefore - here);
      left.push({
        x: before.x + share * (point.x - before.x),
        y: before.y + share * (point.y - before.y),
      });
    }
    if (here >= 0) left.push(point);
    before = point;
    distanceBefore = here;
  }
  return left;
}

/** Adds a polygon as triangles that lie in the plane of the face. */
function layOn({ face: [a, b, c], area }: FaceEntry, polygon: readonly Point[], draped: number[]): void {
  const put = (point: Point) => {
    const rise = (b.z - a.z) * cross(c, a, point) + (c.z - a.z) * cross(a, b, point);
    draped.push(point.x, point.y, a.z + rise / area);
  };
  for (let i = 2; i < polygon.length; i++) {
    const corners = [polygon[0], polygon[i - 1], polygon[i]] as const;
    if (Math.abs(cross(...corners)) < SLIVER) continue;
    for (const corner of corners) put(corner);
  }
}

/** Twice the area of the triangle a, b, p; its sign says which way it turns. */
function cross(a: Point, b: Point, p: Point): number {
  return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x);
}
