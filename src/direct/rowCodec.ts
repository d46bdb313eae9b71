import type { FrameCell, PatchRow } from '../battle/players/frameColumns';
import type { BattleFrame, BattlePacket, KeyedBeam } from '../network/wire/battlePackets';
import { forgetReplaced } from '../network/wire/replacedActors';
import type { TargetBeam } from '../records/battleTypes';

// Numbers of a moving actor change by about as much as last time. What is sent of a cell is its value, or what it has
// changed by, or what that has changed by: 64 is added to the column once or twice to say so.

const COLUMNS = 64;
const DIFFERENCE = 1;
const SECOND_DIFFERENCE = 2;

/**
 * The last number of each column of an actor, and behind it what it changed by. NaN stands for none. Side by side,
 * because six players have thousands of tracks, and the way to the memory takes longer than the sums.
 */
type Track = Float64Array;

export interface RowCodec {
  /** An encoder answers a new frame; a decoder changes the one it is given. */
  process(packet: BattlePacket): BattlePacket;
  clear(): void;
  /** Actors of whom something is remembered. */
  size(): number;
}

/** One end of a line on which every number arrives bit by bit as it was sent. Both must see the same packets. */
export function createRowCodec(decode = false): RowCodec {
  const tracks = new Map<string, Track>();
  return {
    process(packet) {
      if (packet.type === 'battle.snapshot') tracks.clear();
      if (packet.type !== 'battle.frame') return packet;
      return decode ? decodeFrame(tracks, packet) : encodeFrame(tracks, packet);
    },
    clear: () => tracks.clear(),
    size: () => tracks.size,
  };
}

function encodeFrame(tracks: Map<string, Track>, frame: BattleFrame): BattleFrame {
  forgetReplaced(tracks, frame);
  const patches = frame.patches.map((patch) => {
    const row = patch.slice() as PatchRow;
    const track = trackOf(tracks, row[0]);
    for (let i = 1; i < row.length; i += 2) encodeCell(track, row, i);
    return row;
  });
  const targetBeams = frame.targetBeams && keyedBeams(frame.targetBeams as TargetBeam[]);
  return { ...frame, patches, targetBeams, rowCodec: 1 };
}

function decodeFrame(tracks: Map<string, Track>, frame: BattleFrame): BattleFrame {
  if (frame.rowCodec !== 1) throw new Error('Direct row format mismatch');
  forgetReplaced(tracks, frame);
  for (const row of frame.patches) {
    const track = trackOf(tracks, row[0]);
    for (let i = 1; i < row.length; i += 2) decodeCell(track, row, i);
  }
  if (frame.targetBeams) frame.targetBeams = (frame.targetBeams as KeyedBeam[]).map(({ value }) => value);
  delete frame.rowCodec;
  return frame;
}

function trackOf(tracks: Map<string, Track>, id: string): Track {
  let track = tracks.get(id);
  if (!track) {
    track = new Float64Array(2 * COLUMNS).fill(NaN);
    tracks.set(id, track);
  }
  return track;
}

function encodeCell(track: Track, row: PatchRow, i: number): void {
  const column = checkCode(row[i], 0);
  const value = row[i + 1];
  const before = track[2 * column];
  const lastDifference = track[2 * column + 1];
  const difference = remember(track, column, value);
  // Never when there is no number before, or now.
  if (!givesBack(before, difference, value)) return;
  const second = difference - lastDifference;
  const isSmaller = Math.abs(second) < Math.abs(difference) && givesBack(lastDifference, second, difference);
  row[i] = column + COLUMNS * (isSmaller ? SECOND_DIFFERENCE : DIFFERENCE);
  row[i + 1] = isSmaller ? second : difference;
}

/** Bit by bit: two zeros can differ in their sign. */
function givesBack(before: number, difference: number, value: FrameCell): boolean {
  const sum = before + difference;
  return sum === value && (sum !== 0 || Object.is(sum, value));
}

function decodeCell(track: Track, row: PatchRow, i: number): void {
  const code = checkCode(row[i], SECOND_DIFFERENCE);
  const column = code % COLUMNS;
  const kind = Math.floor(code / COLUMNS);
  if (kind > 0) {
    const change = numberOf(row[i + 1]);
    const difference = kind === SECOND_DIFFERENCE ? track[2 * column + 1] + change : change;
    const value = track[2 * column] + difference;
    if (Number.isNaN(value)) throw new Error('Missing direct row base');
    if (!Number.isFinite(value)) throw new Error('Invalid direct row value');
    row[i] = column;
    row[i + 1] = value;
  }
  remember(track, column, row[i + 1]);
}

/** Whatever was sent: both ends take the plain difference of two values, or they would drift apart. */
function remember(track: Track, column: number, cell: FrameCell): number {
  const value = numberOf(cell);
  const difference = value - track[2 * column];
  track[2 * column] = value;
  track[2 * column + 1] = difference;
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

/** Beams get ids, so that only new ones have to travel; two alike in one frame are counted. */
function keyedBeams(beams: readonly TargetBeam[]): KeyedBeam[] {
  const counts = new Map<string, number>();
  return beams.map((value) => {
    const key = JSON.stringify([value.sourceId, value.targetId, value.start]);
    const count = counts.get(key) ?? 0;
    counts.set(key, count + 1);
    return { id: `${key}:${count}`, value };
  });
}
