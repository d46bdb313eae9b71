/*
 * Builds the ground as one string of SVG layers, from the plain base colour up to the things
 * standing on it; each layer covers those before it, so their order in surfaceMarkup is the
 * picture's depth. The layers get the terrain's measures and the theme's colours and return
 * markup, or an empty string where a theme lacks them. Places come from scattered, which is fed
 * with the loop index plus the theme's seed. Changing an offset or the meaning of an index
 * therefore moves what is drawn on every map concerned.
 */
import type { Point } from '../../records/battleTypes';
import { get, type MapTheme, type ThemeId } from '../../rules/battlefield/mapThemes';
import { sineNoise } from '../../rules/battlefield/sineNoise';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import type { ThemeProp } from '../../rules/battlefield/themeProps';
import { propIcon } from './propIcons';

/**
 * The ground of a theme with all that stands on it, as SVG in world units. It varies by the sine noise alone, so that
 * every device draws the same map.
 */
export function surfaceMarkup(terrain: Terrain, id: string, objects: readonly ThemeProp[]): string {
  const theme = get(id);
  // Chosen by the id of the theme that was found, not by the one asked for. Themes without an
  // entry make do with three of their own colours.
  const palette = PALETTES[theme.id] ?? [theme.hill, theme.base, theme.shade];
  return [
    wholeGround(terrain, theme.base),
    theme.id === 'mud' ? lake(terrain) : '',
    broadPatches(terrain, theme, palette),
    shardsOrPools(terrain, theme, palette),
    hills(terrain, theme),
    dryChannel(terrain, theme),
    fineMarks(terrain, theme),
    buildings(terrain, theme),
    themeProps(objects),
  ].join('');
}

/**
 * Crystal needs all five colours, because its shards pick by i % 5; the broad patches go by the
 * length of the list.
 */
const PALETTES: Readonly<Partial<Record<ThemeId, readonly string[]>>> = {
  dream: ['#f9dbe6', '#dcf2dc', '#fbe1b8', '#c8eaf1', '#edd8f2'],
  mud: ['#334e45', '#475e55', '#78654b', '#547a71', '#928064'],
  crystal: ['#9ccef0', '#dda8e1', '#90e0d4', '#b0a5ec', '#ffe4b8'],
  oasis: ['#c4c592', '#a7bc81', '#6f9c78', '#6aa6a1', '#d6cd9d'],
  neon: ['#29435e', '#315b72', '#18283a', '#793e88', '#2ca9b3'],
  warzone: ['#a98d70', '#8b725d', '#55483f', '#b89b78', '#6d7f78'],
};

function wholeGround({ WIDTH, HEIGHT }: Terrain, color: string): string {
  return `<rect width="${WIDTH}" height="${HEIGHT}" fill="${color}"/>`;
}

function lake(terrain: Terrain): string {
  const { WIDTH, HEIGHT } = terrain;
  const bank = ring(96, (angle) => {
    // Whole multiples of the angle bring each wave back to its start after a full turn, so the
    // shore closes without a step.
    const r =
      0.9 +
      0.055 * Math.sin(5 * angle + 0.8) +
      0.038 * Math.sin(11 * angle + 2) +
      0.028 * Math.sin(17 * angle);
    return {
      x: WIDTH * (0.49 + 0.48 * r * Math.cos(angle)),
      y: HEIGHT * (0.51 + 0.46 * r * Math.sin(angle)),
    };
  });
  const shore = 'stroke="#777758" stroke-width="35" stroke-linejoin="round"';
  // This full rectangle hides the theme's base colour, leaving the bank visible around the water.
  return `${wholeGround(terrain, '#a3916c')}<polygon points="${bank}" fill="#626650" ${shore}/>`;
}

