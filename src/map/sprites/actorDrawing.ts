/*
 * Draws one living actor onto the map canvas. drawActor moves the origin to the actor and then
 * paints from the ground up: shadow, flash ring, plate, body, and last the signs of its condition.
 * Vehicles and ordinary personnel come from cached sprites, while drones, robots and other
 * machines are drawn as paths whose movement follows the battle's clock. The strength of a target
 * mark is worked out once and handed down to the chosen body painter, which tints its sprites or
 * colours with it. The painters rely on the origin and rotation that drawActor has set and leave
 * it to its restore to undo them.
 */
import { isMotor } from '../../battle/motion/movementKinds';
import type { BattlePage } from '../../page/pageState';
import { formationHighlighted } from '../../page/presentation/viewerTeams';
import type { SeenBattle } from '../../page/seenBattle';
import type { Actor } from '../../records/battleTypes';
import { noise } from '../../rules/formations/stableNoise';
import { markStrength } from '../../rules/weapons/shotFlight';
import { futureColor } from './futureColor';
import { hitPose } from './recoil';
import { type LastSprites, spritesOf } from './spriteCaches';
import { markedColor, markedSprite } from './spriteTint';
import {
  actorShadow,
  drawPlate,
  personnelSprite,
  SCOUT_SIZE,
  SHADOW,
  SOLDIER_SIZE,
  VEHICLE,
  vehicleSprite,
} from './unitSprites';

/** Without a 3D view the flat map raises everybody by this share of the ground's height. */
const LIFT = 0.16;

/**
 * Body painters work in the actor's own frame: the origin is its middle and positive x is where it
 * faces.
 */
type Context = CanvasRenderingContext2D;

/** In world units, on the canvas of the actors. Runs for everybody in sight at each drawing. */
export function drawActor(page: BattlePage, actor: Actor): void {
  // Actors without an alive field are drawn; just an explicit false skips them. The lift applies
  // while the scene isn't ready: with z at 50, the actor is drawn 8 units higher up.
  const { camera, ctx, projection, scene, state } = page;
  if (actor.alive === false) return;
  const { elapsed } = state;
  const vehicle = isMotor(actor);
  const y = scene?.ready ? actor.y : actor.y - LIFT * (actor.z || 0);
  if (camera.is3D) {
    // The shadow uses the actor's unraised y and comes before the recoil, so it stays on the
    // ground while the body is thrown about. Its picture is 32 by 20, so an offset of -12 and -5
    // puts its middle 4 to the right of the actor and 5 below.
    const shadow = actorShadow(vehicle, actor.type === 'scout');
    ctx.drawImage(shadow, actor.x - 12, actor.y - 5, SHADOW.width, SHADOW.height);
  }
  const recoil = hitPose(actor.hit, elapsed);
  ctx.save();
  ctx.translate(actor.x + recoil.x, y + recoil.y);
  // Comes before the fading and the rotation, so the ring keeps its full opacity on a faded
  // helicopter.
  drawFlash(page, actor, vehicle ? 28 : 13, projection.scale);
  // Fades the plate and the body until the restore below, on top of any opacity the caller has
  // set. A helicopter without revealedUntil counts as revealed until 0, so it is faded from the
  // start.
  if (actor.modernRole === 'helicopter' && elapsed >= (actor.revealedUntil ?? 0)) ctx.globalAlpha *= 0.65;
  // Sprites carry their plate; machines are drawn anew each time. It must show around a body of any colour.
  if (!vehicle && isMachine(actor)) drawPlate(ctx, actor, 16);
  ctx.rotate(facing(state, actor, vehicle) + recoil.turn);
  // A pitch of 0.2 squeezes the body to 0.86; from about 0.43 on, the floor of 0.7 holds. The
  // scaling must follow the rotation, so that it works along the actor's own axes: a prone soldier
  // is stretched to 1.6 along its facing and flattened to 0.48 across it.
  const slope = Math.max(0.7, 1 - 0.7 * Math.abs(actor.pitch || 0));
  if (!vehicle && actor.posture === 'prone') ctx.scale(1.6, slope * 0.48);
  else if (slope !== 1) ctx.scale(1, slope);
  drawBody(page, actor, vehicle, markStrength(actor, elapsed));
  ctx.restore();
  // Comes after the restore, so the signs use world coordinates and neither turn, shrink nor jump
  // with a hit. They do follow the raised y.
  if (!page.cleanView) drawCondition(ctx, actor, y, vehicle ? 19 : 9, projection.scale);
}

