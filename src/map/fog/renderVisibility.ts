/*
 * Answers whether a thing on the map may be shown, with one predicate that is built once and kept
 * on the page. It is used again until the battle, its time, its events, the fog mask or the lists
 * of units differ from those noted beside it.
 */
import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import { fullyVisible } from '../../page/fullView';
import type { Visible } from '../../page/handles/visible';
import type { BattlePage } from '../../page/pageState';
import { fogMask, visibilityQuery } from '../../page/presentation/fogViews';
import type { Point, Team } from '../../records/battleTypes';

const everything: Visible = () => true;

/** The one predicate of the frame. Whoever changes fog, battle or sight calls `forgetVisibility`. */
export function renderVisibility(page: BattlePage): Visible {
  if (fullyVisible(page)) return everything;
  const { state } = page;
  const mask = fogMask(state);
  const frame = page.visibilityFrame;
  // The lists are compared by identity. A unit changed within them goes unnoticed while time and
  // event number stand still, and then forgetVisibility is needed.
  if (
    frame?.state === state &&
    frame.time === state.elapsed &&
    frame.sequence === state.eventSequence &&
    frame.mask === mask &&
    frame.units === state.units &&
    frame.enemies === state.enemies
  ) {
    return frame.query;
  }
  // A replay uses this query as it is; only in a battle being fought is the test for found enemies
  // put before it.
  const sees = visibilityQuery(state, OrvaneRiVoDesignModel);
  // What the side has not found yet stays hidden, even where it is looking.
  const query: Visible = state.isReplay
    ? sees
    : (thing: Point & { team?: Team; known?: boolean }) =>
        !(thing.team === 1 && thing.known === false) && sees(thing);
  page.visibilityFrame = {
    state,
    time: state.elapsed,
    sequence: state.eventSequence,
    mask,
    units: state.units,
    enemies: state.enemies,
    query,
  };
  return query;
}

export function forgetVisibility(page: BattlePage): void {
  page.visibilityFrame = null;
}
