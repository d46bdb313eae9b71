/*
 * Picks the shots that are worth drawing and passes them on to the tracers. A shot must be in
 * flight, in view and, where needed, observed; a sticky bomb then gets a waving ribbon of short
 * streaks as well. The points below are shared scratch, overwritten for each shot and segment.
 */
import type { Visible } from '../../page/handles/visible';
import type { BattleState, Point3, Projectile } from '../../records/battleTypes';
import { pose } from '../../rules/weapons/shotFlight';
import { isInView, NARROW_MARGIN } from './sight';
import { type Eye, projectile, streak } from './tracers';
import type { Units } from './units';

/** Of the shots in flight only the newest are drawn. */
const MOST_SHOTS = 180;
/** A ribbon behind a bomb: its length in seconds of flight, and how long it lasts once the bomb sticks. */
const RIBBON_SECONDS = 0.12;
const RIBBON_FADE = 0.35;
const SEGMENTS = 5;

const below = { x: 0, y: 0, z: 0 };
const from = { x: 0, y: 0, z: 0 };
const to = { x: 0, y: 0, z: 0 };

export function drawShots(units: Units, s: BattleState, observed: Visible, eye: Eye): void {
  const { projectiles, elapsed } = s;
  // Of 200 shots the first 20 are passed over.
  for (let i = Math.max(0, projectiles.length - MOST_SHOTS); i < projectiles.length; i++) {
    const p = projectiles[i];
    const flown = (elapsed - p.start) / p.duration;
    // Put as a negation so that NaN, from 0 / 0 at a duration of zero, is skipped too.
    if (p.impacted || !(flown >= 0 && flown < 1)) continue;
    // The ground under the straight line to the target, not the true flight path: good enough for
    // both tests of sight.
    below.x = p.from.x + (p.target.x - p.from.x) * flown;
    below.y = p.from.y + (p.target.y - p.from.y) * flown;
    below.z = units.T.heightAt(below.x, below.y);
    if (!isInView(units, below, NARROW_MARGIN)) continue;
    if ((s.isReplay || !p.sourceKnown) && !observed(below)) continue;
    if (p.kind !== 'demolition') projectile(units, p, elapsed, eye);
    if (p.kind === 'sticky') drawRibbon(units, p, elapsed, eye);
  }
}

/** A white ribbon waves behind a bomb that will stick to its target. */
function drawRibbon(units: Units, p: Projectile, time: number, eye: Eye): void {
  const age = time - p.start;
  // With a fuse the ribbon is at half strength after 0.175 seconds.
  const fade = p.fuse ? Math.max(0, 1 - age / RIBBON_FADE) : 1;
  if (fade === 0) return;
  const head = pose(p, age / p.duration, units.T);
  // A stored tail holds still; otherwise the tail is where the bomb was 0.12 seconds ago, at the
  // earliest its start.
  const tail = (p.fuse && p.stickyTail) || pose(p, Math.max(0, age - RIBBON_SECONDS) / p.duration, units.T);
  for (let j = 0; j < SEGMENTS; j++) {
    wave(head, tail, j / SEGMENTS, time, from);
    wave(head, tail, (j + 1) / SEGMENTS, time, to);
    const share = 1 - j / SEGMENTS;
    streak(units, from, to, 3 * share, '#ffffff', eye, fade * share);
  }
}

/**
 * The swing grows with `share`: none at the head, so the ribbon stays attached, and up to 2 units
 * at the tail.
 */
function wave(head: Point3, tail: Point3, share: number, time: number, point: Point3): void {
  point.x = head.x + (tail.x - head.x) * share;
  point.y = head.y + (tail.y - head.y) * share;
  point.z = head.z + (tail.z - head.z) * share + 2 * share * Math.sin(9 * share + 12 * time);
}
