import type { BattleModel } from '../battle/battleModel';
import type { BattleEvent } from '../battle/events/battleEvents';
import type { BattleState, Projectile, Wreck } from '../battle/state/battleTypes';
import { type ActorCapture, captureActors, newRoll, type Roll } from './actorCapture';
import { clone } from './copyRule';
import { type BattleShell, type RecordedCamera, type RecordingMeta, STATE } from './recordingTypes';

/** A frame as it is taken from the battle. */
interface CapturedFrame {
  t: number;
  shell: BattleShell;
  actors: ActorCapture;
  camera: RecordedCamera | null;
  projectiles: Projectile[];
  wrecks: Wreck[];
}

interface CapturedEvent {
  event: BattleEvent;
  projectile?: Projectile | null;
}

/** A filled chunk. It can be cloned into another thread, where it becomes one to store. */
export interface CapturedChunk {
  definitions: unknown[][];
  frames: CapturedFrame[];
  events: CapturedEvent[];
}

/** A chunk that is being filled. */
export interface OpenChunk extends CapturedChunk {
  roll: Roll;
}

export function openChunk(): OpenChunk {
  const roll = newRoll();
  return { roll, definitions: roll.definitions, frames: [], events: [] };
}

/** Adds the battle as it stands. A frame of the same time gives way. */
export function sampleBattle(
  s: BattleState,
  { roll, frames }: OpenChunk,
  camera: RecordedCamera | null,
): void {
  const actors = captureActors(s, roll);
  const last = frames[frames.length - 1];
  if (last?.t === s.elapsed) {
    // What was new in it is not noted again.
    actors.changes.unshift(...last.actors.changes);
    frames.pop();
  }
  frames.push({
    t: s.elapsed,
    shell: shellOf(s),
    actors,
    camera: clone(camera),
    projectiles: s.projectiles.map(shotNow),
    // Nobody changes a wreck.
    wrecks: s.wrecks.slice(),
  });
}

/** The records inside a shot are replaced as a whole. */
function shotNow(p: Projectile): Projectile {
  return { ...p };
}

function shellOf(s: BattleState): BattleShell {
  const fields = s as BattleShell;
  const shell: BattleShell = {};
  for (const key of STATE) if (fields[key] !== undefined) shell[key] = clone(fields[key]);
  return shell;
}

export function recordEvent(s: BattleState, { events }: OpenChunk, event: BattleEvent): void {
  if (event.type !== 'weapon_fired') events.push({ event: clone(event) });
  else {
    const shot = s.projectiles[s.projectiles.length - 1];
    events.push({ event, projectile: shot ? shotNow(shot) : null });
  }
}

/** Sums the battle up in the record of the match. */
export function summarise(meta: RecordingMeta, s: BattleState, model: BattleModel): void {
  const survivors: [number, number] = [0, 0];
  for (const { team } of model.livingActors(s)) survivors[team]++;
  const research: [number, number] = [0, 0];
  const labs: [number, number] = [0, 0];
  for (const lab of s.research) {
    if (lab.research >= model.RESEARCH_SECONDS) research[lab.team]++;
    if (lab.health > 0) labs[lab.team]++;
  }
  const enemyLosses = clone(s.enemyLosses);
  Object.assign(meta, {
    hosted: s.hostedEver === true,
    survivors,
    research,
    labs,
    casualties: [clone(s.losses), enemyLosses],
    stats: { ...clone(model.stats(s)), enemyLosses },
    result: clone(s.result),
  } satisfies Partial<RecordingMeta>);
}
