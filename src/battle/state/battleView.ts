import type { BattleState } from './battleTypes';

const MADE_OVER = Symbol('made over');

/**
 * A view of a battle reads through to the record below it and keeps what is assigned to its own fields, so
 * that the functions of the left side can serve the other side or a single formation.
 */
export function viewOver(s: BattleState): BattleState {
  return Object.create(s, { [MADE_OVER]: { value: s } });
}

/** The battle under a view, or under a view of a view; any other record is its own battle. */
export function battleUnder(record: BattleState): BattleState {
  let s = record;
  // Looked up as an own field: a page may lay a record of its own over a battle, and that one counts itself.
  while (Object.hasOwn(s, MADE_OVER)) s = (s as unknown as { [MADE_OVER]: BattleState })[MADE_OVER];
  return s;
}
