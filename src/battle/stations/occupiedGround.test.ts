/*
 * Checks the coarse squares behind isCrowded against the exact discs behind isFree, in one
 * direction: a crowded point must never be free.
 */
import { expect, test } from 'vitest';
import { emptyGround, isCrowded, isFree, occupy, stationRadius } from './occupiedGround';

test('nobody finds room where the ground counts as crowded', () => {
  const ground = emptyGround();
  // Stations as close as they get, soldiers and now and then a vehicle.
  for (let i = 0; i < 200; i++) {
    // Two soldiers need 5 + 5 + 3 = 13 between centres, so 13.1 just fits.
    const place = { x: 40 + (i % 20) * 13.1, y: 40 + Math.floor(i / 20) * 13.1 };
    occupy(ground, place, stationRadius(i % 9 === 0 ? 'vehicle' : 'infantry'));
  }
  let crowded = 0;
  for (let x = 0.5; x < 360; x += 1.7) {
    for (let y = 0.5; y < 230; y += 1.7) {
      if (!isCrowded(ground, { x, y })) continue;
      crowded++;
      expect(isFree(ground, { x, y }, stationRadius('infantry'))).toBe(false);
    }
  }
  // Keeps the loop from passing because hardly any point was crowded.
  expect(crowded).toBeGreaterThan(8000);
});
