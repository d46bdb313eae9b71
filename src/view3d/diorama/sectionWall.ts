import {
  BackSide,
  BufferAttribute,
  BufferGeometry,
  CanvasTexture,
  Mesh,
  MeshStandardMaterial,
  RepeatWrapping,
  SRGBColorSpace,
} from 'three';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import type { Scene } from '../scene/scene';
import { bake } from './strataAtlas';

const BANDS = 12;
/** World units that one repetition of the strata picture covers. */
const REPEAT = 1800;

/** Hangs the cut edge of the ground under the border of the drawn ground, a grid of cols × rows faces. */
export function makeSection(
  scene: Pick<Scene, 'T' | 'scene' | 'renderer' | 'section'>,
  positions: ArrayLike<number>,
  cols: number,
  rows: number,
): void {
  const atlas = bake();
  const anisotropy = Math.min(4, scene.renderer?.capabilities.getMaxAnisotropy() ?? 1);
  const strata = wallTexture(atlas.color, anisotropy);
  strata.colorSpace = SRGBColorSpace;
  const material = new MeshStandardMaterial({
    map: strata,
    // Shines a little by itself, so that the layers can be told apart in the shade.
    emissiveMap: strata,
    emissive: '#ffffff',
    emissiveIntensity: 0.32,
    bumpMap: wallTexture(atlas.relief, anisotropy),
    bumpScale: 0.9,
    roughness: 0.96,
    metalness: 0,
    vertexColors: true,
    side: BackSide,
    polygonOffset: true,
    polygonOffsetFactor: 1,
    polygonOffsetUnits: 1,
  });
  scene.section = new Mesh(wallGeometry(positions, cols, rows, scene.T), material);
  scene.scene.add(scene.section);
}

function wallTexture(canvas: HTMLCanvasElement, anisotropy: number): CanvasTexture {
  const texture = new CanvasTexture(canvas);
  texture.wrapS = RepeatWrapping;
  texture.anisotropy = anisotropy;
  return texture;
}

/** Faces of their own for every segment and band: a cut has edges. Seen from outside they turn clockwise. */
function wallGeometry(
  positions: ArrayLike<number>,
  cols: number,
  rows: number,
  terrain: Pick<Terrain, 'WIDTH' | 'HEIGHT'>,
): BufferGeometry {
  const border = borderLoop(cols, rows);
  const along = borderLengths(positions, border);
  const perimeter = along[border.length];
  const repeats = Math.max(1, Math.round(perimeter / REPEAT));
  const levels = Array.from({ length: BANDS + 1 }, (_, level) =>
    border.map((vertex) => wallPoint(positions, vertex, level / BANDS, terrain)),
  );

  const points: number[] = [];
  const texture: number[] = [];
  const colors: number[] = [];
  for (let band = 0; band < BANDS; band++) {
    const upper = levels[band];
    const lower = levels[band + 1];
    const top = 1 - band / BANDS;
    const bottom = 1 - (band + 1) / BANDS;
    for (let k = 0; k < border.length; k++) {
      const next = (k + 1) % border.length;
      const left = (repeats * along[k]) / perimeter;
      const right = (repeats * along[k + 1]) / perimeter;
      points.push(...upper[k], ...lower[k], ...upper[next], ...upper[next], ...lower[k], ...lower[next]);
      texture.push(left, top, left, bottom, right, top, right, top, left, bottom, right, bottom);
      const light = 0.96 - (0.16 * band) / BANDS + 0.035 * Math.sin(1.8 * k);
      for (let i = 0; i < 18; i++) colors.push(light);
    }
  }

  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(Float32Array.from(points), 3));
  geometry.setAttribute('uv', new BufferAttribute(Float32Array.from(texture), 2));
  geometry.setAttribute('color', new BufferAttribute(Float32Array.from(colors), 3));
  geometry.computeVertexNormals();
  return geometry;
}

/** The border's vertices once around: along the top edge, down the right, back along the bottom, up the left. */
function borderLoop(cols: number, rows: number): number[] {
  const at = (column: number, row: number) => row * (cols + 1) + column;
  const loop: number[] = [];
  for (let column = 0; column <= cols; column++) loop.push(at(column, 0));
  for (let row = 1; row <= rows; row++) loop.push(at(cols, row));
  for (let column = cols - 1; column >= 0; column--) loop.push(at(column, rows));
  for (let row = rows - 1; row >= 1; row--) loop.push(at(0, row));
  return loop;
}

/** How far along the border each vertex lies, seen from above; the last entry closes the loop. */
function borderLengths(positions: ArrayLike<number>, border: readonly number[]): number[] {
  const lengths = [0];
  border.forEach((vertex, k) => {
    const next = border[(k + 1) % border.length];
    const dx = positions[3 * next] - positions[3 * vertex];
    const dy = positions[3 * next + 1] - positions[3 * vertex + 1];
    lengths.push(lengths[k] + Math.hypot(dx, dy));
  });
  return lengths;
}

/** `depth` runs from 0 at the ground to 1 at the foot. In its lower half the wall draws in toward the middle. */
function wallPoint(
  positions: ArrayLike<number>,
  vertex: number,
  depth: number,
  { WIDTH, HEIGHT }: Pick<Terrain, 'WIDTH' | 'HEIGHT'>,
): [x: number, y: number, z: number] {
  const x = positions[3 * vertex];
  const y = positions[3 * vertex + 1];
  const z = positions[3 * vertex + 2];
  const shrink = 0.75 * Math.max(0, (depth - 0.55) / 0.45) ** 1.5;
  return [
    x + (WIDTH / 2 - x) * shrink,
    y + (-HEIGHT / 2 - y) * shrink,
    z - depth * (430 + 16 * Math.sin(1.73 * vertex)),
  ];
}
