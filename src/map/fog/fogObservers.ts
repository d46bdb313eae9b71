/*
 * Collects who looks out for each team that has fog, and thins the crowd for painting. Living
 * units, retained sights, the barracks, sky trails and working labs all become observers of one
 * shape. The full list goes into a stamp that tells whether anything has changed, and a shorter
 * one without close neighbours becomes the team's layer.
 */
import { skyTrails } from '../../ai/flyovers/flightCourse';
import { BARRACKS_VISION, labVisionRange, retainedVision } from '../../battle/sight/vision';
import { livingActors } from '../../battle/state/forces';
import type { BattlePage } from '../../page/pageState';
import { type FogObserver, fogObserver, fogTeams } from '../../page/presentation/fogViews';
import type { SeenBattle } from '../../page/seenBattle';
import type { Point, Team } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { worldTeam } from '../../rules/worldTeam';
import { localBases } from '../view/ownSide';

/** Of observers that stand in one cell of so many units, one is painted. */
const CELL = 6;

/** Who clears the fog of each team that has one, as they stood at the last sampling. */
export interface FogSample {
  state: SeenBattle;
  mask: number;
  /** Page time in ms. */
  at: number;
  /**
   * One list for each team with fog, in the order of fogTeams, even when it is empty.
   */
  layers: FogObserver[][];
  /** Changes with any observer's place or sight. */
  stamp: string;
}

export function sampleObservers(page: BattlePage, mask: number): FogSample {
  const { state } = page;
  const layers: FogObserver[][] = [];
  let stamp = '';
  for (const team of fogTeams(state)) {
    const observers = observersOf(page, team);
    stamp += `${team}:`;
    // Taken before the thinning, so the stamp also changes when an observer moves who isn't
    // painted.
    for (const { x, y, visionRange } of observers) stamp += `${x},${y},${visionRange};`;
    layers.push(withoutNeighbours(observers));
  }
  return { state, mask, at: performance.now(), layers, stamp };
}

function observersOf(page: BattlePage, team: Team): FogObserver[] {
  const { state } = page;
  const observers: FogObserver[] = [];
  for (const actor of livingActors(state)) if (actor.team === team) observers.push(fogObserver(actor));
  for (const sight of retainedVision(state, team)) observers.push(fogObserver(sight));
  observers.push(fogObserver(localBases(page)[team], BARRACKS_VISION));
  // The number is relative: if worldTeam gives 1, team 1 asks for the trails of 0 and team 0 for
  // those of 1.
  const world: Team = worldTeam(state) === team ? 0 : 1;
  for (const trail of skyTrails(state, WIDTH, HEIGHT, world)) {
    observers.push(fogObserver({ ...trail, skyTrail: true }));
  }
  for (const lab of state.research) {
    // A lab sees only while it stands and researches; idle or destroyed it adds nothing.
    const looksOut = lab.team === team && lab.health > 0 && lab.status === 'researching';
    if (looksOut) observers.push(fogObserver(lab as Point, labVisionRange(lab)));
  }
  return observers;
}

function withoutNeighbours(observers: readonly FogObserver[]): FogObserver[] {
  const cells = new Set<string>();
  return observers.filter(({ x, y, visionRange, flying, skyTrail }) => {
    // Written as a negation so that a range that is not a number is dropped together with zero and
    // negative ones.
    if (!(visionRange > 0)) return false;
    // Range and kind belong to the key, so a short-sighted unit can't displace a far-sighted one
    // beside it. Cell 167 reaches from 999 to just under 1005: observers at 999 and 1004 merge,
    // those at 998 and 999 both stay.
    const cell = `${Math.round(x / CELL)},${Math.round(y / CELL)},${visionRange},${!!flying},${!!skyTrail}`;
    if (cells.has(cell)) return false;
    cells.add(cell);
    return true;
  });
}
