import type { Visible } from '../../page/handles/visible';
import type { BattleState } from '../../records/battleTypes';
import { isInView, NARROW_MARGIN } from './sight';
import { heightFor } from './standing';
import { type Eye, streak } from './tracers';
import type { Units } from './units';

const STRENGTH = 0.8;
/** So many rays are drawn in full; more of them share the light of these. */
const FULL_RAYS = 6;

/** Red rays from frogs to the targets that they mark. */
export function drawTargetBeams(units: Units, s: BattleState, observed: Visible, eye: Eye): void {
  const beams = s.targetBeams ?? [];
  // Hundreds at full strength would hide the battle under them.
  const alpha = STRENGTH * Math.min(1, Math.sqrt(FULL_RAYS / beams.length));
  for (const beam of beams) {
    const source = s.actorIndex?.get(beam.sourceId);
    const target = s.actorIndex?.get(beam.targetId);
    if (!source || !target || source.alive === false || target.alive === false) continue;
    if (!isInView(units, source, NARROW_MARGIN) && !isInView(units, target, NARROW_MARGIN)) continue;
    if (!observed(source) && !observed(target)) continue;
    const from = { x: source.x, y: source.y, z: heightFor(units, source) + 5 };
    const to = { x: target.x, y: target.y, z: heightFor(units, target) + 8 };
    streak(units, from, to, 1.7, '#ff2020', eye, alpha);
  }
}
