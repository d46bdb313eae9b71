/*
 * Picks a few places on the map where mist lies and paints them on a 2D canvas. `mistSites` turns
 * the terrain into a short list, and `drawMist` stamps one shared, faintly tinted sheet over each
 * place in that list. The sheet is painted on the first draw that has a site and then kept for the
 * life of the module. Only the opacity changes with time, so the sites can be computed once and
 * reused while the terrain stays the same.
 */
import type { Point3 } from '../records/battleTypes';
import type { Terrain } from '../rules/battlefield/terrainModule';

/** A place where mist gathers. `salt` makes each one move in its own time. */
export interface MistSite extends Point3 {
  salt: number;
}

const ROWS = 5;
const COLUMNS = 8;
const CENTRE_SALT = 173;

/** Low ground first, the middle of the battlefield last; at most six. */
export function mistSites(terrain: Pick<Terrain, 'WIDTH' | 'HEIGHT' | 'inside' | 'heightAt'>): MistSite[] {
  const { WIDTH, HEIGHT, inside, heightAt } = terrain;
  const candidates: MistSite[] = [];
  const add = (sites: MistSite[], x: number, y: number, salt: number): void => {
    if (inside(x, y)) sites.push({ x, y, z: heightAt(x, y), salt });
  };
  for (let row = 1; row <= ROWS; row++) {
    for (let column = 1; column <= COLUMNS; column++) {
      const x = (WIDTH * column) / (COLUMNS + 1);
      add(candidates, x, (HEIGHT * row) / (ROWS + 1), 19 * row + 7 * column);
    }
  }
  // Salts are unique on this grid, so equal heights still sort the same way. With all 40 points
  // inside, the 14 lowest remain, and the filter then drops those whose row plus column divides by
  // 3.
  const sites = candidates
    .sort((a, b) => a.z - b.z || a.salt - b.salt)
    .slice(0, Math.ceil(candidates.length / 3))
    .filter((site) => site.salt % 3 !== 0)
    .slice(0, 5);
  add(sites, WIDTH / 2, HEIGHT / 2, CENTRE_SALT);
  return sites;
}

const SHEET = { width: 128, height: 64 };
let sheet: HTMLCanvasElement | null = null;

/** On a canvas whose transform maps world units. `time` in battle seconds. */
export function drawMist(
  context: CanvasRenderingContext2D,
  sites: readonly MistSite[],
  time: number,
  dense = false,
): void {
  if (sites.length === 0) return;
  sheet ??= paintSheet();
  context.save();
  for (const site of sites) {
    // Swings between 0.77 and 0.93, replacing whatever alpha the caller had set until `restore`.
    context.globalAlpha = 0.85 + 0.08 * Math.sin(0.08 * time + site.salt);
    for (let layer = dense ? 2 : 1; layer > 0; layer--) {
      context.drawImage(sheet, site.x - 700, site.y - 350, 1400, 700);
    }
  }
  context.restore();
}

function paintSheet(): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = SHEET.width;
  canvas.height = SHEET.height;
  const context = canvas.getContext('2d');
  if (!context) return canvas;
  const image = context.createImageData(SHEET.width, SHEET.height);
  for (let y = 0, at = 0; y < SHEET.height; y++) {
    for (let x = 0; x < SHEET.width; x++, at += 4) {
      // Fades to 0 at the borders, so no rectangle shows: at x = 11, y = 32 it is 0.5 × 1. The 127
      // and 63 are the last column and row of `SHEET` and must change with it.
      const edge = Math.min(1, x / 22, (127 - x) / 22) * Math.min(1, y / 16, (63 - y) / 16);
      const folds = 0.66 + 0.08 * Math.sin(x / 14 + y / 16) + 0.06 * Math.cos(y / 8 - x / 26);
      image.data[at] = 201;
      image.data[at + 1] = 212;
      image.data[at + 2] = 209;
      image.data[at + 3] = Math.max(0, edge * folds * 30);
    }
  }
  context.putImageData(image, 0, 0);
  return canvas;
}
