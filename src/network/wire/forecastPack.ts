import type { Packet } from '../../records/orderPackets';
import { wrap } from '../../rules/bearings';
import { isRecord } from '../../rules/outsideRecord';
import { type Cursor, readHeader, seal, take } from './envelope';

/** Where actors will be in the next seconds. */
export interface BattleForecast {
  type: 'battle.forecast';
  /** Seconds of the battle from which the times count. */
  base: number;
  /** Tracks then tell only x and y, and reach further. */
  positionsOnly?: boolean;
  tracks: ForecastTrack[];
  [other: string]: unknown;
}

export type ForecastTrack = [id: string, rows: ForecastRow[]];

/** Seconds of the battle, x, y, and unless there are only positions, z and heading. */
export type ForecastRow = number[];

interface TrackForm {
  magic: number;
  /** What a difference is multiplied by before it is rounded, by field. */
  scales: readonly number[];
  mostRows: number;
  /** ms. */
  span: number;
}

/** x, y and z in eighths of a unit, the heading in thousandths of a radian. */
const POSES: TrackForm = { magic: 0x4f524601, scales: [8, 8, 8, 1000], mostRows: 21, span: 2000 };
const POSITIONS: TrackForm = { magic: 0x4f524602, scales: [8, 8], mostRows: 81, span: 8000 };
const HEADING = 3;

/** Bytes of a message. A longer one would hold more than any battle has to tell. */
const LONGEST = 2 ** 21;

export function forecastForm(magic: number): TrackForm | null {
  return [POSES, POSITIONS].find((form) => form.magic === magic) ?? null;
}

/** Throws at tracks that are too long or too far for the form; such a forecast travels as text. */
export function packForecast(forecast: BattleForecast): Uint8Array<ArrayBuffer> {
  const { tracks, ...metadata } = forecast;
  const form = forecast.positionsOnly === true ? POSITIONS : POSES;
  const sizes = tracks.map(([, rows]) => trackSize(form, rows.length));
  const view = new DataView(new ArrayBuffer(sizes.reduce((sum, size) => sum + size, 0)));
  let at = 0;
  tracks.forEach(([, rows], i) => {
    writeTrack(view, at, rows, form, forecast.base);
    at += sizes[i];
  });
  const header = JSON.stringify([metadata, tracks.map(([id]) => id)]);
  return seal(form.magic, header, new Uint8Array(view.buffer));
}

function trackSize({ scales, mostRows }: TrackForm, rows: number): number {
  if (!(rows >= 2 && rows <= mostRows)) throw new Error('Invalid forecast row count');
  return 1 + 8 * scales.length + rows * rowSize(scales);
}

function rowSize({ length }: readonly number[]): number {
  return 2 + 2 * length;
}

function writeTrack(
  view: DataView,
  start: number,
  rows: readonly ForecastRow[],
  { scales, span }: TrackForm,
  base: number,
): void {
  const [, ...origin] = rows[0];
  view.setUint8(start, rows.length);
  let at = start + 1;
  for (let i = 0; i < scales.length; i++, at += 8) view.setFloat64(at, origin[i], true);
  for (const row of rows) {
    const offset = Math.round((row[0] - base) * 1000);
    const whole = row.length === scales.length + 1 && row.every(Number.isFinite);
    if (!whole || !(offset >= 0 && offset <= span)) throw new Error('Invalid forecast row');
    view.setUint16(at, offset, true);
    at += 2;
    for (let i = 0; i < scales.length; i++, at += 2) {
      const way = row[i + 1] - origin[i];
      const delta = Math.round((i === HEADING ? wrap(way) : way) * scales[i]);
      if (delta < -0x8000 || delta > 0x7fff) throw new Error('Forecast displacement too large');
      view.setInt16(at, delta, true);
    }
  }
}

export function unpackForecast(cursor: Cursor, form: TrackForm): Packet {
  if (cursor.view.byteLength > LONGEST) throw new Error('Invalid forecast header');
  const [metadata, ids] = readHeader(cursor, 'Invalid forecast header');
  if (!isRecord(metadata) || metadata.type !== 'battle.forecast' || !Array.isArray(ids)) throw noMetadata();
  const { base, positionsOnly } = metadata;
  if (typeof base !== 'number' || !Number.isFinite(base)) throw noMetadata();
  if ((positionsOnly === true) !== (form === POSITIONS)) throw new Error('Invalid forecast schema');
  const tracks = ids.map((id) => [id, readTrack(cursor, form, base)]);
  if (cursor.at !== cursor.view.byteLength) throw new Error('Invalid forecast length');
  return { ...metadata, type: 'battle.forecast', tracks };
}

function noMetadata(): Error {
  return new Error('Invalid forecast metadata');
}

const SHORT = 'Truncated forecast';

function readTrack(cursor: Cursor, { scales, mostRows, span }: TrackForm, base: number): ForecastRow[] {
  const { view } = cursor;
  const start = take(cursor, 1 + 8 * scales.length, SHORT);
  const count = view.getUint8(start);
  if (count < 2 || count > mostRows) throw new Error('Invalid forecast row count');
  const origin = scales.map((_, i) => view.getFloat64(start + 1 + 8 * i, true));
  if (!origin.every(Number.isFinite)) throw new Error('Invalid forecast origin');
  let at = take(cursor, count * rowSize(scales), SHORT);
  const rows: ForecastRow[] = [];
  for (let i = 0; i < count; i++, at += rowSize(scales)) {
    const offset = view.getUint16(at, true);
    if (offset > span) throw new Error('Invalid forecast time');
    rows.push([
      base + offset / 1000,
      ...scales.map((scale, field) => origin[field] + view.getInt16(at + 2 + 2 * field, true) / scale),
    ]);
  }
  return rows;
}