function broadPatches(terrain: Terrain, theme: MapTheme, palette: readonly string[]): string {
  const strong = theme.id === 'dream' || theme.id === 'mud' || theme.id === 'crystal';
  let markup = `<g fill-opacity="${strong ? 0.22 : 0.16}">`;
  for (let i = 0; i < 44; i++) {
    // The two numbers lie 90 apart and i ends at 43, so no patch uses for its height a number that
    // another uses for its width.
    const { x, y } = scattered(terrain, i + theme.seed, i + theme.seed + 90);
    const rx = 140 + sineNoise(i + 700) * 390;
    const ry = 55 + sineNoise(i + 800) * 175;
    // Four outlines around one centre, at 1, 0.89, 0.78 and 0.67 of the size. The opacity applies
    // to each polygon, so they add up inwards: at 0.22 the middle covers about 63 percent, which
    // gives a soft edge.
    for (let band = 0; band < 4; band++) {
      const scale = 1 - 0.11 * band;
      const outline = ring(24, (angle, corner) => {
        // Goes by the corner's number instead of its angle, so the bumps follow each other quickly
        // and differ from patch to patch through i.
        const r = scale * (1 + 0.14 * Math.sin(1.9 * corner + i));
        return { x: x + Math.cos(angle) * rx * r, y: y + Math.sin(angle) * ry * r };
      });
      markup += `<polygon points="${outline}" fill="${palette[i % palette.length]}"/>`;
    }
  }
  return `${markup}</g>`;
}

function shardsOrPools(terrain: Terrain, theme: MapTheme, palette: readonly string[]): string {
  const crystal = theme.id === 'crystal';
  // Other themes have neither shards nor pools.
  if (!crystal && theme.id !== 'mud' && theme.id !== 'oasis') return '';
  const growth = theme.id === 'mud' ? 230 : 100;
  const water = theme.id === 'mud' ? '#739488' : '#6dbcbc';
  let markup = '';
  for (let i = 0; i < (crystal ? 250 : 28); i++) {
    const { x, y } = scattered(terrain, i + theme.seed + 900, i + theme.seed + 1500);
    const r = 15 + sineNoise(i + 77) ** 2 * growth;
    markup += crystal ? shard(x, y, r, palette[i % 5]) : pool(x, y, r, water);
  }
  return markup;
}

function shard(x: number, y: number, r: number, color: string): string {
  // The steps after the first point are relative. With r 100 the corners lie at 0,0 then 100,30
  // and 60,110 from the start.
  const corners = `M${at(x, y)}l${at(r, 0.3 * r)} ${at(-0.4 * r, 0.8 * r)}Z`;
  return `<path d="${corners}" fill="${color}" stroke="#ffffff" stroke-opacity=".38" stroke-width="2"/>`;
}

function pool(x: number, y: number, r: number, color: string): string {
  // The curve rises 4 units at its middle, half the height of its control point, and runs from 0.6
  // r left of the centre to 0.4 r right of it.
  const glint = `M${at(x - 0.6 * r, y - 0.1 * r)}q${at(0.6 * r, -8)} ${at(r, 0)}`;
  return (
    `<ellipse cx="${n(x)}" cy="${n(y)}" rx="${n(r)}" ry="${n(0.37 * r)}" fill="${color}" opacity=".55"/>` +
    `<path d="${glint}" fill="none" stroke="#dbefda" stroke-opacity=".45" stroke-width="3"/>`
  );
}

function hills(terrain: Terrain, theme: MapTheme): string {
  let markup = `<g fill="${theme.hill}" fill-opacity=".12">`;
  for (const { x, y, rx, ry } of terrain.hills) {
    for (let j = 0; j < 6; j++) {
      // Shrinks from 1.3 to 0.5 of the hill in six steps. Each adds 12 percent, so about 54
      // percent is reached at the top.
      const scale = 1.3 - 0.16 * j;
      markup += `<ellipse cx="${x}" cy="${y}" rx="${n(rx * scale)}" ry="${n(ry * scale)}"/>`;
    }
  }
  return `${markup}</g>`;
}

