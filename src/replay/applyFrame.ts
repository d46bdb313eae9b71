import type { Actor, BattleState, Point } from '../records/battleTypes';
import { ground } from '../rules/battlefield/groundHeight';
import { targetPoint } from '../rules/weapons/weaponPose';
import { clone } from './copyRule';
import {
  type ActorRow,
  DYNAMIC,
  GROUPS,
  PATH_COLUMN,
  type RecordingChunk,
  type RecordingFrame,
  STATE,
  STATIC,
} from './recordingTypes';

type Fields = Record<string, unknown>;

/** What a battle only has from some moment on. A sample without it is of an earlier time. */
const LATER: ReadonlySet<string> = new Set(['airshow', 'finale', 'stalemateAt']);

/** Makes a record look like the battle at the time of a sample. Nothing steps it. */
export function applyFrame(s: BattleState, chunk: RecordingChunk, frame: RecordingFrame): void {
  const fields = s as unknown as Fields;
  for (const key of STATE) {
    if (frame.shell[key] !== undefined) fields[key] = clone(frame.shell[key]);
    else if (LATER.has(key)) fields[key] = undefined;
  }
  s.isReplay = true;
  s.elapsed = frame.t;
  s.inputMode = { kind: 'none' };
  s.selectedFormation = null;
  const last = new Map(s.actorIndex);
  s.actorIndex.clear();
  GROUPS.forEach((group, i) => {
    s[group] = frame.rows[i].map((row) => actorOf(row, chunk, last));
    for (const a of s[group]) s.actorIndex.set(a.id, a);
  });
  for (const lab of s.research) {
    if (!lab.engineer) continue;
    const a = (last.get(lab.engineer.id) ?? {}) as Fields;
    // Nobody lies down or is hit before his time after a jump back.
    for (const field in a) a[field] = undefined;
    lab.engineer = Object.assign(a, lab.engineer, { path: [] });
    s.actorIndex.set(lab.engineer.id, lab.engineer);
  }
  for (const group of GROUPS) for (const a of s[group]) takeAim(s, a);
  s.projectiles = clone(frame.projectiles) as BattleState['projectiles'];
  s.wrecks = clone(frame.wrecks) as BattleState['wrecks'];
  s.hitEffects = [];
}

/** Who was there in the last sample keeps his record: by it those who draw him know how he walks. */
function actorOf(row: ActorRow, { definitions }: RecordingChunk, last: ReadonlyMap<unknown, Actor>): Actor {
  const definition = definitions[row[0] as number];
  const a = (last.get(definition.id) ?? {}) as Fields;
  for (const field of STATIC) a[field] = definition[field];
  for (let i = 0; i < DYNAMIC.length; i++) a[DYNAMIC[i]] = row[i + 1] ?? undefined;
  a.alive = true;
  // One point is enough for those who draw somebody on his way.
  a.path = row[PATH_COLUMN] === true ? [{ x: a.x, y: a.y }] : [];
  a.pathIndex = 0;
  a.needsPath = false;
  return a as unknown as Actor;
}

/** A sample tells at whom everybody aims, and not the point. */
function takeAim(s: BattleState, a: Actor): void {
  const target = a.targetId ? targetOf(s, a.targetId) : undefined;
  a.aimPoint = target && targetPoint(target, ground);
  a.aimUpdatedAt = s.elapsed;
}

function targetOf(s: BattleState, id: string): (Point & { labId?: string }) | undefined {
  const target = s.actorIndex.get(id) ?? s.bases.find((base) => base.id === id);
  if (target) return target;
  // Whoever aims at a laboratory knows it by a longer name.
  const lab = s.research.find((site) => `lab_${site.id}` === id);
  return lab && { x: lab.x, y: lab.y, labId: lab.id };
}
