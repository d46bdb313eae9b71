/** Emblems of the career, and three badges that go with them. */
export type EmblemPicture = 'rank' | 'medal' | 'coins' | 'rating' | 'merit';

/**
 * The colours of one metal. shade also draws the outlines and the lower edge of a plate, light the
 * highlights.
 */
export interface MetalTones {
  shade: string;
  light: string;
  mid: string;
}

const METAL = 'fill="url(#metal)"';
const ENAMEL = 'fill="url(#enamel)"';
/**
 * Indexed by the level, which starts at 0: level 3 reads IV, and level 9 takes the last entry.
 */
const NUMERALS = ['I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX', 'X'];

/** The drawings, in a space 240 wide with its middle at 120. They use the paints "metal" and "enamel" of the image. */
export const BODIES: Readonly<Record<EmblemPicture, (tones: MetalTones, level: number) => string>> = {
  rank: wingedShield,
  medal: ribbonMedal,
  coins: coin,
  rating: boltPlate,
  merit: chevronShield,
};

/**
 * Gives attributes, not an element. They can stand in a shape's own tag or in that of a group,
 * whose shapes then inherit them.
 */
export function framed({ shade }: MetalTones): string {
  return `${METAL} stroke="${shade}" stroke-width="1.4"`;
}

/**
 * Later elements cover earlier ones, so the order runs from the wings over the shield and its
 * enamel to the jewel and the chevrons. The level counts only through the tones: levels 3 to 6
 * share the silver ones and look the same.
 */
function wingedShield(tones: MetalTones): string {
  const { shade, light, mid } = tones;
  const wing = plate(
    '8,28 73,39 105,60 94,89 66,99 70,86 48,83 56,74 34,67 47,63 22,53 37,48 16,41',
    5,
    tones,
  );
  const feathers =
    `<g fill="none" stroke-linecap="round"><path stroke="${shade}" stroke-width="2.5" ` +
    'd="M17 40Q52 44 94 62M37 48Q64 52 94 68M47 63Q70 63 93 73M56 74Q76 72 92 78M70 86Q82 82 91 83M13 33Q56 38 97 57"/>' +
    `<path stroke="${light}" stroke-width="1.3" ` +
    'd="M22 37Q58 42 92 57M30 52Q62 54 89 66M42 66Q68 66 88 72M54 80Q74 76 88 78M70 94Q80 88 88 86"/></g>';
  const rivets = ['120 13', '88 40', '152 40', '91 72', '149 72'].map((place) => {
    const [x, y] = place.split(' ');
    return `<circle cx="${x}" cy="${y}" r="2"/>`;
  });
  // The matrix turns x into 240 - x, so the wing drawn on the left appears again on the right: its
  // tip at 8 lands at 232. The shield follows and covers the inner ends of both wings.
  return (
    `${wing}${feathers}<g transform="matrix(-1 0 0 1 240 0)">${wing}${feathers}</g>` +
    plate('120,5 148,17 164,38 161,67 149,88 120,112 91,88 79,67 76,38 92,17', 5, tones) +
    shape(
      '120,15 143,25 154,42 151,66 139,85 120,101 101,85 89,66 86,42 97,25',
      `${ENAMEL} stroke="${light}" stroke-width="1.3"`,
    ) +
    shape(
      '120,21 140,30 148,44 146,64 135,81 120,94 105,81 94,64 92,44 100,30',
      `fill="none" stroke="${mid}" stroke-dasharray="1 2"`,
    ) +
    `<g fill="${light}" stroke="${shade}" stroke-width=".8">${rivets.join('')}</g>` +
    shape('120,29 140,48 137,62 120,78 103,62 100,48', framed(tones)) +
    shape('120,31 120,55 101,48', `fill="${light}"`) +
    shape('120,55 138,49 135,61 120,76', `fill="${shade}"`) +
    shape('120,38 133,51 120,67 107,51', `${ENAMEL} stroke="${light}"`) +
    shape('120,41 120,53 110,53', 'fill="#87afb0"') +
    shape('120,53 130,53 120,64', 'fill="#0d222b"') +
    `<path d="M106 81 120 88 134 81M111 90 120 95 129 90" fill="none" stroke="${light}" stroke-width="1.8"/>`
  );
}

