/*
 * Paints one shot on the page's canvas as it stands at the current battle time. Elapsed time
 * becomes a share t of the flight: below 1 a blinking charge or a round with its smoke is drawn,
 * from 1 on a blast that grows and fades, unless the shot was intercepted. Places come from pose
 * for a given t, so no flight data is kept between frames; the one thing held is a pair of
 * gradients per style. drawBlast takes just a kind, a place and a time, which lets it run without
 * a Projectile.
 */
import { canvasColor, roundRect } from '../../page/canvasTools';
import type { BattlePage } from '../../page/pageState';
import type { Point, Projectile, WeaponKind } from '../../records/battleTypes';
import { OrvaneRiVoTerrain } from '../../rules/battlefield/terrainModule';
import { WEAPONS } from '../../rules/combat/weaponTable';
import { pose } from '../../rules/weapons/shotFlight';
import { type ProjectileStyle, smoky } from '../../rules/weapons/shotStyles';
import type { DrawnFrame } from './drawnFrame';
import { softDisc } from './softDisc';

type Channel = 'rockets' | 'artillery' | 'bullets' | 'shells';

/** The option that shows a kind of shot. */
const CHANNELS: Readonly<Partial<Record<WeaponKind, Channel>>> = {
  rocket: 'rockets',
  artillery: 'artillery',
  direct: 'bullets',
  sniper: 'bullets',
  vehicle_mg: 'bullets',
  machine_sniper: 'bullets',
  crawler_round: 'bullets',
  lab_cannon: 'bullets',
};

const IMPACT_SECONDS = 1.2;
const BULLET_IMPACT = 7;
const SMOKE_SIZES = [0.28, 0.14, 0.1];
const SMOKE_ALPHA = 160 / 255;

/** A shot in flight, or the blast that it made. */
export function drawProjectile(page: BattlePage, frame: DrawnFrame, shot: Projectile): void {
  const { kind, start, duration, impacted, impactedAt, intercepted, target } = shot;
  if (!isShown(page, kind)) return;
  // An impact ends the flight even before its duration has run out. Otherwise a shot with start 10
  // and duration 4 has t 0.25 at battle time 11.
  const t = impacted ? 1 : Math.min(1, (page.state.elapsed - start) / duration);
  if (t >= 1) {
    // Without a recorded impact the blast's age counts from the planned arrival, 14 for start 10
    // and duration 4.
    if (!intercepted) drawBlast(page, kind, target, impactedAt ?? start + duration);
  } else if (kind === 'demolition') {
    drawCharge(page, frame, shot);
  } else {
    drawRound(page, frame, shot, t);
  }
}

function isShown({ renderOptions }: BattlePage, kind: WeaponKind): boolean {
  // Kinds missing from CHANNELS, such as demolition and sticky, follow the shells option.
  return renderOptions[CHANNELS[kind] ?? 'shells'];
}

function isHidden({ state }: BattlePage, { observed }: DrawnFrame, shot: Projectile, x: number, y: number) {
  // In a live battle a known source keeps the shot visible wherever it is; in a replay every shot
  // needs an observed place.
  return (state.isReplay || !shot.sourceKnown) && !observed({ x, y });
}

/** A charge at a wall blinks until it goes off. */
function drawCharge(page: BattlePage, frame: DrawnFrame, shot: Projectile): void {
  const { x, y } = shot.target;
  if (isHidden(page, frame, shot, x, y)) return;
  const { ctx, state } = page;
  ctx.fillStyle = state.elapsed % 0.3 < 0.15 ? '#f2c887' : '#a86647';
  ctx.fillRect(x - 5, y - 5, 10, 10);
}

function drawRound(page: BattlePage, frame: DrawnFrame, shot: Projectile, t: number): void {
  const { ctx } = page;
  const { x, y, dx, dy, style } = pose(shot, t, OrvaneRiVoTerrain);
  if (isHidden(page, frame, shot, x, y)) return;
  const { length, tail, width } = style;
  const paint = roundPaint(page, style);
  ctx.save();
  ctx.translate(x, y);
  // From here x runs along the flight, the frame in which roundPaint lays out its gradients.
  ctx.rotate(Math.atan2(dy, dx));
  if (tail > 0) {
    ctx.fillStyle = paint.tail;
    ctx.fillRect(-length / 2 - length * tail, -width / 2, length * tail, width);
  }
  ctx.fillStyle = paint.body;
  ctx.beginPath();
  roundRect(ctx, -length / 2, -width / 2, length, width, width / 2);
  ctx.fill();
  ctx.restore();
  // The puffs lie at map coordinates, so the shot's own frame must be gone first.
  drawTrail(page, shot, t, style);
}

