/*
 * Draws each marking ray as one streak between two living actors, looked up by id at every call.
 */
import type { Visible } from '../../page/handles/visible';
import type { BattleState } from '../../records/battleTypes';
import { isInView, NARROW_MARGIN } from './sight';
import { heightFor } from './standing';
import { type Eye, streak } from './tracers';
import type { Units } from './units';

/** Red rays from frogs to the targets that they mark. */
export function drawTargetBeams(units: Units, s: BattleState, observed: Visible, eye: Eye): void {
  for (const beam of s.targetBeams ?? []) {
    const source = s.actorIndex?.get(beam.sourceId);
    const target = s.actorIndex?.get(beam.targetId);
    // An actor without an `alive` field counts as living; only an explicit false ends the ray.
    if (!source || !target || source.alive === false || target.alive === false) continue;
    if (!isInView(units, source, NARROW_MARGIN) && !isInView(units, target, NARROW_MARGIN)) continue;
    // As with the view, one end that is observed is enough for the whole ray.
    if (!observed(source) && !observed(target)) continue;
    const from = { x: source.x, y: source.y, z: heightFor(units, source) + 5 };
    const to = { x: target.x, y: target.y, z: heightFor(units, target) + 8 };
    streak(units, from, to, 1.7, '#ff2020', eye, 0.8);
  }
}
