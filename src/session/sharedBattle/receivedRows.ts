import {
  FORMATION_COLUMN,
  type FrameRow,
  type PatchRow,
  POINT_COLUMNS,
} from '../../battle/players/frameColumns';
import type { ActorValues, NetworkMotion } from '../../page/handles/sessionHandles';
import type { Actor, BattleState } from '../../records/battleTypes';

type Values = Record<string, unknown>;

/** What the rows of a frame are read with. */
export interface RowReader {
  battle: BattleState;
  motion: NetworkMotion;
  /** Fields of an actor by column, from the second one on. */
  keys: readonly string[];
  /** ms from one pose to the next when they come rarely: then a patch tells all that has changed since. */
  interval: number | null;
  now: number;
}

/** By battle and actor: the last values that were received. What is on display still moves towards them. */
const lastValues = new WeakMap<BattleState, Map<string, Values>>();

/** A whole row tells neither of stations nor of goals. */
export function applyRow(reader: RowReader, row: FrameRow): void {
  const { battle, keys } = reader;
  const actor = battle.actorIndex.get(row[0]);
  if (!actor) return;
  const values: Values = {};
  for (let i = 0; i < keys.length; i++) values[keys[i]] = row[i + 1];
  rememberedValues(battle).set(actor.id, values);
  for (let column = keys.length + 1; column <= FORMATION_COLUMN; column++) {
    applyOther(actor, column, row[column]);
  }
  moveActor(reader, actor, values);
}

export function applyPatch(reader: RowReader, patch: PatchRow): void {
  const { battle, keys, interval } = reader;
  const actor = battle.actorIndex.get(patch[0]);
  if (!actor) return;
  const values = valuesOf(battle, actor, keys);
  const changed: Values = interval === null ? values : {};
  let isEarly = false;
  for (let i = 1; i < patch.length; i += 2) {
    const column = patch[i] as number;
    const value = patch[i + 1];
    const key = keys[column - 1];
    if (key === undefined) {
      if (!applyOther(actor, column, value)) isEarly = true;
    } else {
      values[key] = value;
      changed[key] = value;
    }
  }
  // Now there is a point for a y that came before its x.
  if (isEarly) for (let i = 1; i < patch.length; i += 2) applyOther(actor, patch[i] as number, patch[i + 1]);
  moveActor(reader, actor, changed);
}

function moveActor({ motion, interval, now }: RowReader, actor: Actor, values: ActorValues): void {
  if (interval === null) motion.receive(actor, values, now);
  else motion.receiveSparse(actor, values, now, interval);
}

/** The actor is another one from now on, or gone. */
export function forgetValues(battle: BattleState, id: string): void {
  lastValues.get(battle)?.delete(id);
}

function rememberedValues(battle: BattleState): Map<string, Values> {
  let remembered = lastValues.get(battle);
  if (!remembered) {
    remembered = new Map();
    lastValues.set(battle, remembered);
  }
  return remembered;
}

function valuesOf(battle: BattleState, actor: Actor, keys: readonly string[]): Values {
  const remembered = rememberedValues(battle);
  let values = remembered.get(actor.id);
  if (!values) {
    values = {};
    for (const key of keys) values[key] = (actor as unknown as Values)[key] ?? null;
    remembered.set(actor.id, values);
  }
  return values;
}

/** By column: the points of an actor. */
const POINTS = new Map<number, { name: string; axis: 'x' | 'y' }>();
for (const [name, column] of Object.entries(POINT_COLUMNS)) {
  POINTS.set(column, { name, axis: 'x' }).set(column + 1, { name, axis: 'y' });
}

/** A point without an x is no point. False: there is none that could take this y. */
function applyOther(actor: Actor, column: number, value: unknown): boolean {
  if (column === FORMATION_COLUMN) actor.formationId = value as Actor['formationId'];
  const place = POINTS.get(column);
  if (!place) return true;
  const points = actor as unknown as Record<string, Record<string, unknown> | null>;
  const { name, axis } = place;
  if (axis === 'x' && value === null) points[name] = null;
  else if (axis === 'x') points[name] = { x: value, y: points[name]?.y ?? 0 };
  else if (points[name]) points[name].y = value;
  else return false;
  return true;
}
