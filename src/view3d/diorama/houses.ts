import { type BufferGeometry, Mesh } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { ThemeId } from '../../rules/battlefield/mapThemes';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import { type BoxRow, MIXED_PAINT, paintedBox } from './boxes';

interface HouseColors {
  walls: string;
  roof: string;
}

const COLORS: Record<ThemeId, HouseColors> = {
  oasis: { walls: '#efe0c2', roof: '#c99a58' },
  dunes: { walls: '#f0d9ae', roof: '#8c6a50' },
  snow: { walls: '#a9805f', roof: '#f4fbff' },
  mud: { walls: '#c9b08c', roof: '#84503c' },
  crystal: { walls: '#eef1fb', roof: '#8a78c6' },
  dream: { walls: '#fff4e4', roof: '#ee8cb2' },
  neon: { walls: '#36506c', roof: '#8a55b8' },
  warzone: { walls: '#b39b82', roof: '#6d4a3d' },
};

type House = Terrain['buildings'][number];

const WALLS = 15;
/** Walls reach into the ground, which falls away on a slope. */
const CELLAR = 14;
/** The edge of its plot that a house leaves free. */
const YARD = 3;

/** The houses around which everybody has to go. They never move, so all are one shape. */
export function makeHouses(terrain: Pick<Terrain, 'buildings' | 'heightAt'>, theme: ThemeId): Mesh {
  const parts = terrain.buildings.flatMap((house, i) => {
    const x = house.x + house.w / 2;
    const y = house.y + house.h / 2;
    return houseParts(house, COLORS[theme], i).map((part) => part.translate(x, -y, terrain.heightAt(x, y)));
  });
  const houses = new Mesh(mergeGeometries(parts), MIXED_PAINT);
  for (const part of parts) part.dispose();
  houses.name = 'houses';
  houses.castShadow = true;
  houses.receiveShadow = true;
  return houses;
}

/** Around the middle of its plot; the door looks to the lower edge of the map. */
function houseParts({ w, h }: House, { walls, roof }: HouseColors, i: number): BufferGeometry[] {
  const width = w - 2 * YARD;
  const depth = h - 2 * YARD;
  const front = -depth / 2;
  const side = width / 2;
  const windows = [-0.3, 0.3].flatMap((at): BoxRow[] => [
    [at * width, front, 8.5, 5, 0.8, 4.5, '#8fb3bd'],
    [at * width, -front, 8.5, 5, 0.8, 4.5, '#8fb3bd'],
    [side, at * depth, 8.5, 0.8, 5, 4.5, '#8fb3bd'],
    [-side, at * depth, 8.5, 0.8, 5, 4.5, '#8fb3bd'],
  ]);
  const rows: BoxRow[] = [
    [0, 0, (WALLS - CELLAR) / 2, width, depth, WALLS + CELLAR, walls],
    [0, front, 4, 5, 1, 8, '#6b4a38'], // door
    [(i % 2 === 0 ? 0.25 : -0.25) * width, 0.15 * depth, WALLS + 8, 4, 4, 13, '#8d7364'], // chimney
    ...windows,
  ];
  return [...rows.map(paintedBox), gable(width + 4, depth + 4, roof)];
}

/** A pitched roof: its ridge runs along the longer side. */
function gable(width: number, depth: number, color: string): BufferGeometry {
  const height = 0.38 * Math.min(width, depth);
  const roof = paintedBox([0, 0, WALLS + height / 2, width, depth, height, color]);
  const { position } = roof.attributes;
  for (let i = 0; i < position.count; i++) {
    if (position.getZ(i) < WALLS + height / 2) continue;
    if (width > depth) position.setY(i, 0);
    else position.setX(i, 0);
  }
  roof.computeVertexNormals();
  return roof;
}
