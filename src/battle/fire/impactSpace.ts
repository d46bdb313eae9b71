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

/** Battles whose shots are striking just now, each with what the first of them has filed. */
const running = new WeakMap<BattleState, { space: ImpactSpace | null }>();

/** The shots that strike between here and the closing share one space. */
export function openImpacts(s: BattleState): void {
  running.set(s, { space: null });
}

export function closeImpacts(s: BattleState): void {
  running.delete(s);
}

export function impactsRunning(s: BattleState): boolean {
  return running.has(s);
}

export function impactIndex(s: BattleState): ImpactSpace {
  const pass = running.get(s);
  const count = actorCount(s);
  const { space } = pass ?? {};
  if (space && space.time === s.elapsed && space.count === count) return space;
  const filed = fileVictims(s, count);
  if (pass) pass.space = filed;
  return filed;
}

function fileVictims(s: BattleState, count: number): ImpactSpace {
  const actors = livingActors(s);
  const shields = actors.filter((a) => a.modernRole === 'shield');
  const everybody = actors.map((_, place) => place);
  return { time: s.elapsed, count, actors, grid: filePlaces(actors, everybody), shields };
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
