import { BoxGeometry, type BufferGeometry, Color, Mesh, type Object3D } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Base, BattleState } from '../../records/battleTypes';
import { sineNoise } from '../../rules/battlefield/sineNoise';
import { MIXED_PAINT, painted } from './boxes';

/** What doesn't stand lies flat: a site that is not built yet, or rubble. */
export const FLATTENED = 0.22;
/** Battle seconds of a finale after which nothing is left of the barracks, whatever its reason. */
const RUINED_AFTER = 10;

export function isRuined(base: Pick<Base, 'id'>, { finale }: Pick<BattleState, 'finale'>): boolean {
  if (finale?.baseId !== base.id) return false;
  return finale.reason === 'barracks_destroyed' || (finale.age ?? 0) >= RUINED_AFTER;
}

const SOOT = new Color('#9c8878');
const CLEAN = new Color('#ffffff');

/** Blackens what burnt, and puts its rubble in the place of its net. In the next battle it stands there like new. */
export function charBuilding(building: Object3D, burnt: boolean): void {
  for (const part of building.children) {
    if (!(part instanceof Mesh)) continue;
    part.material.color.copy(burnt ? SOOT : CLEAN);
    if (part.name === RUBBLE) part.visible = burnt;
    if (part.name === 'camouflage-net') part.visible = !burnt;
  }
}

const RUBBLE = 'rubble';

// Made once per page, for all buildings of all battles.
const shapes = new Map<boolean, BufferGeometry>();

/** Waits unseen in a building for its fall. */
export function hideRubble(building: Object3D, lab: boolean): void {
  let shape = shapes.get(lab);
  if (!shape) {
    shape = rubbleShape(lab);
    shapes.set(lab, shape);
  }
  const rubble = new Mesh(shape, MIXED_PAINT);
  rubble.name = RUBBLE;
  rubble.castShadow = true;
  rubble.receiveShadow = true;
  rubble.visible = false;
  building.add(rubble);
}

type Stump = readonly [x: number, y: number, w: number, d: number, h: number];

/** What is left of the walls of a barracks. */
const STUMPS: readonly Stump[] = [
  [-46, 38, 26, 6, 34],
  [-22, 38, 22, 6, 20],
  [12, 38, 26, 6, 15],
  [46, 38, 26, 6, 30],
  [-59, 24, 6, 30, 27],
  [-59, -6, 6, 26, 16],
  [-59, -30, 6, 16, 24],
  [59, 26, 6, 24, 22],
  [59, -22, 6, 30, 13],
  [-44, -38, 24, 6, 18],
  [-16, -38, 14, 6, 26],
  [38, -38, 36, 6, 14],
];

/** Size, height of the middle, and how it lies. */
type Fallen = readonly [
  x: number,
  y: number,
  z: number,
  w: number,
  d: number,
  h: number,
  tiltX: number,
  tiltY: number,
];

/** Its roof in pieces, and the beams that carried it. */
const ROOF: readonly Fallen[] = [
  [-26, 4, 17, 56, 58, 4, 0.12, -0.3],
  [27, 8, 16, 48, 50, 4, -0.28, 0.22],
  [4, -22, 14, 44, 24, 4, 0.5, 0.05],
  [-8, 14, 26, 74, 3, 3, 0, 0.32],
  [30, -8, 22, 3, 62, 3, 0.36, 0],
];

const STONES = 26;

function rubbleShape(lab: boolean): BufferGeometry {
  const shapes = STUMPS.map(([x, y, w, d, h]) => piece([x, y, h / 2, w, d, h, 0, 0], '#eceadd'));
  shapes.push(...ROOF.map((fallen, i) => piece(fallen, i < 3 ? '#6b706c' : '#3a332d')));
  for (let i = 0; i < STONES; i++) {
    const turn = (2 * Math.PI * i) / STONES;
    const out = 0.9 + 0.35 * sineNoise(i);
    const size = 6 + 9 * sineNoise(i + 40);
    const lying: Fallen = [
      76 * out * Math.cos(turn),
      54 * out * Math.sin(turn),
      2,
      size,
      0.7 * size,
      0.7 * size,
      i,
      0.4,
    ];
    shapes.push(piece(lying, i % 3 === 0 ? '#6b706c' : '#c9c7b8'));
  }
  // It lies in a building that is pressed flat, and keeps its own height.
  const share = lab ? 0.56 : 1;
  return mergeGeometries(shapes).scale(share, share, (lab ? 0.8 : 1) / FLATTENED);
}

function piece([x, y, z, w, d, h, tiltX, tiltY]: Fallen, color: string): BufferGeometry {
  return painted(new BoxGeometry(w, d, h).rotateX(tiltX).rotateY(tiltY).translate(x, y, z), color);
}
