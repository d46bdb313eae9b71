/**
 * Converts colours between `#rrggbb` text and hue, saturation and lightness, and builds the
 * swatches from the latter. `toHsl` leaves its numbers unrounded and `hsl` rounds only at the end,
 * so that a colour survives the way there and back.
 */
const NEUTRALS = ['#ffffff', '#dcdcdc', '#ababab', '#737373', '#444444', '#222222', '#080808', '#f2eee3'];
const HUES = 14;
/** Saturation and lightness of each hue's swatches. */
const SHADES = [
  [65, 35],
  [75, 52],
  [50, 68],
  [32, 82],
] as const;

export interface Hsl {
  /** Degrees. */
  hue: number;
  /** Percent, as lightness. */
  saturation: number;
  lightness: number;
}

/** The colours to begin with. */
export function colorPresets(): string[] {
  const colors = [...NEUTRALS];
  for (let i = 0; i < HUES; i += 1) {
    const hue = (i * 360) / HUES;
    for (const [saturation, lightness] of SHADES) colors.push(hsl({ hue, saturation, lightness }));
  }
  return colors;
}

export function hsl({ hue, saturation, lightness }: Hsl): string {
  const light = lightness / 100;
  const reach = (saturation / 100) * Math.min(light, 1 - light);
  // Hue 0 with 65 and 35 percent has a reach of 0.2275: red is 0.35 + 0.2275, or 147 of 255, green
  // and blue are 0.35 - 0.2275, or 31, which makes `#931f1f`.
  const channel = (offset: number) => {
    const k = (offset + hue / 30) % 12;
    const value = light - reach * Math.max(-1, Math.min(k - 3, 9 - k, 1));
    return Math.round(value * 255)
      .toString(16)
      .padStart(2, '0');
  };
  return `#${channel(0)}${channel(8)}${channel(4)}`;
}

/** Greys have no hue. */
export function toHsl(color: string): Hsl {
  const [red, green, blue] = channelsOf(color).map((value) => value / 255);
  const most = Math.max(red, green, blue);
  const range = most - Math.min(red, green, blue);
  const light = most - range / 2;
  // Returns before the divisions by `range`, which would be by zero.
  if (range === 0) return { hue: 0, saturation: 0, lightness: 100 * light };
  let sector = 4 + (red - green) / range;
  // Adding 6 keeps the hue from going negative: `#ff00ff` gives (6 - 1) % 6 = 5, or 300 degrees.
  if (most === red) sector = (6 + (green - blue) / range) % 6;
  else if (most === green) sector = 2 + (blue - red) / range;
  return {
    hue: 60 * sector,
    saturation: (100 * range) / (1 - Math.abs(2 * light - 1)),
    lightness: 100 * light,
  };
}

/** Red, green and blue, 0 to 255. */
export function channelsOf(color: string): number[] {
  return [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16));
}
