import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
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

test('a full file takes in nobody new, and keeps what the others change', async () => {
  const tables = openTables(join(folder, 'full.json'));
  const texts = tables.table<{ id: string; text: string }>('texts');
  texts.set('a', { id: 'a', text: 'x'.repeat(16e6) });
  await tables.save();
  expect(() => texts.set('b', { id: 'b', text: '' })).toThrow('平台已存满');
  texts.set('a', { id: 'a', text: '' });
  await tables.save();
  texts.set('b', { id: 'b', text: '' });
});

test.each([
  ['{"accounts": [{"id": "a", ', []],
  ['[]', []],
  ['{"accounts": {"id": "a"}}', []],
  ['{"accounts": [null, {"id": "a"}, {"name": "b"}]}', ['a']],
])('of the damaged file %s is used what can be read, and a copy kept', async (text, ids) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const place = mkdtempSync(join(folder, 'damaged-'));
  const path = join(place, '1.json');
  writeFileSync(path, text);
  const tables = openTables(path);
  tables.table('accounts').set('new', { id: 'new' });
  await tables.save();
  expect([...openTables(path).table('accounts').keys()]).toEqual([...ids, 'new']);
  const copies = readdirSync(place).filter((name) => name !== '1.json');
  expect(copies.map((name) => readFileSync(join(place, name), 'utf8'))).toEqual([text]);
});
