import { filePlaces, type PlaceGrid } from '../../rules/collision/placeGrid';
import type { Actor, BattleState } from '../state/battleTypes';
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
}

/** One record a battle, opened and closed in every step. */
const passes = new WeakMap<BattleState, ImpactPass>();

/** The shots that strike between here and the closing share one space. */
export function openImpacts(s: BattleState): void {
  const pass = passes.get(s);
  if (pass) pass.running = true;
  else passes.set(s, { running: true, space: null });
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
  const space = pass?.running ? pass.space : null;
  if (space && space.time === s.elapsed && space.count === count) return space;
  const filed = fileVictims(s, count);
  if (pass?.running) pass.space = filed;
  return filed;
}

function fileVictims(s: BattleState, count: number): ImpactSpace {
  const actors = livingActors(s);
  const shields: Actor[] = [];
  for (const a of actors) if (a.modernRole === 'shield') shields.push(a);
  return { time: s.elapsed, count, actors, grid: filePlaces(actors), shields };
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