/**
 * Must cover the same actors as the drone, robot and machine branches of drawBody: their bodies
 * are drawn without a sprite, so nothing else would give them a plate.
 */
function isMachine({ flying, modernRole, type }: Actor): boolean {
  return Boolean(flying || modernRole) || type === 'drone' || type === 'robot';
}

/**
 * The ring is drawn around the current origin, so drawActor has to translate first. The highlight
 * is timed by the browser's clock and not by battle time.
 */
function drawFlash(page: BattlePage, actor: Actor, radius: number, scale: number): void {
  const { ctx, flashFormation: flash } = page;
  if (!flash) return;
  const player = page.state.network?.player;
  if (!formationHighlighted(actor, flash, player, performance.now())) return;
  ctx.strokeStyle = '#ffffff';
  // Divided by the scale so that zooming doesn't thicken the ring: at a scale of 2 it is 1.5 world
  // units wide.
  ctx.lineWidth = 3 / scale;
  ctx.beginPath();
  ctx.arc(0, 0, radius, 0, 2 * Math.PI);
  ctx.stroke();
}

/**
 * A vehicle's hull follows its heading, and drawVehicle aims the turret by itself. Others face
 * their aim first, then the direction they defend, then their heading. The typeof checks matter
 * because 0 is a valid angle, which a plain truth test would pass over.
 */
function facing(state: SeenBattle, actor: Actor, vehicle: boolean): number {
  if (vehicle) return actor.heading || 0;
  if (typeof actor.aimHeading === 'number') return actor.aimHeading;
  if (typeof actor.defenseHeading === 'number' && isDefending(state, actor)) return actor.defenseHeading;
  return actor.heading || 0;
}

function isDefending(state: SeenBattle, actor: Actor): boolean {
  // The first formation with the actor's id decides. An actor whose formation isn't found, or has
  // no stage, doesn't count as defending.
  for (const formation of state.formations) {
    if (formation.id === actor.formationId) return formation.stage?.startsWith('defend');
  }
  return false;
}

/**
 * The order of the branches decides: an actor that flies gets the drone's picture even if it has a
 * modernRole, and the role matters just for those left over.
 */
function drawBody(page: BattlePage, actor: Actor, vehicle: boolean, mark: number): void {
  if (vehicle) drawVehicle(page, actor, mark);
  else if (actor.type === 'drone' || actor.flying) drawDrone(page, actor, mark);
  else if (actor.type === 'robot' || actor.modernRole === 'dog') drawRobot(page, actor, mark);
  else if (actor.modernRole) drawMachine(page, actor, mark);
  else {
    const { body } = spritesOf(actor, personnelSprites);
    const size = actor.type === 'scout' ? SCOUT_SIZE : SOLDIER_SIZE;
    // The sprite has two pixels for each world unit, so the size must be given: a soldier's 40
    // pixels go into 20 units.
    page.ctx.drawImage(markedSprite(body, mark), -size / 2, -size / 2, size, size);
  }
}

function drawVehicle(page: BattlePage, actor: Actor, mark: number): void {
  const { ctx } = page;
  const { body, turret } = spritesOf(actor, vehicleSprites);
  const { width, height } = VEHICLE;
  ctx.drawImage(markedSprite(body, mark), -width / 2, -height / 2, width, height);
  if (!turret) return;
  // The canvas is already turned by the heading, so just the difference is added: heading 1 and
  // aim 1.5 give another 0.5. The hull must be drawn before this.
  if (typeof actor.aimHeading === 'number') ctx.rotate(actor.aimHeading - (actor.heading || 0));
  ctx.drawImage(markedSprite(turret, mark), -width / 2, -height / 2, width, height);
}

/**
 * spritesOf calls this when one of the looks it compares has changed; otherwise the actor keeps
 * its last pair.
 */
function vehicleSprites(actor: Actor): Pick<LastSprites, 'body' | 'turret'> {
  return { body: vehicleSprite(actor, false), turret: vehicleSprite(actor, true) };
}

function personnelSprites(actor: Actor): Pick<LastSprites, 'body' | 'turret'> {
  return { body: personnelSprite(actor), turret: null };
}

/**
 * 288 degrees. The gap of 72 makes the turning of the rotor visible.
 */
const ROTOR_ARC = 1.6 * Math.PI;

