import type { FrameCell, PatchRow } from '../battle/players/frameColumns';
import { Attached } from '../network/wire/attached';
import type { BattleFrame, BattlePacket, KeyedBeam } from '../network/wire/battlePackets';
import { forgetReplaced } from '../network/wire/replacedActors';
import type { TargetBeam } from '../records/battleTypes';

// Numbers of a moving actor change by about as much as last time. What is sent of a cell is its value, or what it has
// changed by, or what that has changed by: 64 is added to the column once or twice to say so.

const COLUMNS = 64;
const DIFFERENCE = 1;
const SECOND_DIFFERENCE = 2;

/**
 * The last number of each column of an actor, and behind it what it changed by; NaN stands for none. An encoder also
 * keeps the step in which the column was sent last, and the time before. Side by side, because there are thousands of
 * tracks, and the way to the memory takes longer than the sums.
 */
type Track = Float64Array;
const DECODED = 2;
const ENCODED = 4;

export interface RowCodec {
  /** An encoder answers a new frame; a decoder changes the one it is given. */
  process(packet: BattlePacket): BattlePacket;
  clear(): void;
  /** Actors of whom something is remembered. */
  size(): number;
}

/** One end of a line on which every number arrives bit by bit as it was sent. Both must see the same packets. */
export function createRowCodec(decode = false): RowCodec {
  return decode ? createDecoder() : createEncoder();
}

function createDecoder(): RowCodec {
  const tracks = new Map<string, Track>();
  return {
    process(packet) {
      if (packet.type === 'battle.snapshot') tracks.clear();
      return packet.type === 'battle.frame' ? decodeFrame(tracks, packet) : packet;
    },
    clear: () => tracks.clear(),
    size: () => tracks.size,
  };
}

/**
 * What lines in step have been told, one step a frame: players of one side are sent the same rows, which are coded for
 * the first of them.
 */
interface Stream {
  /** The older one is joined. */
  number: number;
  tracks: Map<string, Track>;
  step: number;
  last: Sent | null;
}

/** What is kept of rows after their frame, so that lines know who has sent the same: the oldest stream, and its step. */
interface Sent {
  stream: Stream;
  step: number;
}

/** Rows as a stream sends them. */
interface Coded {
  stream: Stream;
  sent: Sent;
  /** What the stream had sent before. */
  before: Sent | null;
  rows: PatchRow[];
  /** By row: the earliest step that a line must have got to understand it; and the earliest of all. */
  needs: number[];
  earliest: number;
}

/** A line that has missed frames leaves its stream, and joins one again as soon as both have sent the same rows. */
interface Line {
  stream: Stream | null;
  /** The first step that this line got as well. What the stream knows from before is of no use to it. */
  since: number;
  last: Sent | null;
}

/** By the rows of the frame at hand, and gone with them. */
const codings = new Attached<PatchRow[], Coded[]>();
let lastStream = 0;

function createEncoder(): RowCodec {
  const line: Line = { stream: null, since: 0, last: null };
  const clear = () => {
    line.stream = null;
    line.last = null;
  };
  return {
    process(packet) {
      if (packet.type === 'battle.snapshot') clear();
      return packet.type === 'battle.frame' ? encodeFrame(line, packet) : packet;
    },
    clear,
    size: () => line.stream?.tracks.size ?? 0,
  };
}

/**
 * A difference is only sent to a line that has also got the values from which it counts, and else the row as it is: that
 * can be read whatever the other end remembers. Both ends then remember the same of it.
 */
function encodeFrame(line: Line, frame: BattleFrame): BattleFrame {
  const stream = streamFor(line, frame.patches);
  const { rows, needs, earliest, sent } =
    codedAfter(line.last, stream, frame.patches) ?? encodeStep(stream, frame);
  line.last = sent;
  const { since } = line;
  const patches =
    earliest >= since ? rows : rows.map((row, i) => (needs[i] >= since ? row : frame.patches[i]));
  const targetBeams = frame.targetBeams && keyedBeams(frame.targetBeams as TargetBeam[]);
  return { ...frame, patches, targetBeams, rowCodec: 1 };
}

function streamFor(line: Line, rows: PatchRow[]): Stream {
  const { last } = line;
  if (last && last.stream !== line.stream && goesOn(last.stream, last, rows)) {
    line.stream = last.stream;
    line.since = last.step;
  }
  if (last && line.stream && goesOn(line.stream, last, rows)) return line.stream;
  line.stream = { number: ++lastStream, tracks: new Map(), step: 0, last: null };
  line.since = 0;
  return line.stream;
}

/** Whether these rows follow on the last ones in the stream as they do in the line. */
function goesOn(stream: Stream, last: Sent, rows: PatchRow[]): boolean {
  return stream.last === last || codedAfter(last, stream, rows) !== undefined;
}

/** A stream may send the same rows again: what they say then counts from another step. */
function codedAfter(last: Sent | null, stream: Stream, rows: PatchRow[]): Coded | undefined {
  return codings.get(rows)?.find((coded) => coded.stream === stream && coded.before === last);
}

