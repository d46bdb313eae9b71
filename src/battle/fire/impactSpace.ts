import type { Actor, BattleState } from '../../records/battleTypes';
import { enterPlace, fileColumn, newColumn, type PlaceGrid } from '../../rules/collision/placeGrid';
import { livingActors } from '../state/forces';

/** Whom an impact can hit: the living by place, and the machines whose shields stop a shot. */
export interface ImpactSpace {
  time: number;
  /** Length of the battle's actor lists: it changes when somebody joins while shots strike. */
  count: number;
  actors: readonly Actor[];
  grid: PlaceGrid;
  shields: Actor[];
}

interface ImpactPass {
  /** Whether the battle's shots are striking just now. */
  running: boolean;
  /** What the first of them has filed. */
  space: ImpactSpace | null;
  /** The grid of the last step, to be filled anew. */
  spent: PlaceGrid | null;
}

/** One record a battle, opened and closed in every step. */
const passes = new WeakMap<BattleState, ImpactPass>();

/** The shots that strike between here and the closing share one space. */
export function openImpacts(s: BattleState): void {
  const pass = passes.get(s);
  if (pass) pass.running = true;
  else passes.set(s, { running: true, space: null, spent: null });
}

export function closeImpacts(s: BattleState): void {
  const pass = passes.get(s);
  if (!pass) return;
  pass.running = false;
  pass.space = null;
}

export function impactsRunning(s: BattleState): boolean {
  return passes.get(s)?.running === true;
}

export function impactIndex(s: BattleState): ImpactSpace {
  const pass = passes.get(s);
  const count = actorCount(s);
  if (!pass?.running) return fileVictims(s, count, null);
  const { space } = pass;
  if (space && space.time === s.elapsed && space.count === count) return space;
  pass.space = fileVictims(s, count, pass.spent);
  pass.spent = pass.space.grid;
  return pass.space;
}

/** Only in use while victims are being filed. */
const standing = newColumn(4096);

function fileVictims(s: BattleState, count: number, spent: PlaceGrid | null): ImpactSpace {
  const actors = livingActors(s);
  const shields: Actor[] = [];
  standing.count = 0;
  for (let place = 0; place < actors.length; place++) {
    const a = actors[place];
    enterPlace(standing, place, a.x, a.y);
    if (a.modernRole === 'shield') shields.push(a);
  }
  return { time: s.elapsed, count, actors, grid: fileColumn(standing, 64, spent), shields };
}

function actorCount(s: BattleState): number {
  return (
    s.units.length +
    s.enemies.length +
    s.scouts.length +
    s.supportUnits.length +
    s.autonomous.length +
    s.airborneTeams.length +
    s.flights.length
  );
}
