import type { BattleModel } from '../battle/battleModel';
import type { Actor, BattleState } from '../battle/state/battleTypes';
import { clone } from './copyRule';
import {
  type ActorDefinition,
  type ActorRow,
  type BattleShell,
  DYNAMIC,
  GROUPS,
  type RecordedCamera,
  type RecordingChunk,
  type RecordingFrame,
  type RecordingMeta,
  STATE,
  STATIC,
} from './recordingTypes';

/** The actors that a chunk has defined, by id. */
export type DefinitionIndex = Map<string, number>;

/** The battle as it stands. Actors that the chunk doesn't know yet are defined in it. */
export function sampleBattle(
  s: BattleState,
  chunk: RecordingChunk,
  definitions: DefinitionIndex,
  camera: RecordedCamera | null,
): RecordingFrame {
  return {
    t: s.elapsed,
    shell: shellOf(s),
    rows: GROUPS.map((group) => {
      const rows: ActorRow[] = [];
      for (const a of s[group] ?? []) {
        if (a.alive !== false) rows.push(rowOf(a, definitionOf(a, chunk, definitions)));
      }
      return rows;
    }),
    camera: clone(camera),
    projectiles: clone(s.projectiles),
    wrecks: clone(s.wrecks),
  };
}

function shellOf(s: BattleState): BattleShell {
  const fields = s as BattleShell;
  const shell: BattleShell = {};
  for (const key of STATE) if (fields[key] !== undefined) shell[key] = clone(fields[key]);
  return shell;
}

function definitionOf(a: Actor, chunk: RecordingChunk, definitions: DefinitionIndex): number {
  const known = definitions.get(a.id);
  if (known !== undefined) return known;
  const index = chunk.definitions.length;
  const fields: ActorDefinition = a;
  const definition: ActorDefinition = {};
  for (const key of STATIC) if (fields[key] !== undefined) definition[key] = clone(fields[key]);
  chunk.definitions.push(definition);
  definitions.set(a.id, index);
  return index;
}

function rowOf(a: Actor, definition: number): ActorRow {
  const isUnderWay = (a.pathIndex ?? 0) < (a.path?.length ?? 0) && !a.needsPath;
  return [definition, ...DYNAMIC.map((column) => clone(a[column])), isUnderWay];
}

/** Brings the record of the match up to the battle's present state. */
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
    duration: s.elapsed,
    status: s.result?.outcome ?? '进行中',
    stats: { ...clone(model.stats(s)), enemyLosses },
    result: clone(s.result),
  } satisfies Partial<RecordingMeta>);
}