function encodeStep(stream: Stream, frame: BattleFrame): Coded {
  const { patches } = frame;
  const { tracks, last: before } = stream;
  const step = ++stream.step;
  forgetReplaced(tracks, frame);
  const needs: number[] = [];
  let earliest = step;
  const rows = patches.map((patch) => {
    const row = patch.slice() as PatchRow;
    const track = trackOf(tracks, row[0], ENCODED);
    let need = step;
    for (let i = 1; i < row.length; i += 2) need = Math.min(need, encodeCell(track, row, i, step));
    needs.push(need);
    earliest = Math.min(earliest, need);
    return row;
  });
  const others = codings.get(patches) ?? [];
  const isRepeated = others.some((coded) => coded.stream === stream);
  const sent = (!isRepeated && others[0]?.sent) || { stream, step };
  if (stream.number < sent.stream.number) Object.assign(sent, { stream, step });
  stream.last = sent;
  const coded = { stream, sent, before, rows, needs, earliest };
  codings.set(patches, [...others, coded]);
  return coded;
}

function decodeFrame(tracks: Map<string, Track>, frame: BattleFrame): BattleFrame {
  if (frame.rowCodec !== 1) throw new Error('Direct row format mismatch');
  forgetReplaced(tracks, frame);
  for (const row of frame.patches) {
    const track = trackOf(tracks, row[0], DECODED);
    for (let i = 1; i < row.length; i += 2) decodeCell(track, row, i);
  }
  if (frame.targetBeams) frame.targetBeams = (frame.targetBeams as KeyedBeam[]).map(({ value }) => value);
  delete frame.rowCodec;
  return frame;
}

function trackOf(tracks: Map<string, Track>, id: string, numbers: number): Track {
  let track = tracks.get(id);
  if (!track) {
    track = new Float64Array(numbers * COLUMNS).fill(NaN);
    tracks.set(id, track);
  }
  return track;
}

/** Answers the earliest step that the receiver must know. */
function encodeCell(track: Track, row: PatchRow, i: number, step: number): number {
  const column = checkCode(row[i], 0);
  const at = ENCODED * column;
  const value = row[i + 1];
  const before = track[at];
  const lastDifference = track[at + 1];
  const lastStep = track[at + 2];
  const stepBefore = track[at + 3];
  const difference = remember(track, at, value);
  track[at + 2] = step;
  track[at + 3] = lastStep;
  // Never when there is no number before, or now.
  if (!givesBack(before, difference, value)) return step;
  const second = difference - lastDifference;
  const isSmaller = Math.abs(second) < Math.abs(difference) && givesBack(lastDifference, second, difference);
  row[i] = column + COLUMNS * (isSmaller ? SECOND_DIFFERENCE : DIFFERENCE);
  row[i + 1] = isSmaller ? second : difference;
  return isSmaller ? stepBefore : lastStep;
}

/** Bit by bit: two zeros can differ in their sign. */
function givesBack(before: number, difference: number, value: FrameCell): boolean {
  const sum = before + difference;
  return sum === value && (sum !== 0 || Object.is(sum, value));
}

function decodeCell(track: Track, row: PatchRow, i: number): void {
  const code = checkCode(row[i], SECOND_DIFFERENCE);
  const column = code % COLUMNS;
  const at = DECODED * column;
  const kind = Math.floor(code / COLUMNS);
  if (kind > 0) {
    const change = numberOf(row[i + 1]);
    const difference = kind === SECOND_DIFFERENCE ? track[at + 1] + change : change;
    const value = track[at] + difference;
    if (Number.isNaN(value)) throw new Error('Missing direct row base');
    if (!Number.isFinite(value)) throw new Error('Invalid direct row value');
    row[i] = column;
    row[i + 1] = value;
  }
  remember(track, at, row[i + 1]);
}

/** Whatever was sent: both ends take the plain difference of two values, or they would drift apart. */
function remember(track: Track, at: number, cell: FrameCell): number {
  const value = numberOf(cell);
  const difference = value - track[at];
  track[at] = value;
  track[at + 1] = difference;
  return difference;
}

function numberOf(cell: FrameCell): number {
  return typeof cell === 'number' && Number.isFinite(cell) ? cell : NaN;
}

function checkCode(code: FrameCell, highestKind: number): number {
  const valid =
    typeof code === 'number' &&
    Number.isInteger(code) &&
    code % COLUMNS >= 1 &&
    code < COLUMNS * (highestKind + 1);
  if (!valid) throw new Error('Invalid direct row column');
  return code;
}

const keyed = new Attached<readonly TargetBeam[], KeyedBeam[]>();

/** Beams get ids, so that only new ones have to travel; two alike in one frame are counted. */
function keyedBeams(beams: readonly TargetBeam[]): KeyedBeam[] {
  let records = keyed.get(beams);
  if (!records) {
    const counts = new Map<string, number>();
    records = beams.map((value) => {
      const key = JSON.stringify([value.sourceId, value.targetId, value.start]);
      const count = counts.get(key) ?? 0;
      counts.set(key, count + 1);
      return { id: `${key}:${count}`, value };
    });
    keyed.set(beams, records);
  }
  return records;
}
