import { isMotor } from '../../battle/motion/movementKinds';
import type { Actor } from '../../records/battleTypes';
import { heightFor } from './standing';
import type { Units } from './units';
import { part } from './writePart';

/** The actor that is being drawn, in map coordinates. One record serves all, as with parts. */
export const figure = {
  x: 0,
  y: 0,
  z: 0,
  heading: 0,
  // Of his heading, and of his aim's.
  cos: 1,
  sin: 0,
  aimCos: 1,
  aimSin: 0,
  /** How far a hit has toppled him for the moment. */
  tilt: 0,
  /** Of his model. */
  scale: 1,
  /** Battle time of his last shot; NaN when that is long ago. */
  firedAt: Number.NaN,
};

const KICK_SECONDS = 0.75;

/** Puts the figure where the actor stands, pushed and toppled by a fresh hit. */
export function poseFigure(units: Units, a: Actor, time: number): void {
  figure.x = a.x;
  figure.y = a.y;
  figure.z = heightFor(units, a);
  figure.heading = a.heading;
  figure.cos = Math.cos(a.heading);
  figure.sin = Math.sin(a.heading);
  const aim = a.aimHeading ?? a.heading;
  figure.aimCos = aim === a.heading ? figure.cos : Math.cos(aim);
  figure.aimSin = aim === a.heading ? figure.sin : Math.sin(aim);
  figure.tilt = 0;
  figure.scale = 1;
  figure.firedAt = units.lowFireTimes.get(a.id) ?? Number.NaN;
  const { hit } = a;
  if (!hit) return;
  const age = time - hit.time;
  if (!(age >= 0 && age < KICK_SECONDS)) return;
  const kick = Math.sin(18 * age) * Math.exp(-5 * age);
  const push = kick * (hit.push ?? 4);
  figure.x += Math.cos(hit.angle) * push;
  figure.y += Math.sin(hit.angle) * push;
  figure.tilt = kick * (hit.tilt ?? (isMotor(a) ? 0.2 : 1.2));
}

export function faceBody(): void {
  part.cos = figure.cos;
  part.sin = figure.sin;
}

export function faceAim(): void {
  part.cos = figure.aimCos;
  part.sin = figure.aimSin;
}

/** A stealth helicopter that nobody has found yet is seen through. */
export function isHidden(a: Actor, time: number): boolean {
  return a.modernRole === 'helicopter' && (a.revealedUntil ?? 0) <= time;
}

export function isWalking(a: Actor): boolean {
  return a.pathIndex < a.path.length && !a.needsPath;
}

/** The share of its height that a machine keeps: a frog squats while it marks its targets. */
export function squat(a: Actor): number {
  if (a.modernRole === 'frog' && a.machinePatrol?.mark && !a.machinePatrol.marked) return 0.5;
  return a.posture === 'prone' ? 0.33 : 1;
}

const FULL_SHIELD = 1200;

export function shieldStands(a: Actor): boolean {
  return (a.shieldHp ?? a.maxShieldHp ?? FULL_SHIELD) > 0;
}

export function shieldHeading(a: Actor): number {
  return a.shieldHeading ?? a.heading;
}
