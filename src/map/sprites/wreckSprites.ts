/*
 * Paints the pictures of destroyed machines, one canvas for each kind and variant. A picture is
 * built in layers from the ground up: soot, debris, tracks, hull, the part that tells the kind,
 * and then the damage. What differs between variants is computed from the variant number and
 * nothing is random, so a variant looks the same whenever it is painted. Painters that turn or
 * shift the context restore it, because the next layer counts from the same origin.
 */
import { fillOval, fillPolygon, paintSprite, strokeLine } from './spriteCanvas';

/**
 * The type below is derived from this list. A kind added here is painted without further changes
 * to the loop, but compiles only when PARTS names a painter for it.
 */
const WRECK_KINDS = ['tank', 'carrier', 'artillery', 'rocket', 'aircraft', 'robot', 'drone'] as const;
export type WreckSpriteKind = (typeof WRECK_KINDS)[number];

/** Every kind of wreck lies in one of so many ways. */
export const VARIANTS = 8;
export const WRECK_SIZE = { width: 128, height: 96 };

const DARK = '#1d1f1d';
const CHAR = '#2b2d2a';
const STEEL_LIGHT = '#b0a692';
const STEEL_DARK = '#57524a';
const RUST = '#b06d42';

type Context = CanvasRenderingContext2D;

/**
 * Paints 7 × 8 = 56 canvases anew at each call, so the result is worth keeping.
 */
export function paintWrecks(): Readonly<Record<WreckSpriteKind, HTMLCanvasElement[]>> {
  const painted = WRECK_KINDS.map((kind) => [
    kind,
    Array.from({ length: VARIANTS }, (_, variant) => paintWreck(kind, variant)),
  ]);
  return Object.fromEntries(painted);
}

function paintWreck(kind: WreckSpriteKind, variant: number): HTMLCanvasElement {
  return paintSprite(WRECK_SIZE.width, WRECK_SIZE.height, 2, (context) => {
    // One gradient serves the hull and the part on it. A fill applies it in the frame of that
    // moment, so the light side of a turned turret turns with it.
    const steel = context.createLinearGradient(-14, -9, 14, 9);
    steel.addColorStop(0, STEEL_LIGHT);
    steel.addColorStop(0.45, '#857c6d');
    steel.addColorStop(1, STEEL_DARK);
    soot(context);
    debris(context, variant);
    tracks(context, variant);
    hull(context, steel);
    PARTS[kind](context, variant, steel);
    damage(context, variant);
    // Comes after the damage and darkens it too. The centre is at -8, -4, 0 or 4, so variants 0
    // and 4 share a place.
    fillOval(context, 'rgba(17, 15, 13, 0.55)', -8 + 4 * (variant % 4), 3, 5, 3.8);
    strokeLine(context, RUST, 1.3, [-12, -4, -5, -1, -8, 3]);
  });
}

function soot(context: Context): void {
  // Squeezed with its ellipse, so that the soot ends softly all around.
  const squeeze = 20 / 29;
  context.save();
  context.scale(1, squeeze);
  // The gradient reaches 26 from a centre about 1.45 above that of the oval. That is 27.45 at
  // most, inside the radius of 29, so no hard edge shows.
  const pool = context.createRadialGradient(0, 1 / squeeze, 6, 0, 1 / squeeze, 26);
  pool.addColorStop(0, 'rgba(18, 17, 15, 0.667)');
  pool.addColorStop(0.65, 'rgba(18, 17, 15, 0.333)');
  pool.addColorStop(1, 'rgba(18, 17, 15, 0)');
  fillOval(context, pool, 0, 2 / squeeze, 29);
  context.restore();
}

function debris(context: Context, variant: number): void {
  for (let i = 0; i < 10; i++) {
    // About 137° from piece to piece, which scatters them without visible spokes. As 7 and 11
    // share no divisor, the ten distances of a variant all differ; variant 0 begins with 17, 24
    // and 20.
    const angle = (2.39 * i + variant) % (2 * Math.PI);
    const distance = 17 + ((7 * i + 3 * variant) % 11);
    const x = Math.cos(angle) * distance;
    const y = Math.sin(angle) * distance * 0.66;
    fillPolygon(context, i % 2 === 1 ? DARK : '#a39d8f', [x, y, x + 2.3, y - 1.4, x + 3, y + 1.7]);
  }
}

function tracks(context: Context, variant: number): void {
  for (const side of [-1, 1]) {
    // Only variant 1 has lost a track: the lower one lies askew, farther out and shifted back.
    const thrownOff = variant === 1 && side === 1;
    context.save();
    context.translate(thrownOff ? -7 : 0, thrownOff ? 14 : 9 * side);
    if (thrownOff) context.rotate(-0.3);
    context.fillStyle = CHAR;
    context.fillRect(-16, -2.5, 31, 5);
    for (let x = -14; x <= 13; x += 3) strokeLine(context, '#615c52', 0.8, [x, -2, x + 0.5, 2]);
    context.restore();
  }
}

function hull(context: Context, steel: CanvasGradient): void {
  const plate = [-16, -7, -9, -9, 12, -7, 17, -3, 15, 7, -14, 8];
  fillPolygon(context, steel, plate);
  context.strokeStyle = 'rgba(20, 20, 18, 0.8)';
  context.lineWidth = 0.8;
  // Outlines the plate along the path that the fill has left on the context, so nothing may begin
  // another path in between.
  context.stroke();
  strokeLine(context, 'rgba(214, 207, 190, 0.55)', 0.8, [-15, -6.2, -9, -8.2, 11.6, -6.3]);
}

