import { type FrameCell, frameKeys, type PatchRow, POINT_COLUMNS } from '../../battle/players/frameColumns';
import type { BattlePacket } from './battlePackets';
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

/** Sends the numbers of actors only as exactly as one sees them, and only when that makes a difference. */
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
      return { ...packet, patches };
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
