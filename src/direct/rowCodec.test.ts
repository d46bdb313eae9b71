/*
 * Runs frames of patches through an encoder, clones the answer as if it had travelled, and expects
 * a decoder to give back the same values, down to the sign of zero. The first cases look at the
 * coded cells themselves, later ones at long runs with removals, missed frames and repeated rows,
 * and at packets that a receiver must refuse. Both ends remember earlier frames, so the order of
 * calls within a test matters. The pose sampler, which holds some columns back, is tested by
 * itself.
 */
import { expect, test } from 'vitest';
import type { FrameCell, PatchRow } from '../battle/players/frameColumns';
import type { BattleFrame, BattlePacket } from '../network/wire/battlePackets';
import type { TargetBeam } from '../records/battleTypes';
import { seededRandom } from '../rules/seededRandom';
import { createPoseSampler } from './poseSampler';
import { createRowCodec } from './rowCodec';

const SNAPSHOT = { type: 'battle.snapshot', state: { elapsed: 0 } } as BattlePacket;

/**
 * The changes are spread last, so they win over every default and even over the patches.
 */
function frame(patches: PatchRow[], changes: Partial<BattleFrame> = {}): BattleFrame {
  const empty = { added: [], changed: [], removed: [], targetBeams: [], result: null, phase: 'running' };
  return { type: 'battle.frame', elapsed: 0, ...empty, patches, ...changes } as unknown as BattleFrame;
}

function patchesOf(packet: BattlePacket): PatchRow[] {
  return (packet as BattleFrame).patches;
}

/** What a line carries of one cell, value after value. */
function sent(values: FrameCell[]): FrameCell[][] {
  // One encoder for the whole run, since a cell is coded against those before it.
  const encoder = createRowCodec();
  return values.map((value) => patchesOf(encoder.process(frame([['a', 7, value]])))[0].slice(1));
}

// Column 7 marks a plain value, 71 (7 + 64) a difference and 135 (7 + 128) a change of the
// difference, so 10, 10.5, 11 goes out as 10, 0.5, 0. From 0 to -0 the sum would come out as +0
// and lose the sign, so the value is sent plainly. After null there is no number to count from.
test.each<[string, FrameCell[], FrameCell[][]]>([
  [
    'steady motion',
    [10, 10.5, 11],
    [
      [7, 10],
      [71, 0.5],
      [135, 0],
    ],
  ],
  [
    'a difference that would not give the number back',
    [0.2, 0.9],
    [
      [7, 0.2],
      [7, 0.9],
    ],
  ],
  [
    'another zero',
    [0, -0],
    [
      [7, 0],
      [7, -0],
    ],
  ],
  [
    'a number that comes and goes',
    [5, null, 6],
    [
      [7, 5],
      [7, null],
      [7, 6],
    ],
  ],
  [
    'words',
    ['ready', 'firing', true],
    [
      [7, 'ready'],
      [7, 'firing'],
      [7, true],
    ],
  ],
])('%s: %o', (_, values, cells) => {
  expect(sent(values)).toEqual(cells);
});

test('every value arrives bit by bit, whoever comes and goes meanwhile', () => {
  const encoder = createRowCodec();
  const decoder = createRowCodec(true);
  const values = [
    0,
    -0,
    0.1,
    0.2,
    0.30000000000000004,
    1e300,
    -1e300,
    null,
    'x',
    3,
    3,
    Number.MIN_VALUE,
    7,
    -0,
    0,
  ];
  // A fixed sequence, so that a failure can be repeated.
  let state = 1;
  for (let i = 0; i < 3000; i++) {
    state = (state * 48271) % 2147483647;
    const id = `u${state % 3}`;
    const value = i % 4 === 0 ? state / 1e5 : values[state % values.length];
    const rows: PatchRow[] = [[id, 1 + (state % 2), value, 39, i * 0.1]];
    // The actor removed is the very one whose row the frame carries: both ends must forget him
    // before they work on that row.
    const removed = i % 50 === 0 ? [id] : [];
    const given = frame(rows, { removed });
    const before = structuredClone(given);
    // The decoder writes into the packet it is given; without the clone it would change rows that
    // the encoder keeps for this frame.
    const back = decoder.process(structuredClone(encoder.process(given)));
    expect(given).toEqual(before);
    patchesOf(back)[0].forEach((cell, j) => {
      expect(Object.is(cell, rows[0][j])).toBe(true);
    });
    expect(back).not.toHaveProperty('rowCodec');
  }
  expect(encoder.size()).toBeGreaterThan(0);
  for (const codec of [encoder, decoder]) codec.process(SNAPSHOT);
  expect([encoder.size(), decoder.size()]).toEqual([0, 0]);
});

