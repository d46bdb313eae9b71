/*
 * Plays the part of a player's page: it builds its view of the battle from packets alone, so that
 * tests can compare it with the real one. A snapshot replaces everything, and frames then change
 * it through additions, patches and removals. A frame that speaks of an unknown actor throws, so a
 * gap in what was sent doesn't go unnoticed.
 */
import { FORMATION_COLUMN, frameKeys, POINT_COLUMNS } from '../../../battle/players/frameColumns';
import type { ActorList, BattleFrame, BattlePacket, SeatState } from '../../../network/wire/battlePackets';
import type { Actor, BattleState } from '../../../records/battleTypes';

/** What a player's page knows of the battle from snapshots and frames alone. */
export interface SeatPage {
  state: SeatState;
  /** Where each actor stands. */
  lists: Map<string, ActorList>;
  /**
   * Copies by id, which patches write into.
   */
  actors: Map<string, Actor>;
  /**
   * A snapshot sets them; frames append, and the latest 240 are kept.
   */
  events: BattleState['events'];
  opening: unknown;
}

export function newPage(): SeatPage {
  return {
    state: { network: {}, networkMarkers: [] },
    lists: new Map(),
    actors: new Map(),
    events: [],
    opening: null,
  };
}

const LISTS: ActorList[] = ['units', 'enemies', 'scouts', 'supportUnits', 'autonomous', 'airborneTeams'];

export function show(page: SeatPage, packet: BattlePacket): void {
  if (packet.type === 'battle.opening') page.opening = packet.networkOpening;
  if (packet.type === 'battle.frame') showFrame(page, packet);
  if (packet.type !== 'battle.snapshot') return;
  const { state } = packet;
  page.state = state;
  page.opening = state.networkOpening;
  page.events = state.events ?? [];
  page.lists.clear();
  page.actors.clear();
  for (const list of LISTS) for (const a of state[list] ?? []) put(page, list, a);
}

function showFrame(page: SeatPage, frame: BattleFrame): void {
  const { added, patches, removed, events, display, networkOpening, ...state } = frame;
  // Additions come first, so a patch in the same frame may already concern a new actor.
  for (const { bucket, actor } of added) put(page, bucket, actor);
  for (const [id, ...cells] of patches) {
    const a = page.actors.get(id);
    if (!a) throw new Error(`A patch for ${id}, who was never there`);
    // After the id, columns and values take turns: [id, 3, v, 7, w] writes v to column 3 and w to
    // column 7.
    for (let i = 0; i < cells.length; i += 2) write(a, cells[i] as number, cells[i + 1]);
  }
  for (const id of removed) {
    if (!page.actors.delete(id)) throw new Error(`${id} is removed and was never there`);
    page.lists.delete(id);
  }
  page.events = [...page.events, ...events].slice(-240);
  page.opening = networkOpening;
  // What is left of the frame and the fields of its display go straight into the state.
  Object.assign(page.state, state, display);
}

/** Players of one side are sent the same record, and each page writes into its own. */
function put(page: SeatPage, list: ActorList, a: Actor): void {
  page.actors.set(a.id, { ...a });
  page.lists.set(a.id, list);
}

function write(a: Actor, column: number, value: unknown): void {
  const fields = a as unknown as Record<string, unknown>;
  // Columns count from 1, so column 1 is `frameKeys[0]`.
  if (column <= frameKeys.length) fields[frameKeys[column - 1]] = value;
  else if (column === FORMATION_COLUMN) a.formationId = value as string | null;
  else writePoint(fields, column, value);
}

/**
 * A point takes two columns, x and then y. Null for x removes the whole point, and y is ignored
 * while there is no point, so x must come first. Each write makes a new object, because `put`
 * copies an actor only one level deep and its points may be shared with other pages.
 */
function writePoint(fields: Record<string, unknown>, column: number, value: unknown): void {
  for (const [name, x] of Object.entries(POINT_COLUMNS)) {
    const point = fields[name] as object | null | undefined;
    if (column === x) fields[name] = value === null ? null : { ...point, x: value };
    if (column === x + 1 && point) fields[name] = { ...point, y: value };
  }
}
