const ENAMEL = 'fill="url(#enamel)"';

/** Both sides wear the same; the right one is mirrored. */
const SIDE = [
  // Laurel
  '<path d="M3 18C-12 18 -20 8 -20 -8" fill="none" stroke-width="2"/>' +
    leaf(-20, -1, -104) +
    leaf(-19, 4, -158) +
    leaf(-18, 7, -62) +
    leaf(-14, 12, 170) +
    leaf(-10, 15, -52),
  // Three fins, each a step lower and shorter
  '<path d="M4 -11H-22L-28 -4L-17 0H4Z"/><path d="M4 1H-18L-24 8L-13 11H4Z"/><path d="M4 12H-13L-19 19L-8 22H4Z"/>' +
    '<path d="M-22 -8H0M-18 4H0M-13 15H0" stroke="currentColor" stroke-width="1.2"/>',
  // A wing under its clasp
  '<path d="M4 -12C-12 -12 -24 -9 -30 -3L-17 -1L-26 6L-13 7L-19 14L-6 19L4 17Z"/>' +
    '<path d="M-17 -6L-3 -3M-15 3L-3 4M-10 12L-3 11" stroke="currentColor" stroke-width="1.2"/>' +
    '<path d="M-5 -9H3V15H-5Z"/><path d="M-1 -5V-3M-1 9V11" stroke="currentColor" stroke-width="2"/>',
];

/**
 * The three designs of each direction, around the point where they are fixed to the emblem. They inherit the framed
 * metal of their group, and its light tone as the current colour.
 */
export const decorationShapes: Readonly<Record<string, readonly string[]>> = {
  back: [
    `<circle r="54" ${ENAMEL}/><circle r="51" fill="none" stroke="currentColor" stroke-dasharray="1 3"/>` +
      '<circle r="45" fill="none" stroke="currentColor"/>',
    `<path d="M-42 -48H42L59 -31V31L42 48H-42L-59 31V-31Z" ${ENAMEL}/>` +
      [-49, 49].map((x) => `<circle cx="${x}" cy="-28" r="2"/><circle cx="${x}" cy="28" r="2"/>`).join(''),
    `<path d="M0 -59Q15 -37 36 -22Q45 -9 57 0Q45 9 36 22Q15 37 0 58Q-15 37 -36 22Q-45 9 -57 0Q-45 -9 -36 -22Q-15 -37 0 -59Z" ` +
      `${ENAMEL}/><path d="M-53 -53L6 -6L53 53L-6 6ZM53 -53L6 6L-53 53L-6 -6Z"/>`,
  ],
  top: [
    '<path d="M-19 11L-23 -7L-10 1L0 -13L10 1L23 -7L19 11Z"/>' +
      '<path d="M-18 6H18" stroke="currentColor" stroke-width="1.2"/>',
    '<path d="M0 -14Q3 -3 18 0Q3 3 0 15Q-3 3 -18 0Q-3 -3 0 -14Z"/>',
    '<path d="M-6 -7L0 -13L6 -7Z"/><path d="M-26 9Q-20 -9 0 -9Q20 -9 26 9H17Q12 -1 0 -1Q-12 -1 -17 9Z"/>' +
      '<path d="M-17 -3L-13 2M-9 -7L-7 0M0 -9V-1M9 -7L7 0M17 -3L13 2" stroke-width="2"/>',
  ],
  bottom: [
    `<path d="M-12 -7H12V16L0 9L-12 16Z"/><path d="M-7 -7H7V8L0 4L-7 8Z" ${ENAMEL}/>`,
    `<path d="M0 -8L9 4L0 16L-9 4Z"/><path d="M0 -2L5 4L0 10L-5 4Z" ${ENAMEL}/>`,
    ring(-6, 2) + ring(6, 10),
  ],
  left: SIDE,
  right: SIDE,
  front: [
    `<path d="M-20 -3H24L20 4H-24Z"/><path d="M-16 -1H18L16 2H-18Z" ${ENAMEL} stroke="none"/>`,
    [-1, 1]
      .map((side) => `<rect x="${side * 20.5 - 3.5}" y="-5" width="7" height="11"/>${rivet(side * 20.5)}`)
      .join(''),
    '<path d="M-26 -8Q0 28 26 -8" fill="none" stroke-width="3.4"/>' +
      '<path d="M-26 -8Q0 28 26 -8" fill="none" stroke="currentColor" stroke-width="2" stroke-dasharray="3 1.4"/>' +
      '<rect x="-11" y="5" width="22" height="8"/>',
  ],
};

function leaf(x: number, y: number, angle: number): string {
  return `<path d="M0 0Q4 -7 13 0Q4 7 0 0Z" transform="translate(${x} ${y}) rotate(${angle})"/>`;
}

/** A link of a chain: metal on a darker edge. */
function ring(x: number, y: number): string {
  const circle = (style: string) => `<circle cx="${x}" cy="${y}" r="6" fill="none" ${style}/>`;
  return circle('stroke-width="3"') + circle('stroke="currentColor" stroke-width="1"');
}

function rivet(x: number): string {
  return `<circle cx="${x}" r="1.4" fill="currentColor" stroke="none"/>`;
}
