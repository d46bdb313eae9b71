import {
  FORMATION_COLUMN,
  FRAME_CELLS,
  type FrameCell,
  frameKeys,
  type PatchRow,
  POINT_COLUMNS,
} from '../../battle/players/frameColumns';
import { ACTOR_LISTS } from '../../network/wire/actorLists';
import type { ActorList } from '../../network/wire/battlePackets';
import type { Actor, BattleState, Point } from '../../records/battleTypes';

/** Whether the left side knows the actor, and whether the right one does. */
export const KNOWN = 1 + frameKeys.indexOf('known');
export const ENEMY_KNOWN = 1 + frameKeys.indexOf('enemyKnown');

/** One actor as frames describe him, and when that last changed. Times are passes over all actors. */
export interface SeatRow {
  id: string;
  actor: Actor;
  list: ActorList;
  owner: string | undefined;
  /** By column; NONE stands for everything that is no number, and for null. Thousands of them change in each pass. */
  numbers: Float64Array;
  /** By column, what is no number; what hangs on the viewer is told from the left side. */
  cells: FrameCell[];
  changes: number[];
  /** The latest of them. */
  changed: number;
  /** What has changed of him since a pass, if all viewers read the same of it. */
  patch: PatchRow | null;
  patchSince: number;
  /** When he last changed his list or his owner: then he is sent whole. */
  renewed: number;
  seen: number;
  /** Since when each viewer has seen him without a break; 0 when he doesn't. */
  since: number[];
}

export interface SeatRows {
  byId: Map<string, SeatRow>;
  /** Everybody who was listed in the last pass, in the order of the lists. */
  present: SeatRow[];
  pass: number;
}

export function createSeatRows(): SeatRows {
  return { byId: new Map(), present: [], pass: 0 };
}

/** Notes what has changed about anybody since the last pass, and answers those who are gone. */
export function readRows(
  rows: SeatRows,
  s: BattleState,
  owners: ReadonlyMap<string, string>,
  viewers: number,
): SeatRow[] {
  const { byId, present } = rows;
  const pass = ++rows.pass;
  present.length = 0;
  for (const list of ACTOR_LISTS) {
    for (const a of s[list]) {
      let row = byId.get(a.id);
      if (!row) {
        row = newRow(a, list, viewers);
        byId.set(a.id, row);
      }
      row.actor = a;
      row.patch = null;
      row.seen = pass;
      const owner = owners.get(a.id) ?? a.networkOwner ?? undefined;
      if (row.list !== list || row.owner !== owner) {
        row.list = list;
        row.owner = owner;
        row.renewed = pass;
      }
      readActor(row, a, pass);
      present.push(row);
    }
  }
  return byId.size > present.length ? dropGone(rows) : NOBODY;
}

const NOBODY: SeatRow[] = [];

/** On the way to players it would turn into null. */
const NONE = Number.POSITIVE_INFINITY;

export function cellOf({ numbers, cells }: SeatRow, column: number): FrameCell {
  const number = numbers[column];
  return number === NONE ? cells[column] : number;
}

function newRow(a: Actor, list: ActorList, viewers: number): SeatRow {
  return {
    id: a.id,
    actor: a,
    list,
    owner: undefined,
    numbers: new Float64Array(FRAME_CELLS).fill(NONE),
    cells: Array<FrameCell>(FRAME_CELLS).fill(null),
    changes: Array<number>(FRAME_CELLS).fill(0),
    changed: 0,
    patch: null,
    patchSince: 0,
    renewed: 0,
    seen: 0,
    since: Array<number>(viewers).fill(0),
  };
}

/**
 * By name, because a loop over `frameKeys` takes nearly twice as long, and compared here, because only what has changed
 * is worth a call.
 */
