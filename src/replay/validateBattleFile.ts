import { FLEET } from '../ai/flyovers/fleet';
import { create } from '../battle/state/createBattle';
import { keepsKinds } from '../battle/state/fieldKinds';
import type { BattleState } from '../records/battleTypes';
import { definitions as themes } from '../rules/battlefield/mapThemes';
import { isNumber, isRecord, isWhole, ownEntry } from '../rules/outsideRecord';
import {
  type BattleFile,
  FORMAT,
  GROUPS,
  MAX_EVENTS,
  MAX_FRAMES,
  MAX_ROWS,
  type RecordingChunk,
  ROW_LENGTH,
  VERSION,
} from './recordingTypes';
import { unpackChunk } from './rowPacking';

const MAX_CHUNKS = 20_000;
/** Room for the largest file that an export may write; ten minutes of battle alone hold 12 million. */
const MAX_VALUES = 40_000_000;
const MAX_DEPTH = 24;
const MAX_NUMBER = 1e13;
const MAX_TEXT = 2000;
const MAX_DURATION = 86_400;
const MIN_ZOOM = 0.6;
const MAX_ZOOM = 100;

/** These could end a text of the page's markup. */
const MARKUP = /[<>"'`&]/;
/** The first reach what all records share; a record with one of the others breaks whoever writes it out. */
const FORBIDDEN_KEYS = new Set(['__proto__', 'prototype', 'constructor', 'toString', 'valueOf']);
const SAFE_ID = /^[A-Za-z0-9_.-]{1,100}$/;
const FACILITY_LISTS = ['formations', 'enemyGroups', 'research', 'bases'];

type Outside = Record<string, unknown>;

/** Made once, when the first chunk is checked. */
let fresh: BattleState | undefined;

function freshBattle(): BattleState {
  fresh ??= create();
  return fresh;
}

/**
 * Checks a battle file from outside and answers it with its chunks unpacked. Throws, in the player's
 * language, at the first thing that is wrong.
 */
export function validate(file: unknown): BattleFile {
  check(isBattleFile(file), '不是支持的战局文件');
  inspect(file, 0, { values: 0 });
  const chunks = file.chunks.map((chunk) => unpackChunk(chunk as RecordingChunk));
  const meta = indexOf(file, chunks.length);

  let time = -1;
  chunks.forEach((chunk, i) => {
    time = checkChunk(chunk, time);
    const part = meta.parts[i];
    check(isRecord(part) && part.index === i, '战局索引无效');
    check(isTimed(part, chunk.frames), '战局时间索引无效');
    check(
      chunk.frames.every(({ camera }) => isCamera(camera)),
      '镜头数据无效',
    );
  });
  check(meta.duration >= time && meta.duration <= MAX_DURATION, '战局时长无效');
  return { ...file, chunks } as unknown as BattleFile;
}

/** Whatever is shown has passed this. Answers the time of the last frame; none may come before `earliest`. */
export function checkChunk(chunk: unknown, earliest = 0): number {
  check(isChunk(chunk), '战局分块无效');
  for (const definition of chunk.definitions) {
    check(isRecord(definition) && isSafeId(definition.id), '单位编号无效');
  }
  let time = earliest;
  for (const frame of chunk.frames) time = checkFrame(frame, time, chunk.definitions.length);
  check(chunk.events.every(isEvent), '事件数据无效');
  return time;
}

function isBattleFile(file: unknown): file is Outside & { chunks: unknown[] } {
  return (
    isRecord(file) &&
    file.format === FORMAT &&
    file.version === VERSION &&
    isList(file.chunks, MAX_CHUNKS) &&
    file.chunks.length > 0
  );
}

/** Walks through everything that the file holds: whatever later reads it can rely on this. */
function inspect(value: unknown, depth: number, seen: { values: number }): void {
  check(++seen.values <= MAX_VALUES && depth <= MAX_DEPTH, '战局文件结构过大');
  if (typeof value === 'number') {
    check(Math.abs(value) <= MAX_NUMBER, '战局数值无效');
  } else if (typeof value === 'string') {
    check(value.length <= MAX_TEXT && !MARKUP.test(value), '战局文字含无效内容');
  } else if (Array.isArray(value)) {
    for (const entry of value) inspect(entry, depth + 1, seen);
  } else if (isRecord(value)) {
    for (const key of Object.keys(value)) {
      check(!FORBIDDEN_KEYS.has(key), '战局含禁止字段');
      inspect(value[key], depth + 1, seen);
    }
  }
}

function indexOf({ meta }: Outside, chunks: number): { parts: unknown[]; duration: number } {
  check(isRecord(meta) && isList(meta.parts) && isNumber(meta.duration), '战局索引不完整');
  check(meta.parts.length === chunks, '战局索引不完整');
  return { parts: meta.parts, duration: meta.duration };
}

interface CheckedChunk {
  definitions: unknown[];
  frames: unknown[];
  events: unknown[];
}

function isChunk(chunk: unknown): chunk is CheckedChunk {
  return (
    isRecord(chunk) &&
    isList(chunk.definitions, MAX_ROWS) &&
    isList(chunk.frames, MAX_FRAMES) &&
    chunk.frames.length > 0 &&
    isList(chunk.events, MAX_EVENTS)
  );
}

/** Answers the frame's time, which the next frame may not come before. */
function checkFrame(frame: unknown, earliest: number, definitions: number): number {
  check(isRecord(frame) && isNumber(frame.t) && frame.t >= earliest, '回放帧无效');
  const { t, rows, shell, projectiles, wrecks } = frame;
  check(isList(rows) && rows.length === GROUPS.length && isRecord(shell), '回放帧无效');
  check(isRecordList(projectiles) && isRecordList(wrecks), '回放帧无效');
  for (const group of rows) {
    check(isList(group, MAX_ROWS), '单位列表无效');
    for (const row of group) check(isRow(row, definitions), '单位回放数据无效');
  }
  check(
    themes.some(({ id }) => id === shell.mapId),
    '地图数据无效',
  );
  const facilities = FACILITY_LISTS.map((name) => shell[name]);
  check(facilities.every((list) => isList(list)) && keepsKinds(freshBattle(), shell), '战局设施缺失');
  check([...facilities, shell.contacts ?? []].flat().every(hasSafeId), '设施或兵团编号无效');
  check(shell.airshow == null || isAirshow(shell.airshow), '回放帧无效');
  return t as number;
}

/** Whoever draws its waves looks up their aircraft by faction and era. */
function isAirshow(airshow: unknown): boolean {
  if (!isRecord(airshow) || !isList(airshow.waves)) return false;
  return airshow.waves.every((wave) => {
    if (!isRecord(wave)) return false;
    const aircraft = ownEntry(FLEET, String(wave.faction));
    return ownEntry(aircraft, String(wave.era)) !== undefined;
  });
}

function isRow(row: unknown, definitions: number): boolean {
  if (!isList(row) || row.length !== ROW_LENGTH) return false;
  const [index, x, y] = row;
  return isWhole(index, 0, definitions - 1) && isPoint(x, y);
}

function isPoint(x: unknown, y: unknown): boolean {
  return isNumber(x) && isNumber(y);
}

/** An entry without an id of its own is as good as one with a safe id. */
function hasSafeId(entry: unknown): boolean {
  return isRecord(entry) && (entry.id === undefined || isSafeId(entry.id));
}

function isSafeId(id: unknown): boolean {
  return typeof id === 'string' && SAFE_ID.test(id);
}

function isCamera(camera: unknown): boolean {
  if (!isRecord(camera)) return false;
  const { x, y, zoom, pitch, yaw } = camera;
  return isPoint(x, y) && isPoint(pitch, yaw) && isNumber(zoom) && zoom >= MIN_ZOOM && zoom <= MAX_ZOOM;
}

function isTimed(part: Outside, frames: unknown[]): boolean {
  const [first, last] = [frames[0], frames[frames.length - 1]] as { t: number }[];
  return part.start === first.t && part.end === last.t;
}

function isEvent(event: unknown): boolean {
  return (
    isRecord(event) && isNumber(event.time) && Number.isInteger(event.id) && typeof event.type === 'string'
  );
}

function isList(value: unknown, longest = Number.POSITIVE_INFINITY): value is unknown[] {
  return Array.isArray(value) && value.length <= longest;
}

function isRecordList(value: unknown): boolean {
  return isList(value) && value.every(isRecord);
}

function check(passed: boolean, message: string): asserts passed {
  if (!passed) throw new Error(message);
}
