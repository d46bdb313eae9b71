/*
 * Builds the whole oasis ground as one string of SVG markup, from the terrain's hills, patches,
 * buildings and outline. Each helper returns a piece of markup and the pieces are joined from the
 * bottom layer to the top. Shrubs, tufts and marks in the riverbed share a seeded generator; the
 * other irregular shapes come from sines of an index, angle or seed, so the same terrain gives the
 * same string every time. The river line is also used for the mini map.
 */
import type { Building, Hill } from '../../rules/battlefield/battlefieldLayout';
import type { SurfaceKind, SurfacePatch } from '../../rules/battlefield/groundSurface';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import { seededRandom } from '../../rules/seededRandom';

const GROUND = '#8d9c80';
/**
 * From the outermost ring of a hill to the innermost.
 */
const HILL_SHADES = ['#93a285', '#9aa88a', '#a2af90', '#abb698', '#b5bea1'];
/** The broad colour of a patch and that of its middle. */
const PATCHES: Readonly<Record<SurfaceKind, readonly [string, string]>> = {
  dry: ['#b8ac84', '#c9bd95'],
  wet: ['#6f8a6a', '#5f7d62'],
  stone: ['#8f948a', '#a3a79c'],
  water: ['#5f8f95', '#79aab0'],
};
/**
 * Corners as x, y, x, y, in the measure before the map was enlarged; fields() scales them by
 * EXPANSION.
 */
const FIELDS = [
  [295, 323, 473, 323, 473, 430, 309, 430],
  [730, 89, 955, 89, 955, 182, 753, 182],
  [1730, 622, 1930, 641, 1910, 757, 1714, 715],
];

type Random = () => number;

/**
 * The oasis as it was drawn by hand before the themes; an older server may ask for it. All scattered things draw from
 * one generator, so their order decides where they come to lie.
 */
export function legacyOasisGround(terrain: Terrain): string {
  // Created anew on each call: a generator kept between calls would scatter the shrubs differently
  // each time.
  const rand = seededRandom(61);
  // This order is both the painting order and the order of the random draws: shrubs must come
  // before details, or both would move.
  return [
    open(terrain),
    terrain.hills.map((hill, k) => contours(terrain, hill, k)).join(''),
    terrain.surfacePatches.map(patch).join(''),
    riverbed(terrain),
    fields(terrain),
    shrubs(terrain, rand),
    terrain.buildings.map(building).join(''),
    details(terrain, rand),
    edgeScrub(terrain),
    names(terrain),
  ].join('');
}

/** The river's centre line from the top of the map to its bottom, as points. */
export function riverLine({ HEIGHT, bedAt }: Terrain): string {
  // 45 points make 44 steps, so the first lies at y = 0 and the last exactly at HEIGHT.
  return Array.from({ length: 45 }, (_, i) => {
    const y = (i / 44) * HEIGHT;
    return `${bedAt(y).toFixed(1)},${y.toFixed(1)}`;
  }).join(' ');
}

function open({ WIDTH, HEIGHT }: Terrain): string {
  // Ends in an open fill attribute, so that the same rectangle can be used twice, once plain and
  // once with the grid pattern, which the surrounding SVG has to define.
  const ground = `<rect width="${WIDTH}" height="${HEIGHT}" fill=`;
  return `${ground}"${GROUND}"/>${ground}"url(#grid)"/>`;
}

function contours({ heightAt }: Terrain, { x, y, rx, ry }: Hill, k: number): string {
  const rings = HILL_SHADES.map((shade, j) => {
    // Gives 1.3, 1.1, 0.9, 0.7 and 0.5 of the hill's radii. The largest ring comes first, so the
    // smaller ones are painted over it.
    const factor = 1.3 - 0.2 * j;
    const line = outline(36, (a) => {
      // Three soft bulges of 9 per cent run around the ring; the hill's index k turns them, so
      // neighbouring hills don't look alike.
      const r = factor * (1 + 0.09 * Math.sin(3 * a + k));
      return [x + Math.cos(a) * rx * r, y + Math.sin(a) * ry * r];
    });
    return `<path d="${line}" fill="${shade}" stroke="#3c4a38" stroke-opacity=".12"/>`;
  });
  return `${rings.join('')}${label('region-label', x, y - 12, `海拔 ${Math.round(heightAt(x, y))}m`, true)}`;
}

