/*
 * Checks where a parachuting scout is shown at given moments of his descent, and where mist
 * gathers on a slope.
 */
import { expect, test } from 'vitest';
import { parachutePose } from './airlift';
import { mistSites } from './groundMist';

const terrain = { heightAt: (x: number) => x / 100 };
const scout = {
  x: 1000,
  y: 600,
  alive: true,
  descentStart: 20,
  landAt: 30.4,
  jumpDelay: 0.4,
  dropOrigin: { x: 800, y: 500 },
  releaseVelocity: 100,
};

test('a scout jumps after his delay, further along the track, and comes down on his landing point', () => {
  expect(parachutePose(scout, 20.3, terrain).visible).toBe(false);
  // The jump comes at 20 + 0.4 = 20.4, and by then the release point has moved 100 * 0.4 = 40
  // units, from x 800 to 840.
  expect(parachutePose(scout, 20.4, terrain)).toMatchObject({
    visible: true,
    x: 840,
    y: 500,
    z: 168,
    open: 0,
  });
  // Five of the ten seconds have passed, so the altitude is half of 8 + 160 - 10 = 158, while x
  // may swing up to 7 units around 920.
  const halfway = parachutePose(scout, 25.4, terrain);
  expect(Math.abs(halfway.x - 920)).toBeLessThanOrEqual(7);
  expect(halfway).toMatchObject({ altitude: 79, open: 1 });
  expect(parachutePose(scout, 30.4, terrain)).toMatchObject({ visible: false, altitude: 0 });
});

test('mist gathers on low ground, and in the middle last', () => {
  // The ground sinks as y grows, so the low sites are those with a large y.
  const field = { WIDTH: 900, HEIGHT: 600, inside: () => true, heightAt: (_x: number, y: number) => 600 - y };
  const sites = mistSites(field);
  expect(sites).toHaveLength(6);
  expect(sites.slice(0, 5).every((site) => site.y >= 400 && site.salt % 3 !== 0)).toBe(true);
  expect(sites[5]).toMatchObject({ x: 450, y: 300, salt: 173 });
  expect(mistSites({ ...field, inside: (x) => x !== 450 })).toHaveLength(5);
});