test('lines in step share their rows, and whoever has missed frames understands them again', () => {
  const random = seededRandom(3);
  const truth = Array.from({ length: 12 }, () => [0, 0, 0]);
  const changed = truth.map((cells) => cells.map(() => 0));
  // How many of a hundred frames in a row don't reach them.
  const lines = [0, 3, 10].map((gap) => {
    return { gap, encoder: createRowCodec(), decoder: createRowCodec(true), page: new Map(), pass: 0 };
  });
  const alone = createRowCodec();
  let together = 0;
  for (let pass = 1; pass <= 600; pass++) {
    for (const [i, cells] of truth.entries()) {
      for (const column of cells.keys()) {
        // Some move all the time, others hardly ever.
        if (random() > 0.9 / (1 + i * column)) continue;
        // Actor 3 moves by 3 each time, which favours second differences; the random fraction in
        // every fiftieth pass breaks such a run.
        cells[column] += pass % 50 === 0 ? random() : i;
        changed[i][column] = pass;
      }
    }
    const removed = pass % 40 === 0 ? ['u3'] : [];
    const since = new Map<number, PatchRow[]>();
    const sentRows: PatchRow[][] = [];
    for (const line of lines) {
      // With a gap of 3, passes 100 to 102 are skipped. Pass 200 is not, because a removal is
      // named in one frame only and has to reach each line.
      if (pass % 100 < line.gap && removed.length === 0) continue;
      // Lines that last got the same pass must be given the same array, because rows already coded
      // for another line are looked up by it.
      const rows = since.get(line.pass) ?? rowsSince(truth, changed, line.pass);
      since.set(line.pass, rows);
      line.pass = pass;
      const sent = line.encoder.process(frame(rows, { removed }));
      // The clone keeps this encoder from finding the others' rows, so equality shows that sharing
      // doesn't alter what a line without gaps sends.
      if (line.gap === 0) expect(sent).toEqual(alone.process(frame(structuredClone(rows), { removed })));
      sentRows.push(patchesOf(sent));
      for (const [id, ...cells] of patchesOf(line.decoder.process(structuredClone(sent)))) {
        for (let i = 0; i < cells.length; i += 2) line.page.set(`${id} ${cells[i]}`, cells[i + 1]);
      }
      for (const [i, cells] of truth.entries()) {
        for (const [column, value] of cells.entries()) {
          if (changed[i][column] > 0) expect(line.page.get(`u${i} ${column + 1}`)).toBe(value);
        }
      }
    }
    // The set compares the arrays themselves: a size of 1 means that all three lines sent one
    // shared coding, not merely equal ones.
    if (sentRows.length === 3 && new Set(sentRows).size === 1) together++;
  }
  expect(together).toBeGreaterThan(100);
});

/**
 * A cell that changed several times since that pass appears once, with its present value; actors
 * with nothing new get no row.
 */
function rowsSince(truth: number[][], changed: number[][], pass: number): PatchRow[] {
  return truth.flatMap((cells, i) => {
    const patch = cells.flatMap((value, column) => (changed[i][column] > pass ? [column + 1, value] : []));
    return patch.length > 0 ? [[`u${i}`, ...patch] as PatchRow] : [];
  });
}