function readActor(row: SeatRow, a: Actor, pass: number): void {
  const { numbers, cells } = row;
  if (numbers[1] !== (a.x ?? NONE)) noteNumber(row, 1, a.x ?? NONE, pass);
  if (numbers[2] !== (a.y ?? NONE)) noteNumber(row, 2, a.y ?? NONE, pass);
  if (numbers[3] !== (a.z ?? NONE)) noteNumber(row, 3, a.z ?? NONE, pass);
  if (numbers[4] !== (a.heading ?? NONE)) noteNumber(row, 4, a.heading ?? NONE, pass);
  if (numbers[5] !== (a.pitch ?? NONE)) noteNumber(row, 5, a.pitch ?? NONE, pass);
  if (numbers[6] !== (a.hp ?? NONE)) noteNumber(row, 6, a.hp ?? NONE, pass);
  if (cells[7] !== (a.alive ?? null)) note(row, 7, a.alive ?? null, pass);
  if (numbers[8] !== (a.currentSpeed ?? NONE)) noteNumber(row, 8, a.currentSpeed ?? NONE, pass);
  if (numbers[9] !== (a.aimHeading ?? NONE)) noteNumber(row, 9, a.aimHeading ?? NONE, pass);
  if (numbers[10] !== (a.aimPitch ?? NONE)) noteNumber(row, 10, a.aimPitch ?? NONE, pass);
  if (cells[11] !== (a.posture ?? null)) note(row, 11, a.posture ?? null, pass);
  if (numbers[12] !== (a.jumpHeight ?? NONE)) noteNumber(row, 12, a.jumpHeight ?? NONE, pass);
  if (numbers[13] !== (a.readyAt ?? NONE)) noteNumber(row, 13, a.readyAt ?? NONE, pass);
  if (cells[14] !== (a.supportStage ?? null)) note(row, 14, a.supportStage ?? null, pass);
  if (numbers[15] !== (a.shotsFired ?? NONE)) noteNumber(row, 15, a.shotsFired ?? NONE, pass);
  if (numbers[16] !== (a.ammunition ?? NONE)) noteNumber(row, 16, a.ammunition ?? NONE, pass);
  if (numbers[17] !== (a.revealedUntil ?? NONE)) noteNumber(row, 17, a.revealedUntil ?? NONE, pass);
  if (numbers[18] !== (a.frogMarkedAt ?? NONE)) noteNumber(row, 18, a.frogMarkedAt ?? NONE, pass);
  if (numbers[19] !== (a.machineAmmo ?? NONE)) noteNumber(row, 19, a.machineAmmo ?? NONE, pass);
  if (numbers[20] !== (a.machineReloadAt ?? NONE)) noteNumber(row, 20, a.machineReloadAt ?? NONE, pass);
  if (cells[21] !== (a.era ?? null)) note(row, 21, a.era ?? null, pass);
  if (numbers[22] !== (a.maxHp ?? NONE)) noteNumber(row, 22, a.maxHp ?? NONE, pass);
  if (cells[23] !== (a.flying ?? null)) note(row, 23, a.flying ?? null, pass);
  if (cells[24] !== (a.aimKind ?? null)) note(row, 24, a.aimKind ?? null, pass);
  if (numbers[25] !== (a.shieldHp ?? NONE)) noteNumber(row, 25, a.shieldHp ?? NONE, pass);
  if (cells[26] !== (a.shieldActive ?? null)) note(row, 26, a.shieldActive ?? null, pass);
  if (numbers[27] !== (a.shieldHeading ?? NONE)) noteNumber(row, 27, a.shieldHeading ?? NONE, pass);
  // A side always knows its own, also those who were born after the last look around.
  note(row, KNOWN, a.team === 0 || a.known === true, pass);
  note(row, ENEMY_KNOWN, a.team === 1 || a.enemyKnown === true, pass);
  if (numbers[30] !== (a.aimUpdatedAt ?? NONE)) noteNumber(row, 30, a.aimUpdatedAt ?? NONE, pass);
  const { aimPoint, formationStation, goal, jointHome } = a;
  notePoint(row, POINT_COLUMNS.aimPoint, aimPoint, pass);
  note(row, FORMATION_COLUMN, a.formationId ?? null, pass);
  notePoint(row, POINT_COLUMNS.formationStation, formationStation, pass);
  notePoint(row, POINT_COLUMNS.goal, goal, pass);
  notePoint(row, POINT_COLUMNS.jointHome, jointHome, pass);
}

function notePoint(row: SeatRow, column: number, point: Point | null | undefined, pass: number): void {
  const { numbers } = row;
  const { x, y } = point ?? NO_POINT;
  if (numbers[column] !== x) noteNumber(row, column, x, pass);
  if (numbers[column + 1] !== y) noteNumber(row, column + 1, y, pass);
}

const NO_POINT: Point = { x: NONE, y: NONE };

function noteNumber(row: SeatRow, column: number, value: number, pass: number): void {
  // A zero loses its sign on the way, and both ends of a line have to reckon with the same numbers.
  row.numbers[column] = value + 0;
  row.changes[column] = pass;
  row.changed = pass;
}

function note(row: SeatRow, column: number, value: FrameCell, pass: number): void {
  if (row.cells[column] === value) return;
  row.cells[column] = value;
  row.changes[column] = pass;
  row.changed = pass;
}

function dropGone({ byId, pass }: SeatRows): SeatRow[] {
  const gone: SeatRow[] = [];
  for (const row of byId.values()) if (row.seen !== pass) gone.push(row);
  for (const { id } of gone) byId.delete(id);
  return gone;
}
