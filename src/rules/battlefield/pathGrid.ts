import type { Point } from '../../records/battleTypes';
import type { GridCell, MovementType } from '../../records/navigatorTypes';
import { CELL, NX, NY } from './battlefieldLayout';
import { inside } from './battlefieldOutline';
import { sample } from './groundHeight';
import { segmentPassable } from './passability';

/** What the ground costs a type of movement, by column and row of the path grid. */
export interface PathGrid {
  /** 0 is a wall. */
  baseWeights: readonly Float64Array[];
  /** Cells with the same number, from 1, are connected; 0 is a wall. */
  regions: readonly Uint16Array[];
}

/** An open cell of the path grid with its centre. */
export interface OpenCell extends GridCell, Point {
  /** Distance of the centre from the point that was asked for. */
  d: number;
}

const NO_TERRAIN = 'No passable terrain near target';
const FURTHEST_RING = 23;

const vehicleGrid = makeGrid('vehicle', 5);
const infantryGrid = makeGrid('infantry', 2);
let ghostGrid: PathGrid | undefined;

export function pathGrid(type: MovementType): PathGrid {
  if (type === 'infantry') return infantryGrid;
  if (type !== 'ghost') return vehicleGrid;
  ghostGrid ??= makeGhostGrid();
  return ghostGrid;
}

export function centreOf(gx: number, gy: number): Point {
  return { x: (gx + 0.5) * CELL, y: (gy + 0.5) * CELL };
}

/** The columns and rows, first and last, of the cells in a square round a point. */
export interface CellRange {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

export function cellsAround({ x, y }: Point, reach: number): CellRange {
  return {
    left: Math.max(0, Math.floor((x - reach) / CELL)),
    right: Math.min(NX - 1, Math.floor((x + reach) / CELL)),
    top: Math.max(0, Math.floor((y - reach) / CELL)),
    bottom: Math.min(NY - 1, Math.floor((y + reach) / CELL)),
  };
}

/** Always answers the centre of a cell, even for a point that is passable itself. */
export function nearest(point: Point, type: MovementType = 'vehicle', visible = false): OpenCell {
  const found = nearestOpenCell(point, type, visible);
  if (!found) throw new Error(NO_TERRAIN);
  return found;
}

/** Looks ring by ring around the point's cell; `visible` asks for a free line from the point, too. */
export function nearestOpenCell(point: Point, type: MovementType, visible: boolean): OpenCell | null {
  if (!Number.isFinite(point.x) || !Number.isFinite(point.y)) return null;
  const { baseWeights } = pathGrid(type);
  const column = Math.min(NX - 1, Math.max(0, Math.floor(point.x / CELL)));
  const row = Math.min(NY - 1, Math.max(0, Math.floor(point.y / CELL)));
  for (let ring = 0; ring <= FURTHEST_RING; ring++) {
    let best: OpenCell | null = null;
    for (let gx = column - ring; gx <= column + ring; gx++) {
      if (gx < 0 || gx >= NX) continue;
      // Inside the ring's first and last column, only its top and bottom cells belong to it.
      const stride = Math.abs(gx - column) === ring ? 1 : 2 * ring;
      for (let gy = row - ring; gy <= row + ring; gy += stride) {
        if (gy < 0 || gy >= NY || baseWeights[gx][gy] === 0) continue;
        const centre = centreOf(gx, gy);
        const d = Math.hypot(centre.x - point.x, centre.y - point.y);
        if (best && d >= best.d) continue;
        if (visible && !segmentPassable(point, centre, type)) continue;
        best = { x: centre.x, y: centre.y, gx, gy, d };
      }
    }
    if (best) return best;
  }
  return null;
}

function makeGrid(type: MovementType, slopeCost: number): PathGrid {
  const baseWeights = makeColumns((gx, gy) => {
    const centre = centreOf(gx, gy);
    if (!openToAllSides(centre, type)) return 0;
    const ground = sample(centre.x, centre.y);
    return 1 + ground.slope * slopeCost + ground.roughness;
  });
  return { baseWeights, regions: connectedRegions(baseWeights) };
}

function makeGhostGrid(): PathGrid {
  const baseWeights = makeColumns((gx, gy) => {
    const { x, y } = centreOf(gx, gy);
    return inside(x, y) ? 1 : 0;
  });
  return { baseWeights, regions: baseWeights.map(() => new Uint16Array(NY).fill(1)) };
}

function makeColumns(weigh: (gx: number, gy: number) => number): Float64Array[] {
  return Array.from({ length: NX }, (_, gx) => Float64Array.from({ length: NY }, (_, gy) => weigh(gx, gy)));
}

function openToAllSides(centre: Point, type: MovementType): boolean {
  const { x, y } = centre;
  const reach = CELL / 2;
  return (
    segmentPassable(centre, { x: x - reach, y }, type) &&
    segmentPassable(centre, { x: x + reach, y }, type) &&
    segmentPassable(centre, { x, y: y - reach }, type) &&
    segmentPassable(centre, { x, y: y + reach }, type)
  );
}

export function connectedRegions(weights: readonly Float64Array[]): Uint16Array[] {
  const regions = weights.map(() => new Uint16Array(NY));
  let count = 0;
  for (let gx = 0; gx < NX; gx++) {
    for (let gy = 0; gy < NY; gy++) {
      if (weights[gx][gy] > 0 && regions[gx][gy] === 0) flood(gx, gy, ++count);
    }
  }
  return regions;

  function flood(startX: number, startY: number, region: number): void {
    const waiting = [startX * NY + startY];
    regions[startX][startY] = region;
    for (let cell = waiting.pop(); cell !== undefined; cell = waiting.pop()) {
      const gx = Math.floor(cell / NY);
      const gy = cell % NY;
      visit(gx - 1, gy);
      visit(gx + 1, gy);
      visit(gx, gy - 1);
      visit(gx, gy + 1);
    }

    function visit(gx: number, gy: number): void {
      if (gx < 0 || gx >= NX || gy < 0 || gy >= NY) return;
      if (weights[gx][gy] === 0 || regions[gx][gy] !== 0) return;
      regions[gx][gy] = region;
      waiting.push(gx * NY + gy);
    }
  }
}
