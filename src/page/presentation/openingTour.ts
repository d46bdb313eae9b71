import type { BattleModel } from '../../battle/battleModel';
import type { BattleState, OpeningProgress, Point } from '../../records/battleTypes';
import { bearing } from '../../rules/bearings';
import { ERAS } from '../../rules/eras';
import { viewerBases } from './viewerTeams';

/** Where the opening camera looks, in degrees. `done` when the move is over. */
export interface CameraPose extends Point {
  zoom: number;
  projection: 'orthographic' | 'perspective';
  pitch: number;
  yaw: number;
  done: boolean;
}

/** Seconds: the camera waits, then moves; the first part of the move comes closer, the rest turns to the enemy. */
const WAIT = 5;
const MOVE = 10;
const PUSH_SHARE = 0.7;

export function openingPose(from: Point, elapsed: number, right = false, flat = false): CameraPose {
  const t = Math.min(1, Math.max(0, (elapsed - WAIT) / MOVE));
  const push = smooth(t / PUSH_SHARE);
  const turn = smooth((t - PUSH_SHARE) / (1 - PUSH_SHARE));
  const zoom = Math.min(flat ? 2 : 2.2, 1 + 1.2 * push);
  return {
    x: from.x,
    y: from.y,
    zoom,
    projection: flat || zoom <= 1.2 ? 'orthographic' : 'perspective',
    pitch: 90 - 70 * turn,
    yaw: (right ? 60 : -60) * turn,
    done: t === 1,
  };
}

type Place = Point & { id: string };

/** Where the regiments will stand after the deployment that is being chosen. */
export function openingPoints(state: BattleState, model: BattleModel): Place[] {
  return openingRegiments(state, model).flatMap(({ places }) => places);
}

/** The same, one by one. Those that go to one and the same goal have no number to be told apart by. */
export function openingRegiments(
  state: BattleState,
  model: BattleModel,
): { number: number | null; places: Place[] }[] {
  const opening = openingOf(state);
  if (!opening?.target || state.network?.spectator) return [];
  const { target, targets = [] } = opening;

  if (opening.protocol !== 2) {
    const enemy = viewerBases(state, model)[1];
    const heading = bearing(target, enemy);
    const places = state.formations.flatMap((f) =>
      model.formationPreview(state, f.id, target, heading, model.openingShape(), 1),
    );
    return [{ number: null, places }];
  }
  return ERAS.flatMap((era) => {
    const formations = state.formations.filter((f) => f.era === era);
    return model.openingAssignments(state, formations, targets).map(({ form, point }) => ({
      number: form.number ?? null,
      places: model.formationPreview(
        state,
        form.id,
        point,
        model.openingFacing(form),
        model.openingShape(),
        1,
        0,
      ),
    }));
  });
}

function openingOf(state: BattleState): Partial<OpeningProgress> | null {
  if (state.networkOpening) return state.networkOpening;
  const { inputMode } = state;
  const targets = inputMode.kind === 'deployment' && inputMode.points;
  return targets ? { target: targets[0], targets, protocol: 2 } : null;
}

function smooth(value: number): number {
  const v = Math.min(1, Math.max(0, value));
  return v ** 3 * (10 + v * (6 * v - 15));
}
