import type { FrameCell, PatchRow } from '../battle/players/frameColumns';
import { Attached } from '../network/wire/attached';
import type { BattleFrame, BattlePacket } from '../network/wire/battlePackets';
import { forgetReplaced } from '../network/wire/replacedActors';
import { addCell, beginRow, finishRow } from './rowDraft';

/** ms between two poses of an actor. The receiving page eases him over that time. */
const POSE_INTERVAL = 200;
/** x, y, z and heading: the first columns of a frame row. */
const POSE_COLUMNS = 4;

const TOLERANCE = 1e-7;

/** The latest values of the pose columns that wait, by column. */
type HeldPose = (FrameCell | undefined)[];

/** Never written to after its frame, so that lines in step can hold the same. */
type HeldPoses = ReadonlyMap<string, HeldPose>;

const NOTHING: HeldPoses = new Map();

export interface PoseSampler {
  /** The packet to send in the place of this one, which stays as it is. */
  process(packet: BattlePacket): BattlePacket;
}

/** Holds places and headings back, so that they travel every other frame; everything else goes through at once. */
export function createPoseSampler(): PoseSampler {
  let held = NOTHING;
  let published = 0;
  return {
    process(packet) {
      if (packet.type === 'battle.frame') {
        const isDue =
          packet.elapsed - published >= POSE_INTERVAL / 1000 - TOLERANCE ||
          Boolean(packet.result) ||
          packet.phase !== 'running';
        if (isDue) published = packet.elapsed;
        const { patches, after } = sampleOf(packet, held, isDue);
        held = after;
        return { ...packet, patches, directPoseInterval: POSE_INTERVAL };
      }
      if (packet.type === 'battle.snapshot' || packet.type === 'battle.opening') {
        held = NOTHING;
        published = (packet.type === 'battle.snapshot' ? packet.state.elapsed : packet.elapsed) ?? 0;
      }
      return packet;
    },
  };
}

interface Sample extends Pick<BattleFrame, 'added' | 'removed'> {
  before: HeldPoses;
  isDue: boolean;
  patches: PatchRow[];
  after: HeldPoses;
}

/** By the list of patches. Players of one side who are in step are sent the same lists. */
const samples = new Attached<readonly PatchRow[], Sample[]>();

function sampleOf(frame: BattleFrame, before: HeldPoses, isDue: boolean): Sample {
  let known = samples.get(frame.patches);
  if (!known) {
    known = [];
    samples.set(frame.patches, known);
  }
  const { added, removed } = frame;
  for (const sample of known) {
    const isSame = sample.before === before && sample.isDue === isDue;
    if (isSame && sample.added === added && sample.removed === removed) return sample;
  }
  const held = new Map<string, HeldPose>();
  // Copied as a whole, a map makes a pair of each entry.
  before.forEach((pose, id) => {
    held.set(id, pose);
  });
  forgetReplaced(held, frame);
  const patches = sample(frame, held, isDue);
  const after = held.size === 0 ? NOTHING : held;
  const fresh = { added, removed, before, isDue, patches, after };
  known.push(fresh);
  return fresh;
}

function sample({ patches }: BattleFrame, held: Map<string, HeldPose>, isDue: boolean): PatchRow[] {
  const rows: PatchRow[] = [];
  for (const given of patches) {
    const patch = poseFirst(given);
    const [id] = patch;
    const rest = endOfPose(patch);
    const before = held.get(id);
    const pose = rest > 1 ? moved(before, patch, rest) : before;
    if (isDue && pose) {
      rows.push(released(id, pose, patch, rest));
      held.delete(id);
    } else {
      if (pose && pose !== before) held.set(id, pose);
      if (rest < patch.length) rows.push(rest === 1 ? patch : [id, ...patch.slice(rest)]);
    }
  }
  if (!isDue) return rows;
  held.forEach((pose, id) => {
    rows.push(released(id, pose));
  });
  held.clear();
  return rows;
}

/** The columns of a battle's own rows come in their order, and needn't be sorted. */
function poseFirst(patch: PatchRow): PatchRow {
  let i = endOfPose(patch);
  while (i < patch.length && (patch[i] as number) > POSE_COLUMNS) i += 2;
  if (i >= patch.length) return patch;
  const pose: FrameCell[] = [];
  const others: FrameCell[] = [];
  for (i = 1; i < patch.length; i += 2) {
    ((patch[i] as number) <= POSE_COLUMNS ? pose : others).push(patch[i], patch[i + 1]);
  }
  return [patch[0], ...pose, ...others];
}

function endOfPose(patch: PatchRow): number {
  let end = 1;
  while (end < patch.length && (patch[end] as number) <= POSE_COLUMNS) end += 2;
  return end;
}

function moved(before: HeldPose | undefined, patch: PatchRow, end: number): HeldPose {
  const pose = before?.slice() ?? [undefined, undefined, undefined, undefined, undefined];
  for (let i = 1; i < end; i += 2) pose[patch[i] as number] = patch[i + 1];
  return pose;
}

function released(id: string, pose: HeldPose, patch: PatchRow = [id], rest = 1): PatchRow {
  beginRow(id);
  for (let i = rest; i < patch.length; i += 2) addCell(patch[i] as number, patch[i + 1]);
  for (let column = 1; column <= POSE_COLUMNS; column++) {
    const value = pose[column];
    if (value !== undefined) addCell(column, value);
  }
  return finishRow();
}