function drawDrone(page: BattlePage, actor: Actor, mark: number): void {
  const { ctx, state } = page;
  const spin = 17 * state.elapsed;
  ctx.strokeStyle = markedColor(futureColor(actor), mark);
  ctx.lineWidth = 2;
  ctx.beginPath();
  ctx.moveTo(-12, -10);
  ctx.lineTo(12, 10);
  ctx.moveTo(-12, 10);
  ctx.lineTo(12, -10);
  // The steps of 24 and 20 hit just the two ends, which gives the four tips of the crossed arms.
  for (let x = -12; x <= 12; x += 24) {
    for (let y = -10; y <= 10; y += 20) {
      // Starts a new piece of path where the arc begins; without it a line would join the rotor to
      // the one before.
      ctx.moveTo(x + 6 * Math.cos(spin), y + 6 * Math.sin(spin));
      ctx.arc(x, y, 6, spin, spin + ROTOR_ARC);
    }
  }
  ctx.stroke();
  ctx.fillStyle = markedColor('#e9f6fa', mark);
  ctx.fillRect(-5, -4, 10, 8);
}

function drawRobot(page: BattlePage, actor: Actor, mark: number): void {
  const { ctx, state } = page;
  // Swings between -3 and 3, about twice a second if elapsed counts seconds. The noise from the id
  // shifts the phase, so that robots don't all step together.
  const stride = 3 * Math.sin(12 * state.elapsed + 2 * Math.PI * noise(actor.id, 253));
  ctx.fillStyle = markedColor(futureColor(actor), mark);
  ctx.fillRect(-7, -4, 14, 8);
  ctx.fillStyle = markedColor('#e6f5f6', mark);
  ctx.fillRect(7, -3, 5, 6);
  ctx.strokeStyle = markedColor('#ccd9e0', mark);
  ctx.lineWidth = 2;
  ctx.beginPath();
  for (let side = -1; side <= 1; side += 2) {
    ctx.moveTo(-4, 3 * side);
    // The two pairs of legs swing against each other: a stride of 3 moves the rear feet to -3 and
    // the front feet to 3.
    ctx.lineTo(-6 + stride, 9 * side);
    ctx.moveTo(4, 3 * side);
    ctx.lineTo(6 - stride, 9 * side);
  }
  ctx.stroke();
}

function drawMachine(page: BattlePage, actor: Actor, mark: number): void {
  const { ctx } = page;
  ctx.fillStyle = markedColor(futureColor(actor), mark);
  ctx.strokeStyle = markedColor('#364640', mark);
  ctx.lineWidth = 2;
  ctx.beginPath();
  if (actor.modernRole === 'ball') ctx.arc(0, 0, 8, 0, 2 * Math.PI);
  else ctx.rect(-10, -6, 20, 12);
  ctx.fill();
  ctx.stroke();
  // An unknown shieldHp counts as 1200, so the shield is shown until it is known to be used up.
  if (actor.modernRole === 'shield' && (actor.shieldHp ?? 1200) > 0) {
    ctx.fillStyle = markedColor('#adbdac', mark);
    ctx.fillRect(9, -15, 3, 30);
  } else if (actor.modernRole === 'frog') {
    ctx.fillRect(-10, -9, 14, 3);
    ctx.fillRect(-10, 9, 14, 3);
  }
}

/** Whose it is, how strong, and whether it is evading: small signs around the actor that don't turn with it. */
function drawCondition(ctx: Context, actor: Actor, y: number, radius: number, scale: number): void {
  // Line widths are divided by the scale here too, so the signs stay fine at close zoom.
  const { x, hp, maxHp } = actor;
  if (actor.team === 1) {
    ctx.strokeStyle = '#ef907d';
    ctx.lineWidth = 1.5 / scale;
    ctx.beginPath();
    ctx.moveTo(x - 12, y - 9);
    ctx.lineTo(x - 12, y - 15);
    ctx.lineTo(x - 6, y - 15);
    ctx.stroke();
  }
  if (hp < maxHp) {
    ctx.fillStyle = '#392d28';
    ctx.fillRect(x - 12, y - 15, 24, 3);
    ctx.fillStyle = actor.team === 1 ? '#ee927d' : '#daa890';
    // With 30 of 120 points left, the bar is 24 * 30 / 120 = 6 units long. Points below zero give
    // an empty bar instead of one that grows to the left.
    ctx.fillRect(x - 12, y - 15, (24 * Math.max(0, hp)) / maxHp, 3);
  }
  if (actor.reaction) {
    ctx.strokeStyle = '#e3c382';
    ctx.lineWidth = 1.2 / scale;
    ctx.beginPath();
    ctx.arc(x, y, radius, 0, 2 * Math.PI);
    ctx.stroke();
  }
}
