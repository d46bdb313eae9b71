import type { FrameCell, PatchRow } from '../battle/players/frameColumns';
import type { BattleFrame, BattlePacket } from '../network/wire/battlePackets';
import { forgetReplaced } from '../network/wire/replacedActors';

/** ms between two poses of an actor. The receiving page eases him over that time. */
export const POSE_INTERVAL = 200;
/** x, y, z and heading: the first columns of a frame row. */
export const POSE_COLUMNS = 4;

const TOLERANCE = 1e-7;

/** The latest values of the pose columns that wait, by column. */
type HeldPose = (FrameCell | undefined)[];

export interface PoseSampler {
  /** The packet to send in the place of this one, which stays as it is. */
  process(packet: BattlePacket): BattlePacket;
}

/** Holds places and headings back, so that they travel every other frame; everything else goes through at once. */
export function createPoseSampler(): PoseSampler {
  const pending = new Map<string, HeldPose>();
  let published = 0;
  return {
    process(packet) {
      if (packet.type === 'battle.frame') {
        forgetReplaced(pending, packet);
        const isDue =
          packet.elapsed - published >= POSE_INTERVAL / 1000 - TOLERANCE ||
          Boolean(packet.result) ||
          packet.phase !== 'running';
        if (isDue) published = packet.elapsed;
        return { ...packet, patches: sample(packet, pending, isDue), directPoseInterval: POSE_INTERVAL };
      }
      if (packet.type === 'battle.snapshot' || packet.type === 'battle.opening') {
        pending.clear();
        published = (packet.type === 'battle.snapshot' ? packet.state.elapsed : packet.elapsed) ?? 0;
      }
      return packet;
    },
  };
}

function sample({ patches }: BattleFrame, pending: Map<string, HeldPose>, isDue: boolean): PatchRow[] {
  const rows: PatchRow[] = [];
  for (const patch of patches) {
    const [id] = patch;
    const row: PatchRow = [id];
    let pose = pending.get(id);
    for (let i = 1; i < patch.length; i += 2) {
      const column = patch[i] as number;
      if (column <= POSE_COLUMNS) {
        pose ??= hold(pending, id);
        pose[column] = patch[i + 1];
      } else {
        row.push(column, patch[i + 1]);
      }
    }
    if (isDue && pose) release(row, pose, pending);
    if (row.length > 1) rows.push(row);
  }
  if (!isDue) return rows;
  for (const [id, pose] of pending) {
    const row: PatchRow = [id];
    release(row, pose, pending);
    rows.push(row);
  }
  return rows;
}

function hold(pending: Map<string, HeldPose>, id: string): HeldPose {
  const pose: HeldPose = [];
  pending.set(id, pose);
  return pose;
}

function release(row: PatchRow, pose: HeldPose, pending: Map<string, HeldPose>): void {
  for (let column = 1; column <= POSE_COLUMNS; column++) {
    const value = pose[column];
    if (value !== undefined) row.push(column, value);
  }
  pending.delete(row[0]);
}
