/*
 * Paints the airborne and short-lived things of the battle: transports, parachutes, beams, gun
 * fire, shots and sparks. Nothing is remembered between calls; places and fading are worked out
 * anew from the state, mostly from how much battle time has passed since an event. The context
 * must already carry the battlefield transform, since the coordinates are those of the field.
 * Sight is handled differently from layer to layer: beams, defence guns and lab flashes ask
 * `observed`, projectiles hand the frame on, and transports, parachutes and sparks are drawn
 * without asking.
 */
import type { BattlePage } from '../../page/pageState';
import type { BattleEvent } from '../../records/battleEvents';
import { heightAt } from '../../rules/battlefield/groundHeight';
import { OrvaneRiVoTerrain } from '../../rules/battlefield/terrainModule';
import { parachutePose, transportPose } from '../../view/airlift';
import { sample as sampleDefenseGuns } from '../../view/defenseGuns';
import { futureColor } from '../sprites/futureColor';
import { hitPose } from '../sprites/recoil';
import type { DrawnFrame } from './drawnFrame';
import { drawBlast, drawProjectile } from './projectileDrawing';

/** Things in the air are drawn higher up the map by this share of their height. */
const AIR_LIFT = 0.45;
/**
 * A cap on the work of one drawing. The tail of the list is kept, so with 200 projectiles those
 * from index 120 on are drawn.
 */
const NEWEST_PROJECTILES = 80;
const MUZZLE_FLASH = '#fff2ae';
const LAB_FLASH_SECONDS = 0.12;
const SPARK_SECONDS = 0.7;

/** From the nose around the left wing and the tail. */
const TRANSPORT = [
  26, 0, 0, -7, -7, -35, -18, -35, -15, -6, -34, -8, -39, -18, -45, -18, -42, 0, -45, 18, -39, 18, -34, 8,
  -15, 6, -18, 35, -7, 35, 0, 7,
];

export function drawTransports(page: BattlePage): void {
  const { ctx, state } = page;
  for (const flight of state.flights ?? []) {
    const recoil = hitPose(flight.hit, state.elapsed);
    // The pose gives a height in the terrain's own terms, so the ground under the aircraft is
    // taken off. What is left is the height above ground, and a flight 100 above it is drawn 45
    // further up the map.
    const height = transportPose(flight, OrvaneRiVoTerrain).z - heightAt(flight.x, flight.y);
    ctx.save();
    ctx.translate(flight.x + recoil.x, flight.y + recoil.y - AIR_LIFT * height);
    ctx.rotate((flight.heading || 0) + recoil.turn);
    ctx.beginPath();
    // The list holds x and y in turn, hence the step of two. On a fresh path the first `lineTo`
    // acts as a `moveTo`, so no separate start is needed.
    for (let i = 0; i < TRANSPORT.length; i += 2) ctx.lineTo(TRANSPORT[i], TRANSPORT[i + 1]);
    ctx.closePath();
    ctx.fillStyle = flight.era === '2030' ? futureColor(flight) : '#b9c3b6';
    ctx.strokeStyle = '#344338';
    ctx.lineWidth = 2;
    ctx.fill();
    ctx.stroke();
    ctx.restore();
  }
}

export function drawParachutes(page: BattlePage): void {
  const { ctx, state } = page;
  for (const scout of state.airborneTeams) {
    const pose = parachutePose(scout, state.elapsed, OrvaneRiVoTerrain);
    if (!pose.visible) continue;
    const { x } = pose;
    const y = pose.y - AIR_LIFT * pose.altitude;
    ctx.strokeStyle = scout.era === '2030' ? futureColor(scout) : '#d4ded0';
    ctx.lineWidth = 1.4;
    ctx.beginPath();
    // With y pointing down, the arc from π to 2π is the upper half of the circle: the canopy. The
    // line then runs to the load 16 below, and closing the path brings the second cord back to the
    // left rim.
    ctx.arc(x, y, 11, Math.PI, 2 * Math.PI);
    ctx.lineTo(x, y + 16);
    ctx.closePath();
    ctx.stroke();
    ctx.fillStyle = '#b8c9aa';
    ctx.fillRect(x - 2, y + 14, 4, 6);
  }
}

export function drawTargetBeams({ ctx, state }: BattlePage, { observed }: DrawnFrame): void {
  ctx.strokeStyle = '#e56b45';
  for (const beam of state.targetBeams ?? []) {
    const source = state.actorIndex?.get(beam.sourceId);
    const target = state.actorIndex?.get(beam.targetId);
    if (!source || !target || source.alive === false || target.alive === false) continue;
    // Seeing one end is enough, and the whole beam is then drawn, which also shows where the
    // unseen end stands.
    if (!observed(source) && !observed(target)) continue;
    ctx.lineWidth = source.modernRole === 'frog' ? 0.51 : 1.7;
    ctx.beginPath();
    ctx.moveTo(source.x, source.y);
    ctx.lineTo(target.x, target.y);
    ctx.stroke();
  }
}

