/*
 * Moves all shots on by one step: each is shot down, steered, carried along or made to strike,
 * according to the clock. The impacts of a pass are bracketed by `openImpacts` and `closeImpacts`,
 * and the dead are removed only after that. Shots that have been shown long enough leave last, in
 * a new list, so the loop never runs over a changing one.
 */
import type { BattleState, Projectile } from '../../records/battleTypes';
import { ground, heightAt } from '../../rules/battlefield/groundHeight';
import { clamp } from '../../rules/clamp';
import { pose } from '../../rules/weapons/shotFlight';
import { targetPoint } from '../../rules/weapons/weaponPose';
import { emit } from '../events/eventLog';
import { removeDead } from '../state/battleCleanup';
import { closeImpacts, openImpacts } from './impactSpace';
import { impactProjectile, rideAlong } from './projectileImpact';

/** Shots that have struck are shown for a moment longer. */
const AFTERGLOW = 1.2;

/** Flies every shot of the battle and lets those strike whose time is up. */
export function projectilePass(s: BattleState): void {
  let over = 0;
  openImpacts(s);
  for (const p of s.projectiles) {
    if (!p.impacted) fly(s, p);
    if (isOver(s, p)) over++;
  }
  closeImpacts(s);
  removeDead(s);
  if (over > 0) s.projectiles = shownShots(s);
}

function shownShots(s: BattleState): Projectile[] {
  const shown = s.projectiles.slice();
  let count = 0;
  // Writing into the list being read is harmless here, as `count` never gets ahead of the reading
  // position.
  for (const p of shown) if (!isOver(s, p)) shown[count++] = p;
  shown.length = count;
  return shown;
}

function fly(s: BattleState, p: Projectile): void {
  const now = s.elapsed;
  // Asked before the impact, so the defence wins even when both fall due in the same pass. With a
  // duration of 10 and a fraction of 0.7 the missile ends after 7 seconds.
  if (p.defenseBaseId && now >= p.start + p.duration * (p.interceptFraction ?? 1)) {
    shootDown(s, p, p.defenseBaseId);
    return;
  }
  if (p.guided && !p.fuse) home(s, p);
  if (p.attachedTo) rideAlong(s, p);
  // The small allowance keeps rounding in the summed clock from delaying a strike by a whole pass.
  if (now + 1e-8 >= p.start + p.duration) impactProjectile(s, p);
}

function shootDown(s: BattleState, p: Projectile, baseId: string): void {
  p.impacted = true;
  p.impactedAt = s.elapsed;
  p.intercepted = true;
  const { x, y, z } = pose(p, p.interceptFraction ?? 1, ground);
  emit(s, 'missile_intercepted', {
    projectileId: p.id,
    kind: p.kind,
    baseId,
    position: { x, y },
    altitude: z - heightAt(x, y),
    from: { ...p.from },
  });
}

/** Missiles follow their target all the way. A sticky bomb turns toward it once, shortly before it strikes. */
function home(s: BattleState, p: Projectile): void {
  const target = p.targetId ? s.actorIndex.get(p.targetId) : undefined;
  if (!target?.alive) return;
  if (p.kind === 'sticky') {
    if (p.terminalTurn) return;
    const left = 1 - clamp((s.elapsed - p.start) / p.duration, 0, 1);
    // Compares the distance still to fly with 20: a throw of 100 turns once a fifth of its time is
    // left.
    if (Math.hypot(p.target.x - p.from.x, p.target.y - p.from.y) * left > 20) return;
    p.terminalTurn = true;
  }
  p.target = targetPoint(target, ground);
}

function isOver(s: BattleState, p: Projectile): boolean {
  return s.elapsed - p.start >= p.duration + AFTERGLOW;
}
