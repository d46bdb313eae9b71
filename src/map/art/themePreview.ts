/*
 * Draws a theme's card as one SVG string: ground, two ridges in the theme's colours, and in front
 * either a pond with a palm or a row of icons.
 */
import { definitions, get, type ThemeId } from '../../rules/battlefield/mapThemes';
import type { PropKind } from '../../rules/battlefield/themeProps';
import { propIcon } from './propIcons';

/**
 * A palm and a pond are no prop kinds here, so the oasis list stays empty and preview puts
 * POND_AND_PALM in its place.
 */
const SHOWN: Readonly<Record<ThemeId, readonly PropKind[]>> = {
  oasis: [],
  dunes: ['sandstone', 'cactus'],
  snow: ['pine', 'ice'],
  mud: ['maple', 'mangrove', 'reed'],
  crystal: ['crystal', 'crystal', 'crystal'],
  dream: ['rainbow', 'cake', 'lollipop'],
  neon: ['cityBlock', 'neonTower', 'billboard'],
  warzone: ['rubble', 'ruinedWall', 'burntFrame'],
};

const POND_AND_PALM =
  '<ellipse cx="103" cy="49" rx="29" ry="8" fill="#8fc7c7"/>' +
  '<path d="M32 50 37 26M37 26Q11 16 15 33M37 26Q58 11 62 28M37 26Q32 6 22 16" fill="none" stroke="#466c53" ' +
  'stroke-width="5" stroke-linecap="round"/>';

/** The card of a theme for the choice of the map. */
export function preview(id: string): string {
  const { base, hill, shade } = get(id);
  // An unknown id lends the first theme's colours, but none of its things.
  const theme = definitions.find((definition) => definition.id === id)?.id;
  // The origins lie at x = 36, 93 and 150 in a drawing 180 wide. A fourth kind would land at 207,
  // beyond the edge.
  const things = (theme ? SHOWN[theme] : []).map(
    (kind, i) => `<g transform="translate(${36 + 57 * i} 32) scale(.55)">${propIcon(kind)}</g>`,
  );
  return (
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 180 62" aria-hidden="true">' +
    `<rect width="180" height="62" fill="${base}"/>` +
    `<path d="M0 42Q30 0 90 29T180 17V62H0Z" fill="${hill}"/>` +
    `<path d="M0 54Q65 20 110 47T180 33V62H0Z" fill="${shade}"/>` +
    `${theme === 'oasis' ? POND_AND_PALM : things.join('')}</svg>`
  );
}
