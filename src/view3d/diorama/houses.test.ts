/*
 * Checks the merged mesh of the houses against their plots and the ground. Scene y is map y
 * negated, hence the minus signs.
 */
import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { makeHouses } from './houses';

test('each house stands on its plot, and no wall ends above the slope', () => {
  const { position } = makeHouses(T, 'oasis').geometry.attributes;
  const corners = Array.from({ length: position.count }, (_, i) =>
    new Vector3().fromBufferAttribute(position, i),
  );
  for (const { x, y, w, h } of T.buildings) {
    const house = corners.filter((c) => c.x >= x && c.x <= x + w && -c.y >= y && -c.y <= y + h);
    // Houses have equally many corners, so each plot must hold an equal share of them.
    expect(house).toHaveLength(corners.length / T.buildings.length);
    const foot = Math.min(...house.map(({ z }) => z));
    for (const corner of house) expect(foot).toBeLessThan(T.heightAt(corner.x, -corner.y));
  }
});