function patch({ kind, x, y, rx, ry, seed }: SurfacePatch): string {
  const [broad, middle] = PATCHES[kind];
  let markup = `<g fill-opacity="${kind === 'water' ? 0.4 : 0.15}">`;
  for (let layer = 0; layer < 3; layer++) {
    // The layers shrink from 1.18 over 1.04 to 0.9. Being translucent, they add up toward the
    // middle, and the last has the colour of the middle.
    const scale = 1.18 - 0.14 * layer;
    const line = outline(18, (a, i) => {
      // The wobble follows the corner's number, not its angle: 18 corners at 2.1 make 37.8
      // radians, very nearly six full turns, so the outline closes without a visible jump.
      const r = scale * (1 + 0.12 * Math.sin(2.1 * i + seed));
      return [x + Math.cos(a) * rx * r, y + Math.sin(a) * ry * r];
    });
    markup += `<path d="${line}" fill="${layer === 2 ? middle : broad}"/>`;
  }
  markup += '</g>';
  if (kind === 'water') {
    // One ripple from 0.42 rx left of the middle to 0.26 rx right of it. The minus signs also
    // separate the numbers in the path.
    const wave = `M${n(x - 0.42 * rx)} ${n(y)}q${n(0.3 * rx)}-8 ${n(0.68 * rx)}-3`;
    markup += `<path d="${wave}" fill="none" stroke="#d5e6e2" stroke-width="2" stroke-opacity=".55"/>`;
  }
  return kind === 'stone' ? markup + pebbles(x, y, rx, ry) : markup;
}

function pebbles(x: number, y: number, rx: number, ry: number): string {
  return Array.from({ length: 7 }, (_, i) => {
    // The uneven steps of sine and cosine scatter the seven pebbles without the shared generator,
    // so a new stone patch doesn't shift the shrubs.
    const place = `cx="${n(x + Math.sin(2.5 * i) * 0.65 * rx)}" cy="${n(y + Math.cos(2.1 * i) * 0.6 * ry)}"`;
    return `<ellipse ${place} rx="${3 + (i % 3)}" ry="2" fill="${i % 2 === 1 ? '#bcbfb3' : '#737a70'}"/>`;
  }).join('');
}

function riverbed(terrain: Terrain): string {
  const bed = (color: string, width: number, more = ''): string =>
    `<polyline points="${riverLine(terrain)}" fill="none" stroke="${color}" stroke-width="${width}"${more}/>`;
  // Wide strokes lie under narrow ones: 112 under 84 leaves a bank of 14 on either side, with a
  // thin dashed line in the middle.
  return (
    `<g id="dryRiverbed" data-passable="ifv">${bed('#a39a7c', 112)}${bed('#b5ab8b', 84)}` +
    `${bed('#8c8468', 2, ' stroke-dasharray="14 16"')}</g>`
  );
}

function fields({ EXPANSION }: Terrain): string {
  const plots = FIELDS.map((corners) => `<polygon points="${corners.join(' ')}"/>`);
  return `<g transform="scale(${EXPANSION})" fill="url(#field)" fill-opacity=".28">${plots.join('')}</g>`;
}

function shrubs({ WIDTH, HEIGHT, sample }: Terrain, rand: Random): string {
  let markup = '';
  for (let i = 0; i < 340; i++) {
    const x = rand() * WIDTH;
    const y = rand() * HEIGHT;
    // All three numbers are drawn before the place is checked, so a skipped shrub uses up as many
    // as a planted one and the later shrubs stay where they are.
    const r = 3 + rand() * 6;
    const { blocked, riverbed: inBed } = sample(x, y);
    if (blocked || inBed) continue;
    markup +=
      `<ellipse cx="${n(x)}" cy="${n(y)}" rx="${n(r)}" ry="${n(0.65 * r)}" fill="#51694d" opacity=".55"/>` +
      `<circle cx="${n(x - 1)}" cy="${n(y - 2)}" r="${n(0.7 * r)}" fill="#78946b"/>`;
  }
  return markup;
}

function building({ x, y, w, h }: Building): string {
  // An L-shaped roof: the right half has the full height, the left only 0.6 of it. With w = 60 and
  // h = 40 the corner below y = 24 and left of x = 30 is cut out.
  const roof = `M0 0H${w}V${h}H${n(w / 2)}V${n(0.6 * h)}H0Z`;
  return (
    `<g transform="translate(${x} ${y})"><rect x="5" y="7" width="${w}" height="${h}" fill="#2f3a2c" opacity=".4"/>` +
    `<path d="${roof}" fill="#d8d2bd" stroke="#7c7763"/>` +
    `<path d="M5 5H${w - 5}" stroke="#f0ebd8" stroke-width="4"/></g>`
  );
}

/**
 * Tufts must be made before the bed marks, as both draw from the generator. The building details
 * come last and lie over the roofs painted earlier.
 */
function details(terrain: Terrain, rand: Random): string {
  return (
    `<g id="terrainDetails" pointer-events="none" fill="none">${tufts(terrain, rand)}${bedMarks(terrain, rand)}` +
    `${terrain.buildings.map(buildingDetails).join('')}</g>`
  );
}

