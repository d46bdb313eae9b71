/*
 * Packs the actors of each frame onto a numeric tape and rebuilds them as rows. A frame holds, in
 * this order, the number rows of each group, the definitions of actors not met before, and the
 * values that changed; the reader must take them in exactly that order. Writer and reader each
 * keep a running memory, and since later frames tell only what is new, a chunk has to be read from
 * its first frame with a memory that starts empty.
 */
import type { Actor, BattleState } from '../records/battleTypes';
import {
  type ActorDefinition,
  type ActorRow,
  DYNAMIC,
  GROUPS,
  PATH_COLUMN,
  ROW_LENGTH,
  STATIC,
} from './recordingTypes';
import { type OpenTape, reserve, type TapeReader, write, writeNumber } from './tape';

// Some hundred actors are read here twice a second. So their numbers go to the tape as they are, and of all
// the rest only what is new.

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

/**
 * The order is part of the format: a value's index here is its offset in `noteValues` and in the
 * reader's table, so all of them must change together.
 */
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

/** Whom a chunk has defined so far. */
export interface Roll {
  byId: Map<string, number>;
  /** The last values, `SLOTS` for each definition. */
  values: unknown[];
  /** What is new in a frame. In pairs: a place among the values, and what stands there from now on. */
  changes: unknown[];
  newcomers: Actor[];
}

export function newRoll(): Roll {
  return { byId: new Map(), values: [], changes: [], newcomers: [] };
}

export function writeActors(tape: OpenTape, s: BattleState, roll: Roll): void {
  const { byId, changes, newcomers, values } = roll;
  for (const group of GROUPS) {
    const actors = s[group] ?? [];
    reserve(tape, 1 + actors.length * STRIDE);
    // The cell for the count is kept free and filled after the loop, because dead actors are
    // skipped: three actors with one dead give 2.
    const sizeAt = tape.end++;
    let size = 0;
    for (const a of actors) {
      // Only an explicit false leaves an actor out; one without the field is recorded.
      if (a.alive === false) continue;
      const definition = byId.get(a.id) ?? define(a, roll);
      writeNumbers(a, definition, tape.cells, tape.end);
      // Each definition owns 16 places in a row: definition 2 has 32 to 47.
      noteValues(a, definition * SLOTS, values, changes);
      tape.end += STRIDE;
      size++;
    }
    tape.cells[sizeAt] = size;
  }
  writeNumber(tape, newcomers.length);
  for (const a of newcomers) writeDefinition(tape, a);
  // Counts array entries, two for each change, which is why the reader steps down by 2.
  writeNumber(tape, changes.length);
  for (let i = 0; i < changes.length; i += 2) {
    const place = changes[i] as number;
    writeNumber(tape, place);
    // The remainder recovers the field name: place 37 is slot 5 of definition 2, `shieldActive`.
    write(tape, changes[i + 1], VALUES[place % SLOTS]);
  }
  // Emptied in place, as the roll keeps these same arrays; otherwise the next frame would tell
  // everything again.
  newcomers.length = 0;
  changes.length = 0;
}

function define(a: Actor, { byId, newcomers, values }: Roll): number {
  const definition = byId.size;
  byId.set(a.id, definition);
  newcomers.push(a);
  // Starts as null, which the reader also assumes for a place it was never told of, so missing
  // values cost nothing.
  for (let slot = 0; slot < SLOTS; slot++) values.push(null);
  return definition;
}

