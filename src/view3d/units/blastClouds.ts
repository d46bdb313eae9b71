/*
 * Turns one blast at one age into puffs, flames and fragments, and adds them to the fixed batches.
 * drawBlast fills a Blast from the effect record, then the fireball, the cloud and the debris each
 * hand Pieces to fling, which turns angle and distance into a place in the world. Nothing here
 * remembers the last frame: sizes and places are worked out afresh from the age, and the scatter
 * comes from the seed.
 */
import type { SurfaceKind } from '../../rules/battlefield/groundSurface';
import { add } from './addPart';
import type { FixedBatch } from './batchTable';
import { type EffectRecord, isLight } from './effectRecord';
import type { Units } from './units';

/** A blast at one moment. */
interface Blast {
  x: number;
  y: number;
  /** Of its middle. */
  height: number;
  radius: number;
  /**
   * Seconds of battle time since the burst.
   */
  age: number;
  /** Burns long, with dark smoke. */
  armored: boolean;
  light: boolean;
  surface: SurfaceKind;
  /** A bomb that sticks bursts pale and blue. */
  sticky: boolean;
  /**
   * Records without an id share seed 1, and so the same scatter.
   */
  seed: number;
}

/** Fire, then smoke and flames, and earth that is thrown about. */
export function drawBlast(units: Units, e: EffectRecord, age: number, height: number): void {
  const { x, y } = e.position;
  const armored = Boolean(e.armor) || e.kind === 'demolition';
  const light = isLight(e.kind);
  const blast: Blast = {
    x,
    y,
    height,
    radius: radiusOf(e.kind, armored, light),
    age,
    armored,
    light,
    surface: units.T.surfaceAt(x, y),
    sticky: e.kind === 'sticky',
    seed: e.id ?? 1,
  };
  // The fireball's alpha reaches 0 at just this age, so it does not vanish with a jump.
  if (age < 0.5) drawFireball(units, blast);
  // A light round only flashes, unless its record is marked as armour.
  if (light && !armored) return;
  drawCloud(units, blast);
  if (age < 1.2) drawDebris(units, blast);
}

function radiusOf(kind: EffectRecord['kind'], armored: boolean, light: boolean): number {
  // Armour is asked first, so a burning wreck gets 42 whatever weapon its record names.
  if (armored) return kind === 'demolition' ? 65 : 42;
  if (kind === 'rocket') return 52;
  if (kind === 'artillery') return 42;
  return light ? 6 : 27;
}

/** The same blast always throws its pieces the same way. */
function chance({ seed }: Blast, i: number): number {
  // The digits behind the point of a large sine look random but depend only on seed and index.
  // Because floor rounds down, a negative value also ends up between 0 and 1: -0.3 becomes 0.7.
  // Callers shift the index to get unrelated numbers for one piece.
  const value = 43758.5 * Math.sin(17.3 * seed + 93.1 * i);
  return value - Math.floor(value);
}

/** A puff or a fragment, away from the middle of its blast. */
interface Piece {
  angle: number;
  out: number;
  lift: number;
  length: number;
  width: number;
  height: number;
  color: string;
  alpha: number;
  /** Beyond its angle. */
  turn?: number;
}

function fling(units: Units, batch: FixedBatch, blast: Blast, piece: Piece): void {
  const { angle, out, length, width, height, color, alpha, turn = 0 } = piece;
  const x = blast.x + Math.cos(angle) * out;
  const y = blast.y + Math.sin(angle) * out;
  const z = blast.height + piece.lift;
  // The turn rotates the piece itself and not the direction in which it flies.
  add(units, batch, x, y, z, length, width, height, angle + turn, color, alpha);
}

function drawFireball(units: Units, blast: Blast): void {
  const { radius, age, armored, light, sticky } = blast;
  // The root makes it swell fast and then slow down: with radius 27 it measures about 6 at the
  // start, 16 after 0.25 s and 20 after 0.5 s.
  const growth = (0.22 + 0.75 * Math.sqrt(age)) * radius;
  const puffs = light ? 1 : 5;
  for (let i = 0; i < puffs; i++) {
    const size = i === 0 ? growth : 0.65 * growth;
    fling(units, 'flash', blast, {
      angle: chance(blast, i + 80) * 2 * Math.PI,
      out: i === 0 ? 0 : 0.85 * age * radius,
      lift: size + 24 * age,
      length: size,
      width: 0.85 * size,
      height: (armored ? 1.5 : 1.1) * size,
      color: sticky ? '#f4fdff' : age < 0.1 ? '#fff3d6' : i % 2 === 1 ? '#ffad38' : '#fa6e25',
      alpha: 0.9 * (1 - age / 0.5),
    });
  }
}

