/*
 * Writes values to a tape and reads them back in the same order, which is the only way to find
 * them again. Covered are the copy rule, the growth of the tape and records that are written once.
 */
import { expect, test } from 'vitest';
import { openTape, readTape, write, writeFields, writeNumber, writeOnce } from './tape';

const through = (...values: unknown[]) => {
  // A single cell, so that the tape has to grow while it is written.
  const tape = openTape(new Float64Array(1));
  for (const value of values) write(tape, value);
  const reader = readTape(tape);
  return values.map(() => reader.read());
};

test('values come back as a recording copies them', () => {
  // With 30 keys it takes the path for long records, which begins at 12.
  const long = Object.fromEntries(Array.from({ length: 30 }, (_, i) => [`key${i}`, i % 2 ? i : { i }]));
  const values = [
    0,
    -0.5,
    1e13,
    '',
    '战',
    true,
    false,
    null,
    [],
    {},
    [[1], 'a'],
    { 7: { a: 1 }, b: [{}] },
    long,
  ];
  expect(through(...values)).toStrictEqual(values);
  const odd = { gone: undefined, path: [1], kept: { nav: 1, x: Number.NaN }, list: [undefined, new Map()] };
  expect(through(odd, odd, undefined)).toStrictEqual([
    ...Array(2).fill({ kept: { x: null }, list: [null, {}] }),
    undefined,
  ]);
  // -1e15 is also the cell that stands for null, so numbers this low are written as NaN and read
  // as null.
  expect(through(Number.NaN, -Infinity, -1e15)).toEqual([null, null, null]);
});

test('a record that is written once is one record for the reader', () => {
  const [tape, wreck] = [openTape(), { id: 'wreck' }];
  writeOnce(tape, wreck, 'wreck');
  writeNumber(tape, 5);
  writeFields(tape, { a: 1, b: 'x' }, ['b', 'c']);
  writeOnce(tape, wreck, 'wreck');
  const reader = readTape(tape);
  const first = reader.read();
  expect([first, reader.number(), reader.read(), reader.read()]).toEqual([wreck, 5, 'x', undefined]);
  // The same object, not an equal copy.
  expect(reader.read()).toBe(first);
  expect(reader.atEnd()).toBe(true);
});
