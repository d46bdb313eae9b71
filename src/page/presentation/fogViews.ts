import type { BattleModel } from '../../battle/battleModel';
import type { Observer } from '../../battle/sight/vision';
import { viewOver } from '../../battle/state/battleView';
import type { BattleState, Point, Team } from '../../records/battleTypes';
import { worldTeam } from '../../rules/worldTeam';

// Whose fog lies over the map: bit 0 stands for the viewer's side, bit 1 for the other one. A live battle always
// shows the viewer's; a replay may show either, both or none.

/** What the fog needs to know of somebody who sees. */
export interface FogObserver extends Point {
  visionRange: number;
  type?: string;
  flying?: boolean;
  skyTrail?: boolean;
}

/** What the model's sight query takes to answer for one side, in the world's team numbers. */
export interface VisibilityContext {
  state: BattleState;
  team: Team;
  actors: readonly Observer[];
}

export function fogMask(state: BattleState): number {
  if (!state.isReplay) return 1;
  const mask = state.replayFogMask;
  if (mask === 0 || mask === 1 || mask === 2 || mask === 3) return mask;
  return state.replayFogTeam === 1 ? 2 : 1;
}

export function fogTeam(state: BattleState): Team {
  return fogMask(state) === 2 ? 1 : 0;
}

export function fogTeams(state: BattleState): Team[] {
  const mask = fogMask(state);
  return ([0, 1] as const).filter((team) => mask & (1 << team));
}

/** Whether something shows through the fog because it belongs to the side whose fog it is. */
export function fogOwn(state: BattleState, thing: { team?: Team } | null | undefined): boolean {
  const mask = fogMask(state);
  if (mask === 1) return thing?.team === 0;
  if (mask === 2) return thing?.team === 1;
  return mask === 0;
}

export function visibilityContext(
  state: BattleState,
  model: BattleModel,
  team: Team = fogTeam(state),
): VisibilityContext {
  const viewer = worldTeam(state);
  const living = model.livingActors(state);
  if (viewer === 0) return { state, team, actors: living };

  const world: Team = team === 0 ? 1 : 0;
  const turned = <T extends object>(record: T): T => ({ ...copyActor(record), team: world });
  const view = viewOver(state);
  view.research = state.research.filter((lab) => lab.team === team).map(turned);
  view.deathVision = model.retainedVision(state, team).map(turned);
  return {
    state: view,
    team: world,
    // Actors that became the prototypes of others would be read much more slowly from then on.
    actors: living
      .filter((actor) => actor.team === team)
      .map((actor) => ({ ...fogObserver(actor), team: world })),
  };
}

/** A test for points that the fog leaves open. Made once for many points. */
export function visibilityQuery(state: BattleState, model: BattleModel): (thing: Point) => boolean {
  const queries = fogTeams(state).map((team) => {
    const context = visibilityContext(state, model, team);
    return model.visibilityQuery(context.state, context.team, context.actors);
  });
  const [first, second] = queries;
  if (!first) return () => true;
  return second ? (thing) => first(thing) && second(thing) : first;
}

/** A plain copy. The actors of a local drill are views and write themselves out. */
export function copyActor<T extends object>(record: T): T {
  const view = record as T & { toJSON?: () => T };
  return typeof view.toJSON === 'function' ? view.toJSON() : { ...record };
}

export function fogObserver(
  actor: Point & Partial<FogObserver>,
  visionRange = actor.visionRange ?? 0,
): FogObserver {
  const { x, y, type, flying, skyTrail } = actor;
  return { x, y, visionRange, type, flying, skyTrail };
}
