import type { FrameCell, PatchRow } from '../battle/players/frameColumns';
import type { BattleFrame, BattlePacket, KeyedBeam } from '../network/wire/battlePackets';
import { forgetReplaced } from '../network/wire/replacedActors';
import type { TargetBeam } from '../records/battleTypes';

// Numbers of a moving actor change by about as much as last time. What is sent of a cell is its value, or what it has
// changed by, or what that has changed by: 64 is added to the column once or twice to say so.

const COLUMNS = 64;
const DIFFERENCE = 1;
const SECOND_DIFFERENCE = 2;

/** What both ends remember of an actor, by column. */
interface Track {
  values: FrameCell[];
  differences: (number | undefined)[];
}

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
    const row: PatchRow = [...patch];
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
    track = { values: [], differences: [] };
    tracks.set(id, track);
  }
  return track;
}

function encodeCell(track: Track, row: PatchRow, i: number): void {
  const column = checkCode(row[i], 0);
  const value = row[i + 1];
  const before = track.values[column];
  const lastDifference = track.differences[column];
  remember(track, column, value);
  const difference = track.differences[column];
  if (difference === undefined || !Object.is((before as number) + difference, value)) return;
  row[i] = column + COLUMNS * DIFFERENCE;
  row[i + 1] = difference;
  if (lastDifference === undefined) return;
  const second = difference - lastDifference;
  if (Math.abs(second) >= Math.abs(difference) || !Object.is(lastDifference + second, difference)) return;
  row[i] = column + COLUMNS * SECOND_DIFFERENCE;
  row[i + 1] = second;
}

function decodeCell(track: Track, row: PatchRow, i: number): void {
  const code = checkCode(row[i], SECOND_DIFFERENCE);
  const column = code % COLUMNS;
  const kind = Math.floor(code / COLUMNS);
  if (kind > 0) {
    const before = track.values[column];
    const lastDifference = kind === SECOND_DIFFERENCE ? track.differences[column] : 0;
    const change = row[i + 1];
    if (!isNumber(before) || !isNumber(lastDifference) || !isNumber(change)) {
      throw new Error('Missing direct row base');
    }
    const value = before + (kind === SECOND_DIFFERENCE ? lastDifference + change : change);
    if (!Number.isFinite(value)) throw new Error('Invalid direct row value');
    row[i] = column;
    row[i + 1] = value;
  }
  remember(track, column, row[i + 1]);
}

/** Whatever was sent: both ends take the plain difference of two values, or they would drift apart. */
function remember({ values, differences }: Track, column: number, value: FrameCell): void {
  const before = values[column];
  differences[column] = isNumber(before) && isNumber(value) ? value - before : undefined;
  values[column] = value;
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

function isNumber(value: FrameCell | undefined): value is number {
  return typeof value === 'number' && Number.isFinite(value);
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
