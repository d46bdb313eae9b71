import { isLeftOut } from './copyRule';

// Whatever a recording keeps is copied in the middle of a battle. So it is written as plain numbers into one
// long list, which another thread takes over without a further copy and makes records of again.

/** A list of numbers that records can be read from. It can be handed to another thread. */
export interface Tape {
  cells: Float64Array<ArrayBuffer>;
  end: number;
  /** What is no number. A cell names it by its place. */
  words: unknown[];
  /** The keys of records, a list for each kind. */
  shapes: string[][];
}

/** A tape with what its writer looks up. */
export interface OpenTape extends Tape {
  places: Map<string, number>;
  /** Records that are written once, by their number. */
  known: Map<object, number>;
  start: KeyStep;
}

/**
 * A key of a record after those before it. Records at the same place of their owners mostly have the same
 * keys, so that a walk through one of them goes the way of the last one, step by step.
 */
interface KeyStep {
  key: string;
  isLeftOut: boolean;
  before: KeyStep | null;
  /** The place of the keys up to here in the shapes, once a record has ended with them. */
  shape: number;
  /** Where the last record went from here. */
  next: KeyStep | null;
  /** Another way from the same step. */
  beside: KeyStep | null;
  /** Where records begin that stand under this key. */
  inside: Way | null;
}

/** Where the keys of records at one place begin. */
interface Way {
  start: KeyStep;
  isLong: boolean;
}

/** Cells below this are no numbers of a battle but stand for something else, by their distance from these. */
const LOWEST = -1e14;
const WORD = -1e15;
const SHAPE = -2e15;
const LIST = -3e15;
const KNOWN = -4e15;

const [NULL, TRUE, FALSE, ABSENT] = [WORD, WORD - 1, WORD - 2, WORD - 3];
const WORDS = [null, true, false, undefined];

/** Keys of a long record. */
const LONG = 12;

/** Room for some seconds of a large battle; more is made when it is needed. */
const LENGTH = 2 ** 17;

/** Give it the cells of a tape that has been read: fresh memory costs more than all the writing. */
export function openTape(cells = new Float64Array(LENGTH)): OpenTape {
  const start = keyStep('', null);
  return { cells, end: 0, words: WORDS.slice(), shapes: [], places: new Map(), known: new Map(), start };
}

/** Makes room for `count` more cells. */
export function reserve(tape: OpenTape, count: number): void {
  const length = tape.end + count;
  if (length <= tape.cells.length) return;
  const cells = new Float64Array(Math.max(length, 2 * tape.cells.length));
  cells.set(tape.cells);
  tape.cells = cells;
}

export function writeNumber(tape: OpenTape, value: number): void {
  if (tape.end === tape.cells.length) reserve(tape, 1);
  tape.cells[tape.end++] = value;
}

/**
 * Writes a copy of the value by the copy rule of recordings. An absent one stays absent. `place` names what
 * kind of record the value may be.
 */
export function write(tape: OpenTape, value: unknown, place = ''): void {
  if (typeof value === 'object' && value !== null) writeValue(tape, value, stepTo(tape.start, place));
  else writeValue(tape, value, tape.start);
}

/** Writes what the record has under these keys, and not the keys themselves. */
export function writeFields(tape: OpenTape, record: object, keys: readonly string[]): void {
  const fields = record as Record<string, unknown>;
  let step = tape.start;
  for (const key of keys) {
    step = stepTo(step, key);
    writeValue(tape, fields[key], step);
  }
}

function writeValue(tape: OpenTape, value: unknown, at: KeyStep): void {
  if (typeof value === 'number') writeNumber(tape, value > LOWEST ? value : Number.NaN);
  else if (value === undefined) writeNumber(tape, ABSENT);
  else if (value === null) writeNumber(tape, NULL);
  else if (value === true) writeNumber(tape, TRUE);
  else if (value === false) writeNumber(tape, FALSE);
  else if (typeof value === 'string') writeNumber(tape, WORD - numberOf(value, tape));
  else if (Array.isArray(value)) {
    writeNumber(tape, LIST - value.length);
    for (let i = 0; i < value.length; i++) writeValue(tape, value[i], at);
  } else {
    at.inside ??= newWay(value as object);
    if (at.inside.isLong) writeLongRecord(tape, value as Fields, at.inside.start);
    else writeRecord(tape, value as Fields, at.inside.start);
  }
}