function drawTrail(page: BattlePage, shot: Projectile, t: number, style: ProjectileStyle): void {
  const { ctx, renderOptions } = page;
  if (!renderOptions.smoke || !(shot.kind === 'rocket' || renderOptions.blackSmoke) || !smoky(shot)) return;
  ctx.fillStyle = canvasColor(`${style.smokeColor}33`);
  for (let j = 1; j <= 3; j++) {
    // Puffs trail by fixed times, not shares: with duration 2 they lie 0.0125, 0.025 and 0.0375
    // behind t. Once one falls before the start, the later ones do too.
    const earlier = t - (j * 0.025) / shot.duration;
    if (earlier < 0) return;
    const puff = pose(shot, earlier, OrvaneRiVoTerrain);
    disc(ctx, puff.x, puff.y, style.smokeSize * (1 + 0.2 * j));
  }
}

/** Drawn wherever it happens: a blast is heard and seen from afar. `at`: the battle time when the shot struck. */
export function drawBlast(page: BattlePage, kind: WeaponKind, target: Point, at: number): void {
  const { ctx, renderOptions, state } = page;
  const { fire, smoke, blackSmoke } = renderOptions;
  const age = state.elapsed - at;
  if (age >= IMPACT_SECONDS || !(fire || smoke) || !isShown(page, kind)) return;
  const sticky = kind === 'sticky';
  const size = impactSize(kind);
  const alpha = Math.min(1, 1 - age / IMPACT_SECONDS);
  ctx.save();
  ctx.globalAlpha = alpha;
  if (fire) {
    const color = sticky ? '#f4fdff' : age < 0.2 ? '#e7bb79' : '#9d8a6a';
    // At size 16 the radius grows from 4.8 at age 0 towards 24 at the end.
    softDisc(page, color, target.x, target.y, Math.max(3, size * (0.3 + age)));
  }
  // Sticky smoke needs the smoke option alone, other smoke also blackSmoke.
  if (kind !== 'crawler_round' && smoke && (sticky || blackSmoke)) {
    const color = sticky ? '#b7dfff' : '#333b34';
    ctx.globalAlpha = alpha * SMOKE_ALPHA;
    for (let i = 0; i < SMOKE_SIZES.length; i++) {
      const x = target.x + (Math.sin(2.1 * i) * size) / 2;
      const y = target.y - age * 20 + (Math.cos(2.1 * i) * size) / 2;
      softDisc(page, color, x, y, size * SMOKE_SIZES[i] * (1 + Math.max(0, age) * 0.2));
    }
  }
  ctx.restore();
}

function impactSize(kind: WeaponKind): number {
  if (kind === 'direct' || kind === 'vehicle_mg' || kind === 'sniper') return BULLET_IMPACT;
  return Object.hasOwn(WEAPONS, kind) ? WEAPONS[kind].radius : 16;
}

function disc(ctx: CanvasRenderingContext2D, x: number, y: number, radius: number): void {
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, 2 * Math.PI);
  ctx.fill();
}

interface RoundPaint {
  body: CanvasGradient;
  tail: CanvasGradient;
}

/** A gradient lies in the frame of the shot, so that all shots of one style share it. */
const paints = new WeakMap<ProjectileStyle, RoundPaint>();

function roundPaint({ ctx }: BattlePage, style: ProjectileStyle): RoundPaint {
  let paint = paints.get(style);
  if (!paint) {
    const { color, length, tail } = style;
    const body = ctx.createLinearGradient(-length / 2, 0, length / 2, 0);
    // The appended digits are an alpha of 0x99, or 0.6, so style colours must be written as
    // #rrggbb.
    body.addColorStop(0, canvasColor(`${color}99`));
    body.addColorStop(0.3, color);
    body.addColorStop(0.7, color);
    body.addColorStop(1, canvasColor(`${color}99`));
    const streak = ctx.createLinearGradient(-length / 2 - length * tail, 0, -length / 2, 0);
    streak.addColorStop(0, 'rgba(8, 9, 11, 0)');
    streak.addColorStop(1, 'rgba(8, 9, 11, 0.78)');
    paint = { body, tail: streak };
    paints.set(style, paint);
  }
  return paint;
}