export function drawDefenseGuns(page: BattlePage, { observed }: DrawnFrame): void {
  const { ctx, renderOptions, state } = page;
  for (const gun of sampleDefenseGuns(state, OrvaneRiVoTerrain)) {
    if (!gun.active || !observed(gun.base)) continue;
    if (renderOptions.fire) drawMuzzleFlash(ctx, gun.from.x, gun.from.y, gun.angle, 14, 0.8);
    // Flash and tracers hang on separate options, so switching off the bullets must not take the
    // flash with it.
    if (!renderOptions.bullets) continue;
    ctx.save();
    ctx.lineCap = 'round';
    for (const { from, to, width, color } of gun.rounds) {
      ctx.strokeStyle = color;
      ctx.lineWidth = width;
      ctx.beginPath();
      ctx.moveTo(from.x, from.y);
      ctx.lineTo(to.x, to.y);
      ctx.stroke();
    }
    ctx.restore();
  }
}

/** The heavy guns of upgraded laboratories. */
export function drawLabFlashes(page: BattlePage, { observed }: DrawnFrame): void {
  const { ctx, renderOptions, state } = page;
  if (!renderOptions.fire) return;
  const events = state.events ?? [];
  // The newest stand last.
  for (let i = events.length - 1; i >= 0; i--) {
    const event = events[i];
    const age = state.elapsed - event.time;
    // Leaves the loop instead of skipping: walking back from the newest event, everything further
    // on is older still. This needs `events` in order of time. An event later than the battle
    // clock has a negative age and is merely passed over.
    if (age > LAB_FLASH_SECONDS) return;
    if (age < 0 || !isLabShot(event) || !observed(event.position)) continue;
    const { x, y } = event.muzzle ?? event.position;
    // The flash fades in a straight line: 0.03 s after the shot its alpha is 1 - 0.03 / 0.12 =
    // 0.75.
    drawMuzzleFlash(ctx, x, y, event.aimHeading ?? 0, 0, 1 - age / LAB_FLASH_SECONDS);
  }
}

function isLabShot(event: BattleEvent): event is BattleEvent<'weapon_fired'> {
  return event.type === 'weapon_fired' && event.kind === 'lab_cannon' && event.labUpgraded === true;
}

function drawMuzzleFlash(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  angle: number,
  ahead: number,
  alpha: number,
): void {
  ctx.save();
  ctx.globalAlpha = alpha;
  ctx.fillStyle = MUZZLE_FLASH;
  ctx.beginPath();
  ctx.ellipse(x + Math.cos(angle) * ahead, y + Math.sin(angle) * ahead, 9, 4.5, angle, 0, 2 * Math.PI);
  ctx.fill();
  ctx.restore();
}

export function drawProjectiles(page: BattlePage, frame: DrawnFrame): void {
  const { isReplay, projectiles } = page.state;
  if (isReplay) drawStruckShots(page);
  for (let i = Math.max(0, projectiles.length - NEWEST_PROJECTILES); i < projectiles.length; i++) {
    drawProjectile(page, frame, projectiles[i]);
  }
}

/** They leave the projectiles of a replay at once. */
function drawStruckShots(page: BattlePage): void {
  for (const event of page.state.events) {
    if (event.type !== 'impact' && event.type !== 'shield_impact') continue;
    // An impact without a projectile id is left out. Sight is not asked here, so a blast shows
    // even where nobody is looking.
    if (event.projectileId !== undefined) drawBlast(page, event.kind, event.position, event.time);
  }
}

/** Of one size on the screen, whatever the zoom. */
export function drawSparks({ ctx, projection, renderOptions, state }: BattlePage): void {
  if (!renderOptions.sparks) return;
  const unit = 1 / projection.scale;
  ctx.save();
  ctx.strokeStyle = '#f4d6a0';
  ctx.lineWidth = 1.3 * unit;
  for (const effect of state.hitEffects) {
    const age = state.elapsed - effect.time;
    if (age < 0 || age >= SPARK_SECONDS) continue;
    // The rays fly outwards while they fade. In screen units they start 4 from the centre, and at
    // 0.35 s they reach from 9.25 to 13.25 with an alpha of 0.5.
    const near = (4 + age * 15) * unit;
    const far = near + 4 * unit;
    ctx.globalAlpha = 1 - age / SPARK_SECONDS;
    ctx.beginPath();
    for (let i = 0; i < 5; i++) {
      const angle = effect.angle + (i * 2 * Math.PI) / 5;
      const cos = Math.cos(angle);
      const sin = Math.sin(angle);
      ctx.moveTo(effect.x + cos * near, effect.y + sin * near);
      ctx.lineTo(effect.x + cos * far, effect.y + sin * far);
    }
    ctx.stroke();
  }
  ctx.restore();
}