test('rows that are sent again, at once or later, still arrive as they are', () => {
  const encoder = createRowCodec();
  const decoder = createRowCodec(true);
  const first: PatchRow[] = [['a', 1, 10]];
  const second: PatchRow[] = [['a', 1, 12]];
  // What the same array says depends on what went before: `second` is a difference of 2 after
  // `first`, but 0 after itself. A coding reused without regard to that would make the decoder
  // drift.
  for (const rows of [first, second, second, second, first, second, [['a', 1, 14.5] as PatchRow]]) {
    expect(patchesOf(decoder.process(structuredClone(encoder.process(frame(rows)))))).toEqual(rows);
  }
});

test('poses are held back wherever they stand in a row', () => {
  const sampler = createPoseSampler();
  const row: PatchRow = ['a', 6, 50, 1, 10];
  expect(patchesOf(sampler.process(frame([row], { elapsed: 0.1 })))).toEqual([['a', 6, 50]]);
  expect(patchesOf(sampler.process(frame([row], { elapsed: 0.2 })))).toEqual([['a', 6, 50, 1, 10]]);
});

test('beams get ids of their own, and come back as they were', () => {
  const beam = { sourceId: 'f', targetId: 't', start: 1.5 } as TargetBeam;
  const coded = createRowCodec().process(frame([], { targetBeams: [beam, beam] })) as BattleFrame;
  expect(coded.targetBeams).toMatchObject([{ id: '["f","t",1.5]:0' }, { id: '["f","t",1.5]:1' }]);
  expect(createRowCodec(true).process(coded)).toMatchObject({ targetBeams: [beam, beam] });
});

// Code 65 needs an earlier value, and 129 an earlier difference as well, which a single 5 doesn't
// give. 64 leaves column 0, 193 would be a third difference, and 1e308 twice overflows to
// infinity.
test.each<[string, BattleFrame]>([
  ['Direct row format mismatch', frame([])],
  ['Missing direct row base', frame([['a', 65, 1]], { rowCodec: 1 })],
  ['Missing direct row base', frame([['a', 1, 5, 129, 1]], { rowCodec: 1 })],
  ['Invalid direct row column', frame([['a', 64, 1]], { rowCodec: 1 })],
  ['Invalid direct row column', frame([['a', 193, 1]], { rowCodec: 1 })],
  ['Invalid direct row column', frame([['a', '1', 1]], { rowCodec: 1 })],
  ['Invalid direct row value', frame([['a', 1, 1e308, 65, 1e308]], { rowCodec: 1 })],
])('a receiver refuses with "%s"', (fault, damaged) => {
  expect(() => createRowCodec(true).process(damaged)).toThrow(fault);
});

test('poses travel every other frame, everything else at once', () => {
  const sampler = createPoseSampler();
  sampler.process(SNAPSHOT);
  const rows = (patches: PatchRow[], changes: Partial<BattleFrame>) => {
    return patchesOf(sampler.process(frame(patches, changes)));
  };
  const moved = (x: number): PatchRow => ['a', 1, x, 2, 7];
  expect(rows([moved(1), ['b', 4, 3]], { elapsed: 0.1 })).toEqual([]);
  // Just under 0.2 still counts as the second beat. Column 2 was held from the frame before, while
  // column 1 arrives with its newer value, 2 instead of 1.
  expect(rows([['a', 1, 2, 6, 50]], { elapsed: 0.2 - 1e-9 })).toEqual([
    ['a', 6, 50, 1, 2, 2, 7],
    ['b', 4, 3],
  ]);
  expect(rows([moved(3), ['b', 4, 5]], { elapsed: 0.3 })).toEqual([]);
  // What was held for the removed actor is dropped; the other's cell arrives though this frame
  // brings no rows.
  expect(rows([], { elapsed: 0.4, removed: ['a'] })).toEqual([['b', 4, 5]]);
  // The end is shown as it is.
  expect(rows([moved(4)], { elapsed: 0.45, phase: 'victory' })).toEqual([moved(4)]);
  expect(sampler.process(frame([]))).toMatchObject({ directPoseInterval: 200 });
});
