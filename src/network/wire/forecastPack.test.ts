/*
 * Packs forecasts into bytes with `packForecast` and reads them back with `unpack`, to pin the
 * size, the precision and the limits of both forms. Refusals are tested from each end: rows that
 * the packer rejects, and hand-built bytes, sealed without the packer, that the reader rejects.
 */
import { expect, test } from 'vitest';
import { seal } from './envelope';
import type { BattleForecast, ForecastRow } from './forecastPack';
import { OrvaneRiVoWire } from './wireModule';

const { packForecast, unpack } = OrvaneRiVoWire;
const POSES = 0x4f524601;
const POSITIONS = 0x4f524602;

function forecast(rows: ForecastRow[], members: object = {}): BattleForecast {
  return { type: 'battle.forecast', epoch: 'e', base: 0, tracks: [['a', rows]], ...members };
}

function still(count: number, step: number): ForecastRow[] {
  return Array.from({ length: count }, (_, i) => [i * step, 1, 2, 3, 0]);
}

test('poses arrive to an eighth of a unit, and turns go the short way round', () => {
  const rows = [
    [10, 1.3, 2, 0, 3.1],
    [10.5, 2.34, -2.06, 0.5, -3.1],
  ];
  const packet = forecast(rows, { base: 9.5 });
  const bytes = packForecast(packet);
  // Eight bytes stand before the header; the track takes 1 for its row count, 4 * 8 for the origin
  // and 2 * 10 for its rows.
  expect(bytes.length).toBe(8 + '[{"type":"battle.forecast","epoch":"e","base":9.5},["a"]]'.length + 33 + 20);
  // Differences count from the first row: 2.34 - 1.3 is 8.32 eighths, rounded to 8, so x returns
  // as 2.3. The turn from 3.1 to -3.1 wraps to 0.083, and the sum isn't wrapped back below pi.
  expect(unpack(bytes)).toEqual({
    ...packet,
    tracks: [
      [
        'a',
        [
          [10, 1.3, 2, 0, 3.1],
          [10.5, 2.3, -2, 0.5, 3.1 + 0.083],
        ],
      ],
    ],
  });
});

test('positions alone reach 8 seconds ahead', () => {
  const rows = [
    [0, 5, 5],
    [8, 6, 5],
  ];
  const packet = forecast(rows, { positionsOnly: true });
  expect(unpack(packForecast(packet))).toEqual(packet);
});

// Limits are passed by the least step: 2.001 s gives offset 2001 where 2000 is the most, and 4097
// - 1 gives 32768 eighths where an int16 ends at 32767. Positions alone refuse rows of five
// numbers, since they need three.
test.each<[message: string, rows: ForecastRow[], members?: object]>([
  ['Invalid forecast row count', still(1, 0.1)],
  ['Invalid forecast row count', still(22, 0.01)],
  ['Invalid forecast row', still(2, 2.001)],
  ['Invalid forecast row', still(2, -0.1)],
  ['Invalid forecast row', still(2, 0.1), { base: Number.NaN }],
  ['Invalid forecast row', still(2, 0.1), { positionsOnly: true }],
  ['Invalid forecast row', [...still(1, 0), [0.1, 1, 2, 3, Number.NaN]]],
  ['Forecast displacement too large', [...still(1, 0), [0.1, 4097, 2, 3, 0]]],
])('no forecast is packed that doesn’t fit: %s', (message, rows, members) => {
  expect(() => packForecast(forecast(rows, members))).toThrow(message);
});

const HEAD = { type: 'battle.forecast', base: 0 };
/**
 * Four float64 zeros, which also serve as filler where rows would follow.
 */
const ORIGIN = Array<number>(32).fill(0);

// The checks run in a fixed order, so each message needs all earlier parts to be good. `ORIGIN`
// alone is one byte short of a track's 33; 0xf0, 0x7f end a little-endian infinity; 0xd1, 0x07 are
// 2001 ms; a lone 0 is left unread when no ids are named.
test.each<[message: string, magic: number, header: unknown, tracks: number[]]>([
  ['Invalid forecast metadata', POSES, [null, []], []],
  ['Invalid forecast metadata', POSES, [{ ...HEAD, type: 'battle.frame' }, []], []],
  ['Invalid forecast metadata', POSES, [{ ...HEAD, base: '0' }, []], []],
  ['Invalid forecast metadata', POSES, [HEAD], []],
  ['Invalid forecast schema', POSITIONS, [HEAD, []], []],
  ['Invalid forecast schema', POSES, [{ ...HEAD, positionsOnly: true }, []], []],
  ['Truncated forecast', POSES, [HEAD, ['a']], ORIGIN],
  ['Truncated forecast', POSES, [HEAD, ['a']], [2, ...ORIGIN, 0]],
  ['Invalid forecast row count', POSES, [HEAD, ['a']], [22, ...ORIGIN]],
  ['Invalid forecast origin', POSES, [HEAD, ['a']], [2, 0, 0, 0, 0, 0, 0, 0xf0, 0x7f, ...ORIGIN]],
  ['Invalid forecast time', POSES, [HEAD, ['a']], [2, ...ORIGIN, 0xd1, 0x07, ...ORIGIN]],
  ['Invalid forecast length', POSES, [HEAD, []], [0]],
  ['Invalid forecast header', POSES, [HEAD, []], Array(2 ** 21).fill(0)],
])('a forecast is refused: %s', (message, magic, header, tracks) => {
  expect(() => unpack(seal(magic, JSON.stringify(header), new Uint8Array(tracks)))).toThrow(message);
});
