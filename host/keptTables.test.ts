/*
 * Exercises openTables on real files in one temporary folder. A restart is played by opening the
 * same path again: every call reads the file anew and shares no memory with earlier ones, so what
 * a later opening shows has gone through save and the disk.
 */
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
  // Here accounts is not asked for, so save has to carry it over from what was read at the
  // opening.
  second.table('players').delete('a');
  await second.save();
  const third = openTables(path);
  expect([...third.table('players').keys(), ...third.table('accounts').keys()]).toEqual(['b']);
});

test('a full file takes in nobody new, and of the others no more than as much again', async () => {
  const tables = openTables(join(folder, 'full.json'));
  const texts = tables.table<{ id: string; text: string }>('texts');
  const write = (id: string, length: number) => texts.set(id, { id, text: 'x'.repeat(length) });
  write('a', 0);
  write('b', 0);
  // An entry with empty text takes 20 characters and the empty file 2, so the size goes from 42 to
  // 16,000,042. That is too much for a newcomer, while b may still grow by 15e6 but not by 16e6,
  // which would pass 32e6.
  write('a', 16e6);
  expect(() => write('c', 0)).toThrow('平台已存满');
  expect(() => write('b', 16e6)).toThrow('平台已存满');
  write('b', 15e6);
  await tables.save();
  expect(() => openTables(join(folder, 'full.json')).table('texts').set('c', { id: 'c' })).toThrow();
  // Shrinking is allowed at any size. It brings the file down to about 15e6 characters, and so c
  // fits in.
  write('a', 0);
  write('c', 0);
});

test('one writing serves all who come together, though each is heard in a turn of its own', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const path = join(folder, 'busy.json');
  const tables = openTables(path);
  const numbers = tables.table('numbers');
  const saved: Promise<void>[] = [];
  for (let i = 0; i < 50; i++) {
    numbers.set(`${i}`, { id: `${i}` });
    saved.push(tables.save());
    // Only setTimeout is faked, so setImmediate still ends a real turn of the event loop, while
    // the timer that save waits for stands still.
    await new Promise(setImmediate);
  }
  expect(new Set(saved).size).toBe(1);
  vi.runAllTimers();
  vi.useRealTimers();
  await saved[0];
  expect(openTables(path).table('numbers').size).toBe(50);
});

test.each([
  ['{"accounts": [{"id": "a", ', []],
  ['[]', []],
  ['{"accounts": {"id": "a"}}', []],
  ['{"accounts": [null, {"id": "a"}, {"name": "b"}]}', ['a']],
])('of the damaged file %s is used what can be read, and a copy kept', async (text, ids) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // A folder for each case, so that the listing below finds no copies of the others.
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
