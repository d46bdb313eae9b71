/*
 * Checks that the address parameter wins over the folder, that suffixes are cut off, and that an
 * address without either gives the bare release.
 */
import { expect, test } from 'vitest';
import { versionLabel } from './versionLabels';

test.each([
  ['?gameVersion=v153-beta', '/v7/game/', '版本号 0.99 v153'],
  ['', '/v140_rc/offline/game/', '版本号 0.99 v140'],
  ['', '/offline/game/', '版本号 0.99'],
])('the version comes from %s%s', (search, pathname, label) => {
  expect(versionLabel({ search, pathname })).toBe(label);
});