const FLAMES = 10;

/** Smoke that drifts away; where armour burns, flames under it. */
function drawCloud(units: Units, blast: Blast): void {
  const { radius, age, armored, surface } = blast;
  // The 5 s of armour equal LONGEST_EFFECT, after which explosion draws nothing more; a longer
  // time here would be cut off.
  const duration = armored ? 5 : surface === 'water' ? 2.5 : 3.8;
  // Two to four puffs, or three to five over armour.
  const puffs = (armored ? 3 : 2) + Math.floor(3 * chance(blast, 101));
  // Smoke and flames share the loop, so armour runs through all ten flames though at most five of
  // them have a puff as well.
  for (let i = 0; i < (armored ? FLAMES : puffs); i++) {
    // One after the other.
    const t = age - 0.045 * i;
    // A late puff has not begun yet, or an early one has already faded; the others go on.
    if (t < 0 || t > duration) continue;
    const angle = chance(blast, i) * 2 * Math.PI;
    const out = radius * (0.25 + t * (0.25 + 0.35 * chance(blast, i + 20)));
    if (i < puffs) {
      const size = radius * ((i === 0 ? 0.28 : 0.1) + 0.08 * chance(blast, i + 5)) * (1 + 0.28 * t);
      fling(units, 'smoke', blast, {
        angle,
        out,
        lift: riseOf(blast, i, t) + 0.5 * size,
        length: size,
        width: size,
        height: size,
        color: smokeColor(blast, i),
        alpha: Math.min(0.58, 4 * t) * (1 - t / duration),
      });
    }
    // Flames stay at 0.3 of the distance of the smoke and go out after 1.8 s, long before it does.
    if (armored && t < 1.8) {
      const size = 0.45 * radius * (0.23 + 0.35 * chance(blast, i + 5) + 0.14 * t);
      fling(units, 'flash', blast, {
        angle,
        out: 0.3 * out,
        lift: 16 * t,
        length: size,
        width: size,
        height: 2 * size,
        color: i % 2 === 1 ? '#ffac30' : '#e95c20',
        alpha: 0.8 * (1 - t / 1.8),
      });
    }
  }
}

/** Smoke goes on rising; a splash of water falls back. */
function riseOf(blast: Blast, i: number, t: number): number {
  if (blast.armored) return t * (23 + 20 * chance(blast, i + 30));
  // Highest at about 22 after 1.1 s and back at zero after 2.2 s; without the limit it would sink
  // below its start until it fades at 2.5 s.
  if (blast.surface === 'water') return Math.max(0, 40 * t - 18 * t * t);
  return t * (10 + 10 * chance(blast, i + 30));
}

function smokeColor({ sticky, surface, armored }: Blast, i: number): string {
  const odd = i % 2 === 1;
  // The order decides: a sticky bomb stays pale over water, and water hides the dark smoke of
  // armour.
  if (sticky) return '#b7dfff';
  if (surface === 'water') return '#c0d9d8';
  if (armored) return odd ? '#465056' : '#646a68';
  if (surface === 'stone') return '#9a9f9b';
  return odd ? '#a39478' : '#c0ad8d';
}

const FRAGMENTS = 9;

function drawDebris(units: Units, blast: Blast): void {
  const { radius, age, surface } = blast;
  // Fragments fly one to four radii a second. They are highest at about 22 after 0.64 s, and still
  // 4.8 up when their alpha reaches 0 at 1.2 s.
  for (let i = 0; i < FRAGMENTS; i++) {
    fling(units, 'debris', blast, {
      angle: chance(blast, i + 51) * 2 * Math.PI,
      out: radius * age * (1 + 3 * chance(blast, i + 71)),
      lift: Math.max(0, 70 * age - 55 * age * age),
      length: 1.5,
      width: 1.5,
      height: 4,
      color: surface === 'water' ? '#d5eef0' : i % 3 === 0 ? '#ffc05c' : '#665e52',
      alpha: 1 - age / 1.2,
      turn: 7 * age,
    });
  }
}
