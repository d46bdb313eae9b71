/*
 * Turns map clicks into rocket fire, either for one chosen launcher or for a list worked through
 * click by click. Both ways look the launcher up among the living at the moment of the click,
 * because it may have been lost since the mode began, and then share the same aiming step.
 */
import type { Actor, BattleState, MapClickResult, ModeOf, Point } from '../../records/battleTypes';
import { ROCKET_RADIUS } from '../state/battleTables';
import { livingLaunchers } from '../state/livingSupport';
import { cancelInput, skipLostLaunchers } from '../state/selection';
import { requestRocketFire } from '../support/rocketLauncher';

export function aimRocket(s: BattleState, mode: ModeOf<'rocket'>, point: Point): MapClickResult {
  const launcher = livingLaunchers(s).get(mode.id);
  // The mode ends whether or not the launcher is still there, so a failed click does not leave the
  // player aiming.
  cancelInput(s);
  if (!launcher) return { kind: 'rocket_unavailable' };
  aimAt(s, launcher, point);
  return { kind: 'rocket_queued', id: launcher.id };
}

/** Aims the next launcher of a list that is still there; the last one ends the mode. */
export function aimNextRocket(s: BattleState, mode: ModeOf<'rockets'>, point: Point): MapClickResult {
  const launchers = livingLaunchers(s);
  // Runs before the index is read, so that a lost launcher does not use up this click.
  skipLostLaunchers(s);
  const launcher = launchers.get(mode.ids[mode.index]);
  if (!launcher) {
    cancelInput(s);
    return { kind: 'rocket_unavailable' };
  }
  aimAt(s, launcher, point);
  mode.index++;
  if (!skipLostLaunchers(s)) cancelInput(s);
  // Lost launchers are not counted: with ids a, b, c and b gone, firing a leaves 1.
  const remaining = mode.ids.slice(mode.index).filter((id) => launchers.has(id)).length;
  return { kind: 'rocket_batch', id: launcher.id, queued: true, remaining };
}

function aimAt(s: BattleState, launcher: Actor, point: Point): void {
  const area = { ...point, radius: ROCKET_RADIUS };
  // The launcher and the fire request share this one object, which is separate from the clicked
  // point.
  launcher.lastFireArea = area;
  requestRocketFire(s, launcher, area);
}