function tufts({ WIDTH, HEIGHT, sample }: Terrain, rand: Random): string {
  let markup = '';
  for (let i = 0; i < 1500; i++) {
    const x = 20 + rand() * (WIDTH - 40);
    const y = 20 + rand() * (HEIGHT - 40);
    const { blocked, riverbed: inBed } = sample(x, y);
    // Unlike a skipped shrub, a blocked place saves a draw: it uses two numbers, a tuft or stone
    // three. A change in what is blocked therefore moves all later tufts and the bed marks.
    if (blocked) continue;
    if (inBed) {
      const r = 2 + rand() * 5;
      const stone = `M${n(x)} ${n(y)}l${n(r)} ${n(-0.4 * r)} ${n(r)} ${n(r)} ${n(-r)} ${n(r)}Z`;
      markup += `<path d="${stone}" fill="#c9c1a4" opacity=".5"/>`;
    } else {
      const r = 2 + rand() * 6;
      // Two blades from one root, the right one longer by 1: r = 4 gives heights of 4 and 5.
      const blades = `M${n(x)} ${n(y)}l-2 ${n(-r)}M${n(x)} ${n(y)}l3 ${n(-r - 1)}`;
      const color = i % 3 === 0 ? '#4d6248' : '#a9bb8d';
      markup += `<path d="${blades}" stroke="${color}" stroke-width="1.1" opacity=".55"/>`;
    }
  }
  return markup;
}

function bedMarks({ HEIGHT, bedAt }: Terrain, rand: Random): string {
  let ticks = '';
  for (let y = 30; y < HEIGHT - 30; y += 36) {
    // At most 40 to either side of the centre line, which keeps the start of each mark within the
    // inner bed, 42 wide on each side.
    const x = bedAt(y) + (rand() - 0.5) * 80;
    ticks += `M${n(x)} ${y}l12-7 8 4M${n(x + 12)} ${y - 7}l1-9`;
  }
  return `<path d="${ticks}" stroke="#7d7559" stroke-width="1.4" opacity=".5"/>`;
}

function buildingDetails({ x, y, w, h }: Building): string {
  return (
    `<g transform="translate(${x} ${y})"><path d="M5 12H${w - 5}M${n(w / 2)} 4V${n(0.55 * h)}" stroke="#8c866f"/>` +
    `<path d="M8 18h8v6H8zM${w - 15} 18h8v6h-8zM${w - 14} ${h - 12}h7v12h-7z" fill="#57604f"/></g>`
  );
}

function edgeScrub({ boundary }: Terrain): string {
  let markup = '';
  // Only every second boundary point gets a bush. The remainders vary the radius from 14 to 24 and
  // that of the lighter one from 10 to 16.
  for (let i = 0; i < boundary.length; i += 2) {
    const { x, y } = boundary[i];
    markup +=
      `<circle cx="${n(x)}" cy="${n(y)}" r="${14 + (i % 11)}" fill="#566d50"/>` +
      `<circle cx="${n(x + 7)}" cy="${n(y + 5)}" r="${10 + (i % 7)}" fill="#718a66"/>`;
  }
  return markup;
}

function names({ WIDTH, HEIGHT }: Terrain): string {
  return (
    label('region-label', 160, 90, '西部部署区') +
    label('region-label', WIDTH - 550, 100, '东部部署区') +
    label('minor-label', 0.49 * WIDTH, HEIGHT - 65, '干涸浅河床')
  );
}

/**
 * The text goes into the markup as it is, so it must not contain characters that are special in
 * SVG, such as < or &.
 */
function label(kind: string, x: number, y: number, text: string, centered = false): string {
  const anchor = centered ? ' text-anchor="middle"' : '';
  return `<text class="${kind}" x="${n(x)}" y="${n(y)}"${anchor}>${text}</text>`;
}

/**
 * Closed path around the corners that place() returns. The angle starts at the right and, as y
 * points down, grows clockwise; the corner's number is passed too, for shapes that vary by it.
 */
function outline(corners: number, place: (angle: number, corner: number) => [number, number]): string {
  const points = Array.from({ length: corners }, (_, i) => {
    const [x, y] = place((2 * Math.PI * i) / corners, i);
    return `${x.toFixed(1)} ${y.toFixed(1)}`;
  });
  return `M${points.join('L')}Z`;
}

/**
 * One decimal keeps the markup short, and as a number it drops a trailing zero: 12.34 becomes 12.3
 * and 12.04 becomes 12.
 */
function n(value: number): number {
  return Math.round(value * 10) / 10;
}