/**
 * Three kinds share the airframe, which ignores the variant; their variants differ just by the
 * common layers.
 */
const PARTS: Record<WreckSpriteKind, (context: Context, variant: number, steel: CanvasGradient) => void> = {
  tank: turret,
  rocket: launchTubes,
  artillery: fieldGun,
  carrier: openHull,
  aircraft: airframe,
  robot: airframe,
  drone: airframe,
};

/**
 * Radians, one entry for each variant. A higher VARIANTS needs more entries here.
 */
const TURRET_TURNS = [0.15, -0.2, 0.9, -0.5, 0.4, 2.1, -0.7, 0.3];

function turret(context: Context, variant: number, steel: CanvasGradient): void {
  context.save();
  // Variants 2 and 5 have the turret thrown off its place. The shift comes before the turn, so it
  // is measured along the hull and not along the barrel.
  if (variant === 2) context.translate(11, -12);
  if (variant === 5) context.translate(-8, 9);
  context.rotate(TURRET_TURNS[variant]);
  context.fillStyle = STEEL_DARK;
  // Variant 4 has a broken barrel: it ends at 10 instead of 23, just beyond the front of the
  // turret at 8.
  context.fillRect(3, -1.5, variant === 4 ? 7 : 20, 3);
  context.fillStyle = '#807a6d';
  context.fillRect(3, -1.5, variant === 4 ? 7 : 20, 0.9);
  fillPolygon(context, steel, [-8, -5, 1, -6, 8, -3, 7, 4, -1, 6, -8, 3]);
  context.strokeStyle = DARK;
  context.lineWidth = 0.7;
  context.stroke();
  fillOval(context, DARK, -2, -1, 3, 2.5);
  context.restore();
}

function launchTubes(context: Context, variant: number): void {
  context.save();
  context.rotate(variant % 2 === 1 ? -0.3 : 0.2);
  for (let i = 0; i < 4; i++) {
    // One of the four tubes is burnt, black and shorter: the second for variants 1 and 5. It gets
    // no muzzle, which would float 7 units beyond its end.
    const burnt = i === variant % 4;
    context.fillStyle = burnt ? DARK : '#777368';
    context.fillRect(-11, -6 + 3 * i, burnt ? 16 : 23, 2.3);
    if (!burnt) fillOval(context, DARK, 12, -4.85 + 3 * i, 0.9, 1.1);
  }
  context.restore();
}

function fieldGun(context: Context, variant: number, steel: CanvasGradient): void {
  context.save();
  // From -0.6 radians for variant 0 to 0.66 for variant 7, in equal steps.
  context.rotate(0.18 * variant - 0.6);
  fillPolygon(context, steel, [-9, -6, 4, -5, 6, 0, 4, 5, -9, 6, -6, 0]);
  context.fillStyle = STEEL_DARK;
  context.fillRect(-2, -1.6, 27, 3.2);
  context.fillStyle = '#8d8778';
  context.fillRect(-2, -1.6, 27, 1);
  context.restore();
}

function openHull(context: Context, _variant: number, steel: CanvasGradient): void {
  fillPolygon(context, steel, [-12, -5, 8, -6, 12, -2, 11, 4, -11, 6]);
  context.strokeStyle = DARK;
  context.lineWidth = 0.7;
  context.stroke();
  fillOval(context, DARK, -6, 0, 3.2, 2.6);
  fillOval(context, DARK, 3, -1, 2.8, 2.3);
  fillPolygon(context, '#6f6a5f', [14, -5, 22, -4, 21, 5, 14, 5]);
  strokeLine(context, '#a39c8c', 0.8, [16, -4, 16, 4.6]);
}

function airframe(context: Context, _variant: number, steel: CanvasGradient): void {
  fillPolygon(context, '#57544c', [-3, -14, 3, -14, 6, -2, 6, 2, 3, 14, -3, 14, -5, 2, -5, -2]);
  fillPolygon(context, steel, [-15, -3, 12, -3.4, 20, 0, 12, 3.4, -15, 3]);
  context.strokeStyle = DARK;
  context.lineWidth = 0.7;
  context.stroke();
  fillOval(context, '#2f3a3d', 11, -0.4, 3.4, 1.6);
}

/**
 * Variants 0, 1, 2 and 5 get nothing here; a lost track or a displaced turret is drawn by the
 * painters of those parts.
 */
function damage(context: Context, variant: number): void {
  if (variant === 3) {
    fillOval(context, '#0f0e0d', 2, -3, 4.4, 3);
    fillPolygon(context, '#7c6650', [4, 8, 13, 7, 15, 12, 8, 13, 6, 10]);
  } else if (variant === 4) {
    strokeLine(context, '#0f0e0d', 1.8, [-4, -9, 0, -3, -3, 2, 2, 9]);
    context.fillStyle = '#6a645a';
    context.fillRect(18, 3, 8, 2);
  } else if (variant === 6) {
    context.fillStyle = '#2a2925';
    context.fillRect(-14, 4.5, 28, 5);
    for (const x of [-11, -6, -1, 4, 9]) {
      fillOval(context, '#8b8677', x, 7, 2.2);
      fillOval(context, DARK, x, 7, 0.9);
    }
    strokeLine(context, '#a09a89', 1.2, [-14, 4.4, 13, 4.4]);
  } else if (variant === 7) {
    fillOval(context, '#0f0e0d', 5, 2, 3.2, 2.6);
    fillPolygon(context, '#98917f', [-1, 1, 3, -3, 6, -2, 2, 2.4]);
  }
}
