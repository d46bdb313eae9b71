/**
 * Draws round faction flags as SVG text, on a square of 60 by 60 that is clipped to a disc. The
 * drawings are put together once, when the module loads, from small helpers that return markup;
 * flag then only looks one up and wraps it, and flagImage encodes the result as a data address.
 * This colour has to stand before the table, because star reads it while the table is being built.
 */
const GOLD = '#f5d569';

const FIELDS: Readonly<Record<string, string>> = {
  china: china(),
  soviet: soviet(),
  russia: bands('#fff', '#365eb7', '#c54243'),
  india: bands('#d69b55', '#fff', '#538964') + wheel(),
  usa: usa(),
  europe: europe(),
  middle_east: middleEast(),
  random:
    field('#627b77') +
    '<text x="30" y="43" fill="#fff" font-family="sans-serif" font-size="40" font-weight="bold" ' +
    'text-anchor="middle">?</text>',
};

/**
 * The round flag of a faction as the text of a vector image. Besides the factions there are "russia", which the
 * Soviet side flies in the 2030 era, and "random". Any other id gives the bare ring.
 */
export function flag(id: string): string {
  // Looks at own keys alone, so an id such as "constructor" gives the bare ring and not something
  // inherited.
  const drawing = Object.hasOwn(FIELDS, id) ? FIELDS[id] : '';
  return (
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 60 60" aria-hidden="true">' +
    '<clipPath id="flag-disc"><circle cx="30" cy="30" r="29"/></clipPath>' +
    `<g clip-path="url(#flag-disc)">${drawing}</g>` +
    '<circle cx="30" cy="30" r="29" fill="none" stroke="#ffffff" stroke-width="2"/></svg>'
  );
}

/** The flag as the address of an image, which needs nothing of the page around it. */
export function flagImage(id: string): string {
  // The encoding is needed: the bare # of a colour would start a fragment and cut the image off.
  return `data:image/svg+xml,${encodeURIComponent(flag(id))}`;
}

function china(): string {
  const small = [
    [32, 14],
    [39, 22],
    [39, 32],
    [32, 40],
  ];
  return field('#bd3a34') + star(20, 24, 9) + small.map(([x, y]) => star(x, y, 3)).join('');
}

function soviet(): string {
  return (
    field('#aa3638') +
    star(28, 14, 5) +
    '<path d="M21 29 40 45M19 36 31 22M29 23C57 44 31 57 17 40" fill="none" stroke="#f4d66d" stroke-width="4"/>'
  );
}

function usa(): string {
  const stripes = count(7).map((k) => `<rect y="${9 * k}" width="60" height="4.5" fill="#a84c4a"/>`);
  // Three rows of three, with centres at 7, 16 and 25 in both directions.
  const stars = count(9).map((k) => star(7 + 9 * (k % 3), 7 + 9 * Math.floor(k / 3), 2));
  return `${field('#f6f3ef')}${stripes.join('')}<rect width="31" height="33" fill="#4c6280"/>${stars.join('')}`;
}

function europe(): string {
  const stars = count(12).map((k) => {
    // Steps of 30 degrees; k = 0 sits at the bottom, at 30,47.
    const angle = (k * Math.PI) / 6;
    return star(30 + 17 * Math.sin(angle), 30 + 17 * Math.cos(angle), 2.5);
  });
  return field('#456796') + stars.join('');
}

function middleEast(): string {
  return (
    field('#558277') +
    '<path d="M38 15A17 17 0 1 0 38 45A15 15 0 0 1 38 15Z" fill="#f5eee0"/>' +
    star(40, 30, 5)
  );
}

function wheel(): string {
  // Each line crosses the whole wheel, so 12 of them at 15 degrees make 24 spokes.
  const spokes = count(12).map(
    (k) => `<path d="M30 22V38" stroke-width=".7" transform="rotate(${15 * k} 30 30)"/>`,
  );
  return `<g fill="none" stroke="#365276"><circle cx="30" cy="30" r="8"/>${spokes.join('')}</g>`;
}

function field(color: string): string {
  return `<rect width="60" height="60" fill="${color}"/>`;
}

function bands(...colors: string[]): string {
  return colors.map((color, i) => `<rect y="${20 * i}" width="60" height="20" fill="${color}"/>`).join('');
}

function star(x: number, y: number, radius: number): string {
  const points = count(10).map((i) => {
    // Starts at the top and goes on by 36 degrees; odd points lie at 0.4 of the radius, which
    // leaves five tips.
    const angle = ((-90 + 36 * i) * Math.PI) / 180;
    const distance = i % 2 ? 0.4 * radius : radius;
    return `${round(x + Math.cos(angle) * distance)},${round(y + Math.sin(angle) * distance)}`;
  });
  return `<polygon points="${points.join(' ')}" fill="${GOLD}"/>`;
}

function count(n: number): number[] {
  return Array.from({ length: n }, (_, i) => i);
}

function round(value: number): number {
  return Math.round(value * 100) / 100;
}
