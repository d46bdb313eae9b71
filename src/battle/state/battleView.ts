import type { BattleState } from '../../records/battleTypes';
import { CONTROL_FIELDS } from './eraControls';

const MADE_OVER = Symbol('made over');

interface View {
  [MADE_OVER]: Record<string, unknown>;
}

/** What all views have in common: for each field of a battle one that reads it from the record below the view. */
const reading: object = {};

/**
 * A view of a battle reads through to the record below it and keeps what is assigned to its own fields, so
 * that the functions of the left side can serve the other side or a single formation.
 *
 * The battle is not the view's prototype: as one it would become a record of a kind of its own.
 */
export function viewOver(s: BattleState): BattleState {
  // A page may lay a record of its own over a battle; the fields below it count too.
  for (let record: object = s; !(record === reading || record === Object.prototype); ) {
    for (const name of Object.getOwnPropertyNames(record)) if (!(name in reading)) addField(name);
    record = Object.getPrototypeOf(record);
  }
  return Object.create(reading, { [MADE_OVER]: { value: s } });
}

/**
 * The controls of an era are written through; what is assigned to any other field stays with the view, also where the
 * first record that had it writes it through by itself, as that of a drill does.
 */
function addField(name: string): void {
  const isControl = CONTROL_FIELDS.some((control) => control === name);
  Object.defineProperty(reading, name, {
    get(this: View): unknown {
      return this[MADE_OVER][name];
    },
    set(this: View, value: unknown) {
      if (isControl) this[MADE_OVER][name] = value;
      else Object.defineProperty(this, name, { value, writable: true, enumerable: true, configurable: true });
    },
  });
}

/** The battle under a view, or under a view of a view; any other record is its own battle. */
export function battleUnder(record: BattleState): BattleState {
  let s = record;
  // Looked up as a field of its own: a page may lay a record of its own over a battle, and that one counts itself.
  while (Object.hasOwn(s, MADE_OVER)) s = (s as unknown as { [MADE_OVER]: BattleState })[MADE_OVER];
  return s;
}