type Fields = Record<string, unknown>;

/** For a record that nobody changes: it is copied at its first time only. */
export function writeOnce(tape: OpenTape, record: object, place: string): void {
  const { known } = tape;
  const number = known.get(record);
  if (number !== undefined) writeNumber(tape, KNOWN - number);
  else {
    writeNumber(tape, KNOWN - known.size);
    known.set(record, known.size);
    write(tape, record, place);
  }
}

function numberOf(word: string, { places, words }: OpenTape): number {
  const known = places.get(word);
  if (known !== undefined) return known;
  places.set(word, words.length);
  return words.push(word) - 1;
}

function writeRecord(tape: OpenTape, record: Fields, start: KeyStep): void {
  const at = tape.end;
  writeNumber(tape, SHAPE);
  let step = start;
  // Quicker than a list of the keys, and records of a battle inherit nothing.
  for (const key in record) {
    step = stepTo(step, key);
    if (!step.isLeftOut) writeValue(tape, record[key], step);
  }
  tape.cells[at] = SHAPE - shapeOf(step, tape);
}

/**
 * The same for records of many keys. The engine learns to walk through them three times as fast, but only
 * where it never meets others: a record with numbers as keys is enough to spoil it.
 */
function writeLongRecord(tape: OpenTape, record: Fields, start: KeyStep): void {
  const at = tape.end;
  writeNumber(tape, SHAPE);
  let step = start;
  for (const key in record) {
    const value = record[key];
    step = stepTo(step, key);
    if (!step.isLeftOut) writeValue(tape, value, step);
  }
  tape.cells[at] = SHAPE - shapeOf(step, tape);
}

function shapeOf(last: KeyStep, { shapes }: OpenTape): number {
  if (last.shape < 0) last.shape = shapes.push(keysUpTo(last)) - 1;
  return last.shape;
}

function stepTo(step: KeyStep, key: string): KeyStep {
  const { next } = step;
  return next !== null && next.key === key ? next : follow(step, key);
}

/** The last way comes first: the next record is most likely one of the same kind. */
function follow(step: KeyStep, key: string): KeyStep {
  let last: KeyStep | null = null;
  let way = step.next;
  while (way && way.key !== key) {
    last = way;
    way = way.beside;
  }
  way ??= keyStep(key, step);
  if (last) last.beside = way.beside;
  way.beside = step.next;
  step.next = way;
  return way;
}

function keyStep(key: string, before: KeyStep | null): KeyStep {
  return { key, isLeftOut: isLeftOut(key), before, shape: -1, next: null, beside: null, inside: null };
}

function newWay(record: object): Way {
  return { start: keyStep('', null), isLong: Object.keys(record).length >= LONG };
}

function keysUpTo(last: KeyStep): string[] {
  const keys: string[] = [];
  for (let step = last; step.before; step = step.before) if (!step.isLeftOut) keys.push(step.key);
  return keys.reverse();
}

/** Reads values in the order in which they were written. */
export interface TapeReader {
  atEnd(): boolean;
  number(): number;
  read(): unknown;
}

export function readTape({ cells, end, shapes, words }: Tape): TapeReader {
  const known: unknown[] = [];
  let at = 0;

  const read = (): unknown => {
    const cell = cells[at++];
    if (!Number.isFinite(cell)) return null;
    if (cell > LOWEST) return cell;
    if (cell > SHAPE) return words[WORD - cell];
    if (cell > LIST) return readRecord(shapes[SHAPE - cell]);
    if (cell > KNOWN) return Array.from({ length: LIST - cell }, () => read() ?? null);
    const number = KNOWN - cell;
    if (number === known.length) known[number] = read();
    return known[number];
  };

  const readRecord = (keys: readonly string[]): object => {
    const record: Record<string, unknown> = {};
    for (const key of keys) {
      const value = read();
      if (value !== undefined) record[key] = value;
    }
    return record;
  };

  return { atEnd: () => at >= end, number: () => cells[at++], read };
}
