/*
 * Chooses the look of an effect from its type and age, and draws nothing outside its lifetime, out
 * of sight or with effects switched off. A type other than a shield hit or a shot, or none at all,
 * becomes a blast.
 */
import type { Visible } from '../../page/handles/visible';
import { renderOptions } from '../../page/renderOptions';
import type { WeaponKind } from '../../records/battleTypes';
import { add } from './addPart';
import { drawBlast } from './blastClouds';
import { type EffectRecord, isLight } from './effectRecord';
import type { Units } from './units';

/**
 * drawEffects also drops heavy events at this age, so both sides agree on when a blast is over.
 */
export const LONGEST_EFFECT = 5;

/** Draws an effect as it looks at a battle time. */
export function explosion(units: Units, e: EffectRecord, time: number, observed: Visible): void {
  const age = time - e.time;
  if (age < 0 || age > LONGEST_EFFECT || !observed(e.position)) return;
  if (renderOptions().effects === false) return;
  const { x, y, z } = e.position;
  // A known height wins, even 0; the altitude counts only above the ground.
  const height = z ?? units.T.heightAt(x, y) + 4 + (e.altitude ?? 0);
  if (e.type === 'shield_impact') {
    if (age < 0.25) add(units, 'flash', x, y, height + 8, 8, 5, 5, 0, '#fff8cd', 1 - age / 0.25);
  } else if (e.type === 'weapon_fired') {
    drawMuzzleFlash(units, e, age, height);
  } else {
    drawBlast(units, e, age, height);
  }
}

const FLASHLESS: ReadonlySet<WeaponKind> = new Set(['demolition', 'drone_bomb', 'grenade']);
const MUZZLE_SECONDS = 0.12;

function drawMuzzleFlash(units: Units, e: EffectRecord, age: number, height: number): void {
  if (age >= MUZZLE_SECONDS || FLASHLESS.has(e.kind)) return;
  const { position, target, aimHeading, aimPitch = 0 } = e;
  const { x, y, z } = e.muzzle ?? { ...position, z: height + 12 };
  // An aim of 0 is a real heading and is kept; only a missing one falls back to the target.
  const heading = aimHeading ?? (target ? Math.atan2(target.y - position.y, target.x - position.x) : 0);
  const length = e.kind === 'lab_cannon' && e.labUpgraded ? 18 : isLight(e.kind) ? 4 : 24;
  const fade = 1 - age / MUZZLE_SECONDS;
  // A negative tilt raises the far end, hence the sign.
  add(units, 'muzzle', x, y, z, length, length / 2, length / 4, heading, '#fff2ae', fade, -aimPitch, true);
}