/**
 * The one body that reads the level itself, for its numeral. The ribbon comes first, because its
 * lower point at 58 has to vanish behind the plate, which begins at 40.
 */
function ribbonMedal(tones: MetalTones, level: number): string {
  const { shade, light, mid } = tones;
  return (
    shape('86,12 154,12 146,41 120,58 94,41', `${ENAMEL} stroke="${shade}" stroke-width="2"`) +
    `<g ${METAL}><rect x="86" y="12" width="68" height="4"/>` +
    `${shape('100,17 105,17 113,47 108,44')}${shape('135,17 140,17 132,44 127,47')}</g>` +
    plate('120,40 149,50 158,76 145,102 120,116 95,102 82,76 91,50', 3, tones) +
    `<circle cx="120" cy="77" r="26" ${ENAMEL} stroke="${light}" stroke-width="1.3"/>` +
    shape('106,75 120,56 134,75 120,68', framed(tones)) +
    `<path d="M103 84H110M130 84H137" stroke="${mid}"/>` +
    `<text x="120" y="94" fill="${light}" font-family="Georgia,serif" font-size="14" font-weight="bold" ` +
    `text-anchor="middle">${NUMERALS[level]}</text>`
  );
}

/** Gold, whatever the level. */
function coin(tones: MetalTones): string {
  // The dark disc lies 6 lower than the face and shows as the coin's thickness. The metal gradient
  // and the outer outline come from the tones, so the whole coin is gold only with the tones that
  // emblem picks from level 7 on.
  return (
    `<circle cx="120" cy="71" r="38" fill="#734213"/><circle cx="120" cy="65" r="38" ${framed(tones)}/>` +
    '<circle cx="120" cy="65" r="31" fill="#a96b24" stroke="#fff0b2" stroke-width="1.5"/>' +
    `<circle cx="120" cy="65" r="28" ${METAL} stroke="#623707" stroke-width="1.5" stroke-dasharray="1 2"/>` +
    shape('120,46 135,65 120,84 105,65', 'fill="#794717"') +
    shape('120,47 132,63 120,80 108,63', 'fill="#ffdf86"') +
    shape('120,47 120,63 108,63', 'fill="#fff7d4"') +
    shape('120,63 132,63 120,80', 'fill="#cf8b33"') +
    '<path d="M91 47A35 35 0 0 1 139 36" fill="none" stroke="#fff8d7" stroke-width="2"/>'
  );
}

/**
 * The bolt takes the same metal as the outer frame and stands out only because the enamel lies
 * between them.
 */
function boltPlate(tones: MetalTones): string {
  return (
    shape('90,85 90,51 120,28 150,51 150,85 120,107', framed(tones)) +
    shape('97,81 97,55 120,38 143,55 143,81 120,97', `${ENAMEL} stroke="${tones.light}"`) +
    shape('124,47 104,72 117,72 114,88 136,61 123,61', framed(tones))
  );
}

/**
 * With its edge 4 lower, the plate ends at 107 + 4 = 111, within the undecorated view box, which
 * ends at 8 + 114 = 122.
 */
function chevronShield(tones: MetalTones): string {
  return (
    plate('120,22 156,40 156,83 120,107 84,83 84,40', 4, tones) +
    shape('120,29 149,44 149,79 120,99 91,79 91,44', `${ENAMEL} stroke="${tones.light}"`) +
    shape('101,57 120,68 139,57 139,66 120,78 101,66', framed(tones)) +
    shape('107,74 120,82 133,74 133,80 120,88 107,80', framed(tones))
  );
}

/** Framed metal over its own dark edge, which gives it thickness. */
function plate(points: string, thickness: number, tones: MetalTones): string {
  // The edge has to come before the metal, which leaves only a strip of it visible below.
  const edge = shape(points, `fill="${tones.shade}" transform="translate(0 ${thickness})"`);
  return edge + shape(points, framed(tones));
}

/**
 * style holds whole attributes, not CSS, and goes into the tag as it stands. Without it the
 * polygon takes the paint of the group around it, as the stripes on the medal's ribbon do.
 */
function shape(points: string, style = ''): string {
  return `<polygon points="${points}" ${style}/>`;
}
