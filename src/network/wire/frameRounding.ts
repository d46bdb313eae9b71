import { type FrameCell, frameKeys, type PatchRow, POINT_COLUMNS } from '../../battle/players/frameColumns';
import type { BattlePacket } from './battlePackets';
import type { JsonRecord } from './jsonValues';
import { forgetReplaced } from './replacedActors';

// Nobody sees an actor move by a thousandth of a unit, but it costs ten bytes, ten times a second.

/** Steps in one unit. */
const PLACE = 8;
const ANGLE = 100;
const OTHER = 10;

const STEPS_BY_COLUMN: readonly number[] = stepsByColumn();

export interface FrameRounding {
  /** The packet to send in the place of this one, which stays as it is. */
  process(packet: BattlePacket): BattlePacket;
}

/** Sends numbers only as exactly as one sees them, and those of actors only when that makes a difference. */
export function createFrameRounding(): FrameRounding {
  const sent = new Map<string, FrameCell[]>();
  return {
    process(packet) {
      if (packet.type === 'battle.snapshot') sent.clear();
      if (packet.type !== 'battle.frame') return packet;
      forgetReplaced(sent, packet);
      const patches: PatchRow[] = [];
      for (const patch of packet.patches) {
        const row = roundRow(patch, sent);
        if (row.length > 1) patches.push(row);
      }
      const { events, projectiles } = packet;
      return { ...packet, patches, events: events.map(shortened), projectiles: projectiles.map(shortened) };
    },
  };
}

function roundRow(patch: PatchRow, sent: Map<string, FrameCell[]>): PatchRow {
  const [id] = patch;
  const row: PatchRow = [id];
  let cells = sent.get(id);
  if (!cells) {
    cells = [];
    sent.set(id, cells);
  }
  for (let i = 1; i < patch.length; i += 2) {
    const column = patch[i] as number;
    const cell = rounded(patch[i + 1], STEPS_BY_COLUMN[column]);
    if (cells[column] === cell) continue;
    cells[column] = cell;
    row.push(column, cell);
  }
  return row;
}

function rounded(cell: FrameCell, steps: number): FrameCell {
  return typeof cell === 'number' ? Math.round(cell * steps) / steps : cell;
}

const copies = new WeakMap<object, object>();

/** A copy with shorter numbers. Most shots come again as the same record, which has not changed then. */
function shortened<Entry extends object>(entry: Entry): Entry {
  let copy = copies.get(entry);
  if (!copy) {
    copy = shorten(entry) as object;
    copies.set(entry, copy);
  }
  return copy as Entry;
}

function shorten(value: unknown): unknown {
  if (typeof value === 'number') return Math.round(value * 100) / 100;
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map(shorten);
  const record: JsonRecord = { ...value };
  for (const name in record) record[name] = shorten(record[name]);
  return record;
}

function stepsByColumn(): number[] {
  const steps = [OTHER, ...frameKeys.map(stepsOf)];
  for (const x of Object.values(POINT_COLUMNS)) {
    steps[x] = PLACE;
    steps[x + 1] = PLACE;
  }
  return steps;
}

function stepsOf(name: string): number {
  if (['x', 'y', 'z'].includes(name)) return PLACE;
  return /heading|pitch/i.test(name) ? ANGLE : OTHER;
}