function dryChannel({ HEIGHT, bedAt }: Terrain, theme: MapTheme): string {
  // 55 points make 54 equal steps, so the first lies on the upper edge and the last on the lower
  // one; bedAt gives the x for each height.
  const points = Array.from({ length: 55 }, (_, i) => {
    const y = (HEIGHT * i) / 54;
    return at(bedAt(y), y);
  }).join(' ');
  return (
    `<polyline points="${points}" fill="none" stroke="${theme.channel}" stroke-width="105"/>` +
    `<polyline points="${points}" fill="none" stroke="${theme.hill}" stroke-opacity=".5" stroke-width="4"/>`
  );
}

const FLECKS = ['#ffffff', '#eb89b5', '#fff3ae', '#89cfd4'];

function fineMarks(terrain: Terrain, theme: MapTheme): string {
  const dunes = theme.id === 'dunes';
  let markup = `<g fill="none" stroke-linecap="${dunes || theme.id === 'snow' ? 'butt' : 'round'}">`;
  for (let i = 0; i < 620; i++) {
    const { x, y } = scattered(terrain, i + theme.seed + 400, i + theme.seed + 900);
    // A skipped mark still uses up its index, so the others keep their places and colours.
    if (!terrain.inside(x, y)) continue;
    const length = 12 + sineNoise(i + 5300) * (dunes ? 130 : 50);
    if (dunes) markup += ripple(x, y, length, i % 2 === 1 ? '#fff0c6' : '#b79165');
    else if (theme.id === 'snow') markup += drift(x, y, length, i % 7 === 0 ? '#8fbacb' : '#ffffff');
    else {
      const stroke = `stroke="${FLECKS[i % 4]}" stroke-opacity=".6" stroke-width="3"`;
      markup += `<path d="M${at(x, y)}l7 3" ${stroke}/>`;
    }
  }
  return `${markup}</g>`;
}

function ripple(x: number, y: number, length: number, color: string): string {
  // With length 100 the ripple ends 100 to the right and 3 higher, pulled towards a point 50 along
  // and 12 up.
  const curve = `M${at(x, y)}q${at(length / 2, -12)} ${at(length, -3)}`;
  return `<path d="${curve}" stroke="${color}" stroke-opacity=".32" stroke-width="2"/>`;
}

function drift(x: number, y: number, length: number, color: string): string {
  const size = `rx="${n(length)}" ry="${n(0.28 * length)}"`;
  return `<ellipse cx="${n(x)}" cy="${n(y)}" ${size} fill="${color}" fill-opacity=".18"/>`;
}

/**
 * Drawn after the marks, so none of them shows through the walls.
 */
function buildings(terrain: Terrain, theme: MapTheme): string {
  const boxes = terrain.buildings.map(
    ({ x, y, w, h }) => `<rect x="${x}" y="${y}" width="${w}" height="${h}"/>`,
  );
  return `<g fill="${theme.shade}" stroke="${theme.hill}" stroke-width="3">${boxes.join('')}</g>`;
}

function themeProps(objects: readonly ThemeProp[]): string {
  const standing = objects.map(
    ({ x, y, kind, scale }) =>
      `<g transform="translate(${n(x)} ${n(y)}) scale(${scale.toFixed(3)})">${propIcon(kind)}</g>`,
  );
  return `<g id="themeProps">${standing.join('')}</g>`;
}

/** A place on the battlefield, drawn by two numbers. */
function scattered({ WIDTH, HEIGHT }: Terrain, across: number, down: number): Point {
  return { x: sineNoise(across) * WIDTH, y: sineNoise(down) * HEIGHT };
}

/** The corners of a closed outline, one for each angle. */
function ring(corners: number, place: (angle: number, corner: number) => Point): string {
  // The first corner is not repeated at the end, since a polygon closes itself. With 24 corners
  // the angle grows by 15 degrees each time.
  return Array.from({ length: corners }, (_, i) => {
    const { x, y } = place((i * 2 * Math.PI) / corners, i);
    return at(x, y);
  }).join(' ');
}

function at(x: number, y: number): string {
  return `${n(x)},${n(y)}`;
}

/** A tenth of a unit is far below a pixel. */
function n(value: number): number {
  // Keeps the markup short: 12.345 becomes 12.3, and 7.0 is written as 7.
  return Math.round(value * 10) / 10;
}
