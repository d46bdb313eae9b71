import type { Actor, BattleState, HitMotion, Point } from '../../records/battleTypes';
import { noise } from '../../rules/formations/stableNoise';

/** Notes what the renderers need to show a blow. Without an impact it came from anywhere. */
export function recordHit(s: BattleState, a: Actor, killed: boolean, impact: Point = a): void {
  const dx = a.x - impact.x;
  const dy = a.y - impact.y;
  const light = a.type === 'infantry' || a.type === 'scout';
  const tilt = light ? 2 * Math.PI : 0.32;
  const hit: HitMotion = {
    time: s.elapsed,
    angle: dx * dx + dy * dy > 1 ? Math.atan2(dy, dx) : 2 * Math.PI * noise(a.id, s.eventSequence),
    push: light ? 13 : 7,
    tilt: noise(a.id, 19) > 0.5 ? tilt : -tilt,
  };
  a.hit = hit;
  const { id, type, x, y, heading } = a;
  s.hitEffects.push({ id, type, x, y, heading, ...hit, killed });
}
