/*
 * Checks how deviceProfile sorts devices into tablets, phone tiers and desktops, and how
 * applyRendering then changes the picture rate and pixel ratio. Each case lays a few facts over a
 * plain desktop, so only what it names can change the result.
 */
import { expect, test } from 'vitest';
import { applyRendering, type DeviceFacts, deviceProfile } from './deviceTier';

const DESKTOP: DeviceFacts = { query: '', coarsePointer: false, width: 1280, height: 800, userAgent: '' };

// Both limits are inclusive: 600 by 1400 still passes, while 599 or 1401 falls out and leaves a
// desktop with its interval of 15.
test.each([
  { width: 600, height: 1400, tablet: true },
  { width: 1400, height: 600, tablet: true },
  { width: 599, height: 1000, tablet: false },
  { width: 800, height: 1401, tablet: false },
])('a touch screen of $width by $height is a tablet: $tablet', ({ tablet, ...size }) => {
  const profile = deviceProfile({ ...DESKTOP, ...size, coarsePointer: true });
  expect(profile).toMatchObject({ enabled: tablet, tablet });
  expect(profile.renderInterval).toBe(tablet ? 1000 / 60 : 15);
});

/**
 * The highest values that still count as weak. Both must be known, since a missing one counts as 0
 * and never as weak.
 */
const WEAK = { memory: 1, processors: 2 };

// An old engine makes Android 6 very old but Android 10 only constrained. A compat of full lifts
// the first to constrained, because the engine is still old. LEGACY in capitals is ignored, and
// without android=1 this device is no phone, so no tier holds.
test.each([
  ['Android 6; Chrome/79.0', {}, 'very-old'],
  ['Android 6; Chrome/80.0', WEAK, 'very-old'],
  ['Android 6; Chrome/80.0', {}, 'quality'],
  ['Android 9; Chrome/90.0', WEAK, 'constrained'],
  ['Android 10; Chrome/79.0', {}, 'constrained'],
  ['Android 10; Chrome/90.0', WEAK, 'quality'],
  ['Android 12; Chromium/120.0', {}, 'quality'],
  ['Macintosh', {}, 'quality'],
  ['Android 6; Chrome/79.0', { query: '?android=1&compat=full' }, 'constrained'],
  ['Android 12; Chrome/120.0', { query: '?android=1&compat=legacy' }, 'very-old'],
  ['Android 12; Chrome/120.0', { query: '?android=1&compat=LEGACY' }, 'quality'],
  ['Android 6; Chrome/79.0', { query: '?compat=legacy' }, null],
])('a phone with %s and %o draws as %s', (userAgent, facts, tier) => {
  // The facts come last, so a query in a case replaces ?android=1 as a whole.
  const profile = deviceProfile({ ...DESKTOP, query: '?android=1', userAgent, ...facts });
  expect({
    'very-old': profile.veryOld,
    constrained: profile.constrainedFull,
    quality: profile.qualityDefault,
  }).toEqual({
    'very-old': tier === 'very-old',
    constrained: tier === 'constrained',
    quality: tier === 'quality',
  });
  expect(profile.compatibilityTier).toBe(tier === 'very-old' ? 'legacy' : 'full');
});

// The longer interval wins: legacy allows 1000 / 24, about 41.7 ms, so smooth motion at 16.7 ms
// changes nothing there. High resolution gives 2 on either tier.
test.each([
  ['full', { smoothMotion: true, highResolution: true }, 60, 2],
  ['full', { smoothMotion: false, highResolution: false }, 30, 1],
  ['legacy', { smoothMotion: true, highResolution: false }, 24, 0.75],
  ['legacy', { smoothMotion: true, highResolution: true }, 24, 2],
])('a phone of the tier "%s" with %o draws %i pictures a second', (tier, options, rate, pixelRatio) => {
  const profile = deviceProfile({ ...DESKTOP, query: `?android=1&compat=${tier}` });
  applyRendering(profile, options);
  expect(profile).toMatchObject({ renderInterval: 1000 / rate, pixelRatio });
});

test('a desktop draws as before, whatever the player chooses', () => {
  const profile = deviceProfile(DESKTOP);
  applyRendering(profile, { smoothMotion: false, highResolution: false });
  expect(profile).toMatchObject({ renderInterval: 15, pixelRatio: 2 });
});
