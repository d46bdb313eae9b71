import type { Actor, BattleState } from '../battle/state/battleTypes';
import { clone } from './copyRule';
import {
  type ActorDefinition,
  type ActorRow,
  DYNAMIC,
  GROUPS,
  PATH_COLUMN,
  ROW_LENGTH,
  STATIC,
} from './recordingTypes';

// Some hundred actors are read here twice a second, in the middle of a battle. So their numbers go straight
// into one list of plain numbers, and of all the rest only what is new is noted. Rows are made of it later
// and elsewhere.

const NUMBERS = [
  'x',
  'y',
  'z',
  'heading',
  'aimHeading',
  'hp',
  'currentSpeed',
  'jumpHeight',
  'shieldHeading',
  'revealedUntil',
  'members',
  'ammunition',
  'readyAt',
  'defenseHeading',
] as const;

const VALUES = [
  'known',
  'enemyKnown',
  'formationId',
  'escortId',
  'posture',
  'shieldActive',
  'stage',
  'supportStage',
  'hit',
  'weaponRaised',
  'salvo',
  'lastFireArea',
  'targetId',
  'combatBehavior',
  'fireMode',
  'reaction',
] as const;

/** Definition, numbers, path flag. */
const STRIDE = NUMBERS.length + 2;
const SLOTS = VALUES.length;

/** The actors of a frame. */
export interface ActorCapture {
  /** How many of each actor list. */
  sizes: number[];
  /** `STRIDE` numbers for each actor; NaN stands for nothing. */
  numbers: Float64Array;
  /** In pairs: the place of a value, `SLOTS` for each definition, and what stands there from now on. */
  changes: unknown[];
}

/** Whom a chunk has defined so far. */
export interface Roll {
  /** The static values of each. */
  definitions: unknown[][];
  byId: Map<string, number>;
  /** The last values by their place. */
  values: unknown[];
}

export function newRoll(): Roll {
  return { definitions: [], byId: new Map(), values: [] };
}

export function captureActors(s: BattleState, roll: Roll): ActorCapture {
  const lists = GROUPS.map((group) => (s[group] ?? []).filter(isAlive));
  const sizes = lists.map((list) => list.length);
  const numbers = new Float64Array(STRIDE * sizes.reduce((sum, size) => sum + size, 0));
  const changes: unknown[] = [];
  let at = 0;
  for (const list of lists) {
    for (const a of list) {
      const definition = roll.byId.get(a.id) ?? define(a, roll);
      writeNumbers(a, definition, numbers, at);
      noteValues(a, definition * SLOTS, roll.values, changes);
      at += STRIDE;
    }
  }
  return { sizes, numbers, changes };
}

function isAlive(a: Actor): boolean {
  return a.alive !== false;
}

function define(a: Actor, { definitions, byId, values }: Roll): number {
  byId.set(a.id, definitions.length);
  for (let slot = 0; slot < SLOTS; slot++) values.push(null);
  return definitions.push(staticValues(a)) - 1;
}

/** The values of `STATIC`. */
function staticValues(a: Actor & { start?: number; duration?: number }): unknown[] {
  return [
    a.id,
    a.team,
    a.type,
    a.role,
    a.era,
    a.faction,
    a.personalPaint,
    a.paint,
    a.modernRole,
    a.modernSlot,
    a.maxHp,
    a.visionRange,
    a.attackRange,
    a.exoskeleton,
    a.flying,
    a.airborne,
    a.pitch,
    a.baseGroup,
    a.initialMembers,
    a.recon,
    a.passengers,
    a.start,
    a.duration,
  ];
}

function writeNumbers(a: Actor, definition: number, to: Float64Array, at: number): void {
  to[at] = definition;
  to[at + 1] = a.x;
  to[at + 2] = a.y;
  to[at + 3] = a.z;
  to[at + 4] = a.heading;
  to[at + 5] = a.aimHeading ?? Number.NaN;
  to[at + 6] = a.hp;
  to[at + 7] = a.currentSpeed ?? Number.NaN;
  to[at + 8] = a.jumpHeight ?? Number.NaN;
  to[at + 9] = a.shieldHeading ?? Number.NaN;
  to[at + 10] = a.revealedUntil ?? Number.NaN;
  to[at + 11] = a.members ?? Number.NaN;
  to[at + 12] = a.ammunition ?? Number.NaN;
  to[at + 13] = a.readyAt ?? Number.NaN;
  to[at + 14] = a.defenseHeading ?? Number.NaN;
  to[at + 15] = !a.needsPath && (a.pathIndex ?? 0) < (a.path?.length ?? 0) ? 1 : 0;
}

/** Hits, raised weapons and fire areas are replaced as a whole; salvos and reactions are written to. */
function noteValues(a: Actor, at: number, last: unknown[], changes: unknown[]): void {
  note(a.known, at, last, changes);
  note(a.enemyKnown, at + 1, last, changes);
  note(a.formationId, at + 2, last, changes);
  note(a.escortId, at + 3, last, changes);
  note(a.posture, at + 4, last, changes);
  note(a.shieldActive, at + 5, last, changes);
  note(a.stage, at + 6, last, changes);
  note(a.supportStage, at + 7, last, changes);
  note(a.hit, at + 8, last, changes);
  note(a.weaponRaised, at + 9, last, changes);
  note(a.salvo && clone(a.salvo), at + 10, last, changes);
  note(a.lastFireArea, at + 11, last, changes);
  note(a.targetId, at + 12, last, changes);
  note(a.combatBehavior, at + 13, last, changes);
  note(a.fireMode, at + 14, last, changes);
  note(a.reaction && clone(a.reaction), at + 15, last, changes);
}

function note(value: unknown, place: number, last: unknown[], changes: unknown[]): void {
  const noted = value ?? null;
  if (noted === last[place]) return;
  last[place] = noted;
  changes.push(place, noted);
}

const NUMBER_COLUMNS = NUMBERS.map(columnOf);
const VALUE_COLUMNS = VALUES.map(columnOf);

function columnOf(field: (typeof DYNAMIC)[number]): number {
  return DYNAMIC.indexOf(field) + 1;
}

export function definitionOf(values: readonly unknown[]): ActorDefinition {
  const definition: ActorDefinition = {};
  STATIC.forEach((field, i) => {
    if (values[i] !== undefined) definition[field] = clone(values[i]);
  });
  return definition;
}

/** The rows of a frame, list by list. `values` goes from frame to frame of a chunk and is empty at first. */
export function rowsOf({ sizes, numbers, changes }: ActorCapture, values: unknown[]): ActorRow[][] {
  for (let i = 0; i < changes.length; i += 2) values[changes[i] as number] = changes[i + 1];
  let at = 0;
  return sizes.map((size) =>
    Array.from({ length: size }, () => {
      const row = rowAt(numbers, at, values);
      at += STRIDE;
      return row;
    }),
  );
}

function rowAt(numbers: Float64Array, at: number, values: unknown[]): ActorRow {
  const definition = numbers[at];
  const row: ActorRow = Array(ROW_LENGTH).fill(null);
  row[0] = definition;
  NUMBER_COLUMNS.forEach((column, i) => {
    const value = numbers[at + 1 + i];
    if (Number.isFinite(value)) row[column] = value;
  });
  VALUE_COLUMNS.forEach((column, slot) => {
    row[column] = values[definition * SLOTS + slot] ?? null;
  });
  row[PATH_COLUMN] = numbers[at + STRIDE - 1] === 1;
  return row;
}
