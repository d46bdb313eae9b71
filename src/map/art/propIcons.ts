/*
 * Turns the kind of a prop into a string of SVG shapes, looked up in a table that is built once
 * when the module loads. The entries are put together by four small helpers, which may stand below
 * the table because function declarations are hoisted. Shapes are joined from back to front, since
 * later ones paint over earlier ones. The strings have no enclosing group, so whoever inserts them
 * must supply position and scale.
 */
import type { PropKind } from '../../rules/battlefield/themeProps';

/** Small pictures of the things that stand on a map, drawn around the origin in map units; the foot is below. */
export function propIcon(kind: string): string {
  // Asking for an own key matters: a name such as 'constructor' is inherited by the table and
  // would otherwise yield a function. Unknown kinds give an empty string.
  return Object.hasOwn(ICONS, kind) ? ICONS[kind as PropKind] : '';
}

/**
 * The record type demands an entry for each PropKind, so a new kind does not compile without its
 * picture. Negative y is up. Changing the order within an entry changes what covers what: the
 * cake's cherry-coloured oval comes last to lie on top. The flower is one petal above the origin,
 * repeated in turns of 72 degrees, with its centre drawn over the inner ends.
 */
const ICONS: Readonly<Record<PropKind, string>> = {
  crystal:
    outlined('M-30 32-25 16-17 13-19-14-9-33 3-13 5 6 8-6 17-20 25-3 24 15 31 32Z', '#aeebee', '#fff', 2) +
    filled('M-9-33 3-13 5 8 4 32H-8L-6-11ZM17-20 25-3 24 15 30 32H17L17-1Z', '#b3a0e5') +
    lines('M-14-13-13 13M11-4 11 13', '#fff', 2),
  maple:
    filled('M-3 10H3L5 34H-5Z', '#786650') +
    filled(
      'M0-42 7-28 17-32 16-17 37-21 31-9 38-3 19 8 22 17 3 14 0 20-3 14-22 17-19 8-38-3-31-9-37-21-16-17-17-32-7-28Z',
      '#c65f3c',
    ) +
    lines('M0 14V-30M0 4-25-10M0 4 25-10', '#ecbb62', 2.4),
  mangrove:
    lines('M0-4V14M0 8Q-17 10-21 35M0 8V36M0 8Q17 10 21 35', '#8e8266', 5) +
    oval(0, -16, 30, 20, '#4d7d63') +
    oval(-7, -22, 16, 9, '#89a777'),
  reed:
    lines('M0 26Q-3 2-19-13M0 26Q-2-2-7-24M0 26Q2 0 8-20M0 26Q7 8 21-8', '#6c956e', 3.4) +
    oval(-7, -19, 3.6, 8, '#9d7852') +
    oval(8, -15, 3.6, 8, '#9d7852'),
  palm:
    lines('M-8 32Q-6 8 4-11', '#ae9870', 6) +
    filled(
      'M4-12Q-12-36-36-12-17-19 4-12ZM4-12Q-16-14-25 11-11-4 4-12ZM4-12Q20-38 37-15 21-19 4-12ZM4-12Q24-12 27 13 15-3 4-12Z',
      '#55946e',
    ),
  cake:
    filled('M-32 14V20A32 10 0 0 0 32 20V14Z', '#cd81ab') +
    filled('M-30-12V15A30 9 0 0 0 30 15V-12Z', '#fff0c8') +
    oval(0, -12, 30, 10, '#fffaf2') +
    lines('M-29-7Q-23 5-17-2T-5 1 7 1 18-1 29-7', '#fba8c6', 5) +
    oval(0, -22, 7, 7, '#dd5c80'),
  cream:
    oval(0, 23, 27, 7, '#e8adc9') +
    outlined(
      'M-21 20Q-27 7-14 4-22-6-9-9-14-19 4-31 3-20 11-15 17-9 13-3 25 2 20 11 24 17 20 21Q0 27-21 20Z',
      '#fff9e9',
      '#e6c9c8',
      2,
    ),
  candy:
    filled('M-17 0-33-14-29 0-33 15ZM17 0 33-14 29 0 33 15Z', '#81d8d2') +
    oval(0, 0, 20, 15, '#f5a3c0') +
    lines('M-9-11-1 13M3-13 11 10', '#fff6eb', 4.5),
  flower:
    [0, 72, 144, 216, 288]
      .map((turn) => `<ellipse cy="-14" rx="9" ry="12" fill="#fff1a5" transform="rotate(${turn})"/>`)
      .join('') + oval(0, 0, 8, 8, '#f18fab'),
  lollipop:
    lines('M0 4V33', '#fff9ed', 5) +
    `<circle cy="-8" r="23" fill="#fa9cbf" stroke="#fff5e7" stroke-width="4"/>` +
    lines('M0-8Q6-11 5-4-2 3-9-5-8-19 4-18 16-13 13 1', '#fff5e7', 4),
  gate:
    outlined('M-26 31V-4A26 26 0 0 1 26-4V31Z', '#b5ebeb', '#fff5cd', 8) +
    lines('M0-24V29M-20 3H20', '#f8cbe1', 5) +
    oval(9, 12, 3.4, 3.4, '#d79856'),
  rainbow: ['#ed93b7', '#ffc69e', '#fff1a4', '#b4e9c2', '#9edcec', '#cdb2e8']
    .map((color, i) => {
      // The radii run from 45 for the first colour down to 20 for the sixth. Steps of 5 under a
      // stroke of 6 let neighbouring bands overlap by 1, which leaves no gaps.
      const radius = 45 - 5 * i;
      // Flat ends let the bands stop level at y 12; round ones would bulge 3 units below it.
      return lines(`M${-radius} 12A${radius} ${radius} 0 0 1 ${radius} 12`, color, 6, 'butt');
    })
    .join(''),
  pine:
    filled('M-4 20H4V35H-4Z', '#7d9091') +
    filled('M0-38 25 0H13L37 25H-37L-13 0H-25Z', '#6e9b9b') +
    filled('M0-38 17-12 8-15 1-8-7-14-17-12ZM-13 0H13L25 13 13 9 3 16-8 9-25 13Z', '#f4fcff'),
  ice:
    outlined('M-24 30-18-8-5-31 6-14 14-22 24 6 22 30Z', '#b4e6f0', '#eafcff', 2) +
    filled('M-5-31 6-14 3 30H-12L-10-6Z', '#e5f8fb'),
  snowrock:
    oval(0, 3, 30, 22, '#91acbc') +
    filled('M-28 1Q-25-25 0-25 27-25 29 1 21-7 13 0 3-9-6 0-17-6-28 1Z', '#f9ffff'),
  sandstone:
    filled('M-32 21-27-12-12-21H18L29-11 33 21Z', '#ba896b') +
    filled('M-27-12-12-21H18L29-11 9-6-13-7Z', '#f1cf9d') +
    lines('M-28 2-8 6 30 1M-30 12-4 15 31 11', '#ddae7e', 2.6),
  cactus:
    lines('M0 33V-32M0 12H-14Q-20 12-20 4V-9M0 4H14Q20 4 20-4V-19', '#8caa7a', 12) +
    lines('M-3 30V-31', '#b4c693', 2.6),
  dryplant: lines('M0 23-27-8M0 23-13-20M0 23 1-24M0 23 15-18M0 23 26-5', '#a78c62', 3),
  cityBlock:
    outlined('M-27-32H27V32H-27Z', '#27455d', '#7ddbe1', 2) +
    filled('M-17-20H-5V-7H-17ZM5-20H17V-7H5ZM-17 3H-5V16H-17ZM5 3H17V16H5Z', '#b6f5ef'),
  neonTower:
    outlined('M-20 36-12-20H12L20 36Z', '#3b426d', '#f49cf0', 2.4) +
    lines('M0-38V34M-12-8H12M-14 7H14M-16 22H16', '#61e8ed', 3),
  billboard:
    lines('M-15 6V28M15 6V28', '#8aa4b6', 4) +
    outlined('M-24-27H24V8H-24Z', '#22283e', '#ffcc8a', 2.6) +
    lines('M-14-15H14M-14-4H6', '#f39ddf', 4),
  rubble:
    outlined('M-32 24-25 3-14 6-8-19 4-24 11-8 20-11 32 24Z', '#66564c', '#cfac83', 2) +
    lines('M-17 19-10 4M1 18-1-10M13 20 17 2', '#e2c39d', 2.4),
  ruinedWall:
    outlined('M-30 37V-26L-20-37-11-23-2-30 7-13 16-17 22-3 30-6V37Z', '#8a7666', '#d6b995', 2) +
    filled('M-20-9H-8V10H-20ZM4 8H16V37H4Z', '#51443d'),
  burntFrame: lines('M-27 30V-29H27V30', '#3e332e', 8) + lines('M-26-3H26', '#b67d55', 4),
};

/**
 * Path and colour are inserted as they are, without escaping, so they must not contain quotes or
 * markup.
 */
function filled(path: string, color: string): string {
  return `<path d="${path}" fill="${color}"/>`;
}

/**
 * The stroke lies half outside the path: the gate's width of 8 makes it reach 4 units further on
 * each side.
 */
function outlined(path: string, color: string, outline: string, width: number): string {
  return `<path d="${path}" fill="${color}" stroke="${outline}" stroke-width="${width}" stroke-linejoin="round"/>`;
}

/**
 * Without fill="none" SVG would fill open paths with black.
 */
function lines(path: string, color: string, width: number, cap = 'round'): string {
  const ends = `stroke-linecap="${cap}" stroke-linejoin="round"`;
  return `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" ${ends}/>`;
}

/**
 * Takes the centre and half the size: oval(0, -16, 30, 20) reaches from y -36 to 4.
 */
function oval(x: number, y: number, rx: number, ry: number, color: string): string {
  return `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${color}"/>`;
}
