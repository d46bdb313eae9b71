import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { openTables } from './keptTables';

const folder = mkdtempSync(join(tmpdir(), 'orvane-kept-'));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

test('tables outlive a restart, also those that nobody has asked for since', async () => {
  const path = join(folder, 'new/4170.json');
  const first = openTables(path);
  first.table('players').set('a', { id: 'a' });
  first.table('accounts').set('b', { id: 'b' });
  await first.save();
  const second = openTables(path);
  second.table('players').delete('a');
  await second.save();
  const third = openTables(path);
  expect([...third.table('players').keys(), ...third.table('accounts').keys()]).toEqual(['b']);
});

test('a damaged file is put aside and stops nobody', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const path = join(folder, 'damaged.json');
  writeFileSync(path, '{"accounts": [{"id": "a", ');
  const tables = openTables(path);
  tables.table('accounts').set('b', { id: 'b' });
  await tables.save();
  expect([...openTables(path).table('accounts').keys()]).toEqual(['b']);
  expect(readdirSync(folder)).toContainEqual(expect.stringMatching(/^damaged\.json\.unreadable-\d+$/));
});
