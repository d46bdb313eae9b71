import {
  FORMATION_COLUMN,
  FRAME_CELLS,
  type FrameCell,
  frameKeys,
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
  /** By column; what hangs on the viewer is told from the left side. */
  cells: (FrameCell | undefined)[];
  changes: number[];
  /** The latest of them. */
  changed: number;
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

function newRow(a: Actor, list: ActorList, viewers: number): SeatRow {
  return {
    id: a.id,
    actor: a,
    list,
    owner: undefined,
    cells: Array<FrameCell | undefined>(FRAME_CELLS).fill(undefined),
    changes: Array<number>(FRAME_CELLS).fill(0),
    changed: 0,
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
  const { cells } = row;
  if (cells[1] !== a.x) note(row, 1, a.x, pass);
  if (cells[2] !== a.y) note(row, 2, a.y, pass);
  if (cells[3] !== a.z) note(row, 3, a.z, pass);
  if (cells[4] !== a.heading) note(row, 4, a.heading, pass);
  if (cells[5] !== a.pitch) note(row, 5, a.pitch, pass);
  if (cells[6] !== a.hp) note(row, 6, a.hp, pass);
  if (cells[7] !== a.alive) note(row, 7, a.alive, pass);
  if (cells[8] !== a.currentSpeed) note(row, 8, a.currentSpeed, pass);
  if (cells[9] !== a.aimHeading) note(row, 9, a.aimHeading, pass);
  if (cells[10] !== a.aimPitch) note(row, 10, a.aimPitch, pass);
  if (cells[11] !== a.posture) note(row, 11, a.posture, pass);
  if (cells[12] !== a.jumpHeight) note(row, 12, a.jumpHeight, pass);
  if (cells[13] !== a.readyAt) note(row, 13, a.readyAt, pass);
  if (cells[14] !== a.supportStage) note(row, 14, a.supportStage, pass);
  if (cells[15] !== a.shotsFired) note(row, 15, a.shotsFired, pass);
  if (cells[16] !== a.ammunition) note(row, 16, a.ammunition, pass);
  if (cells[17] !== a.revealedUntil) note(row, 17, a.revealedUntil, pass);
  if (cells[18] !== a.frogMarkedAt) note(row, 18, a.frogMarkedAt, pass);
  if (cells[19] !== a.machineAmmo) note(row, 19, a.machineAmmo, pass);
  if (cells[20] !== a.machineReloadAt) note(row, 20, a.machineReloadAt, pass);
  if (cells[21] !== a.era) note(row, 21, a.era, pass);
  if (cells[22] !== a.maxHp) note(row, 22, a.maxHp, pass);
  if (cells[23] !== a.flying) note(row, 23, a.flying, pass);
  if (cells[24] !== a.aimKind) note(row, 24, a.aimKind, pass);
  if (cells[25] !== a.shieldHp) note(row, 25, a.shieldHp, pass);
  if (cells[26] !== a.shieldActive) note(row, 26, a.shieldActive, pass);
  if (cells[27] !== a.shieldHeading) note(row, 27, a.shieldHeading, pass);
  // A side always knows its own, also those who were born after the last look around.
  note(row, KNOWN, a.team === 0 || a.known === true, pass);
  note(row, ENEMY_KNOWN, a.team === 1 || a.enemyKnown === true, pass);
  if (cells[30] !== a.aimUpdatedAt) note(row, 30, a.aimUpdatedAt, pass);
  const { aimPoint, formationStation, goal, jointHome } = a;
  notePoint(row, POINT_COLUMNS.aimPoint, aimPoint, pass);
  note(row, FORMATION_COLUMN, a.formationId, pass);
  notePoint(row, POINT_COLUMNS.formationStation, formationStation, pass);
  notePoint(row, POINT_COLUMNS.goal, goal, pass);
  notePoint(row, POINT_COLUMNS.jointHome, jointHome, pass);
}

function notePoint(row: SeatRow, column: number, point: Point | null | undefined, pass: number): void {
  const { cells } = row;
  if (cells[column] !== point?.x) note(row, column, point?.x, pass);
  if (cells[column + 1] !== point?.y) note(row, column + 1, point?.y, pass);
}

function note(row: SeatRow, column: number, value: FrameCell | undefined, pass: number): void {
  const old = row.cells[column];
  if (old === value || Object.is(old, value)) return;
  // A zero loses its sign on the way, and both ends of a line have to reckon with the same numbers.
  row.cells[column] = value === 0 ? 0 : value;
  // Players get null for both.
  if ((old ?? null) === (value ?? null)) return;
  row.changes[column] = pass;
  row.changed = pass;
}

function dropGone({ byId, pass }: SeatRows): SeatRow[] {
  const gone: SeatRow[] = [];
  for (const row of byId.values()) if (row.seen !== pass) gone.push(row);
  for (const { id } of gone) byId.delete(id);
  return gone;
}