/** The values of `STATIC`. */
function writeDefinition(tape: OpenTape, a: Actor & { start?: number; duration?: number }): void {
  // One write for each field in the order of `STATIC`, even when the actor lacks it, or the reader
  // would assign later values to wrong fields. Written once per chunk, so a later change to these
  // fields is not recorded.
  write(tape, a.id);
  write(tape, a.team);
  write(tape, a.type);
  write(tape, a.role);
  write(tape, a.era);
  write(tape, a.faction);
  write(tape, a.personalPaint, 'personalPaint');
  write(tape, a.paint, 'paint');
  write(tape, a.modernRole);
  write(tape, a.modernSlot);
  write(tape, a.maxHp);
  write(tape, a.visionRange);
  write(tape, a.attackRange);
  write(tape, a.exoskeleton);
  write(tape, a.flying);
  write(tape, a.airborne);
  write(tape, a.pitch);
  write(tape, a.baseGroup);
  write(tape, a.initialMembers);
  write(tape, a.recon);
  write(tape, a.passengers);
  write(tape, a.start);
  write(tape, a.duration);
}

function writeNumbers(a: Actor, definition: number, to: Float64Array, at: number): void {
  to[at] = definition;
  to[at + 1] = a.x;
  to[at + 2] = a.y;
  to[at + 3] = a.z;
  to[at + 4] = a.heading;
  // NaN marks a missing number, so that a real 0 stays distinct.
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
  // 1 while waypoints remain and no new path is wanted: index 2 of 5 gives 1, index 5 of 5 gives
  // 0.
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
  noteAgain(a.salvo, at + 10, last, changes);
  note(a.lastFireArea, at + 11, last, changes);
  note(a.targetId, at + 12, last, changes);
  note(a.combatBehavior, at + 13, last, changes);
  note(a.fireMode, at + 14, last, changes);
  noteAgain(a.reaction, at + 15, last, changes);
}

function note(value: unknown, place: number, last: unknown[], changes: unknown[]): void {
  const noted = value ?? null;
  // Compares by identity, so an object altered in place would go unnoticed; such fields go through
  // `noteAgain`.
  if (noted === last[place]) return;
  last[place] = noted;
  changes.push(place, noted);
}

/** For a record that is written to: it may be new although it is the same one. */
function noteAgain(
  value: object | null | undefined,
  place: number,
  last: unknown[],
  changes: unknown[],
): void {
  // Forgetting the last value forces the record out in every frame while it exists. Once it is
  // gone, null is noted a single time.
  if (value) last[place] = null;
  note(value, place, last, changes);
}

const NUMBER_COLUMNS = NUMBERS.map(columnOf);
const VALUE_COLUMNS = VALUES.map(columnOf);

function columnOf(field: (typeof DYNAMIC)[number]): number {
  // Column 0 holds the definition number, hence the shift by one.
  return DYNAMIC.indexOf(field) + 1;
}

/** What the frames of a chunk have told of its actors so far. */
export interface KnownActors {
  definitions: ActorDefinition[];
  values: unknown[];
}

/** The rows of a frame, list by list. */
export function readActors(tape: TapeReader, { definitions, values }: KnownActors): ActorRow[][] {
  const groups = GROUPS.map(() => Array.from({ length: tape.number() }, () => readNumbers(tape)));
  for (let newcomers = tape.number(); newcomers > 0; newcomers--) definitions.push(readDefinition(tape));
  // The place is read before the value, since the left side of the assignment is evaluated first.
  for (let parts = tape.number(); parts > 0; parts -= 2) values[tape.number()] = tape.read();
  // Rows are completed only now because the changes follow the numbers on the tape. An unchanged
  // object is shared by the rows of several frames.
  for (const row of groups.flat()) {
    const at = (row[0] as number) * SLOTS;
    VALUE_COLUMNS.forEach((column, slot) => {
      row[column] = values[at + slot] ?? null;
    });
  }
  return groups;
}

function readNumbers(tape: TapeReader): ActorRow {
  const row: ActorRow = Array(ROW_LENGTH).fill(null);
  row[0] = tape.number();
  for (const column of NUMBER_COLUMNS) row[column] = tape.read();
  row[PATH_COLUMN] = tape.number() === 1;
  return row;
}

function readDefinition(tape: TapeReader): ActorDefinition {
  const definition: ActorDefinition = {};
  for (const field of STATIC) {
    const value = tape.read();
    if (value !== undefined) definition[field] = value;
  }
  return definition;
}
