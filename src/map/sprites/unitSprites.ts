/*
 * Paints the sprites of vehicles, personnel and shadows, and keeps them by a text key. A request
 * builds the key from the actor's looks, returns the known sprite if there is one, and otherwise
 * paints it around the origin with the front towards positive x. The painters read the actor
 * directly, so a field that changes a picture must also be in the key, or actors would get each
 * other's looks. Plates and rims show the team, while the body's colour comes from paint, era,
 * type or faction.
 */
import { FACTIONS } from '../../battle/state/battleTables';
import { canvasColor, roundRect } from '../../page/canvasTools';
import type { Actor } from '../../records/battleTypes';
import { isTankRole } from '../../rules/combat/vehicleRoles';
import { noise } from '../../rules/formations/stableNoise';
import { patternIndex } from '../../rules/loadout/paintPattern';
import { SIDE_COLORS } from '../../view/sideColors';
import { futureColor } from './futureColor';
import {
  actorShadows,
  keep,
  PERSONNEL_LIMIT,
  personnelSprites,
  type Sprite,
  vehicleSprites,
} from './spriteCaches';
import { fillOval, paintSprite, SPRITE_SCALE, strokeLine } from './spriteCanvas';

/** World units. */
export const VEHICLE = { width: 64, height: 40 };
/**
 * Scouts need more room: a noise of 1 puts a member 14 from the middle, and plate and rim reach
 * 19.5, just within half of 40.
 */
export const SOLDIER_SIZE = 20;
export const SCOUT_SIZE = 40;
export const SHADOW = { width: 32, height: 20 };

type Context = CanvasRenderingContext2D;

/** What everybody stands on, and its light edge, without which an army is lost on dark ground. */
const PLATES = SIDE_COLORS.map((side) => canvasColor(`${side}d1`));
/**
 * By team, like the plates.
 */
const RIMS = ['#a4d3ff', '#ffc0ae'];

/** Hull and turret are sprites of their own, since the turret turns. */
export function vehicleSprite(actor: Actor, turret: boolean): Sprite {
  const modern = actor.era === '2030';
  // All vehicles of 2030 are painted as tanks whatever their role, so one role in the key lets
  // them share a sprite.
  const role = modern && actor.type === 'vehicle' ? 'heavy' : actor.role;
  const paint = actor.type === 'vehicle' ? actor.personalPaint : null;
  const body = bodyColor(actor);
  const pointDefense = actor.fireMode === 'point_defense';
  // The faction is missing because it shows just through the body's colour. The list of paint
  // colours turns into text joined by commas.
  const key = `${actor.team}|${modern}|${actor.type}|${role}|${body}|${turret}|${pointDefense}|${paint?.colors}|${paint?.pattern}`;
  let sprite = vehicleSprites.get(key);
  if (!sprite) {
    sprite = paintSprite(
      VEHICLE.width * SPRITE_SCALE,
      VEHICLE.height * SPRITE_SCALE,
      SPRITE_SCALE,
      (context) => {
        if (turret) paintTurret(context, actor, body);
        else paintHull(context, actor, body);
      },
    );
    vehicleSprites.set(key, sprite);
  }
  return sprite;
}

/** Infantry, engineers and scout teams. Each scout team keeps a scatter of its own. */
export function personnelSprite(actor: Actor): Sprite {
  const { type, role, era, faction, team, members, exoskeleton } = actor;
  const scouts = type === 'scout';
  // The scatter comes from the id, so scouts can't share. For others the id stays out of the key,
  // and soldiers who look alike get one sprite.
  const own = scouts ? actor.id : '';
  const key = `${type}|${role}|${era}|${faction}|${team}|${members}|${exoskeleton}|${own}`;
  const known = personnelSprites.get(key);
  if (known) return known;
  const size = (scouts ? SCOUT_SIZE : SOLDIER_SIZE) * SPRITE_SCALE;
  const sprite = paintSprite(size, size, SPRITE_SCALE, (context) => {
    if (scouts) paintScouts(context, actor);
    else if (type === 'engineer') paintEngineer(context, actor);
    else paintSoldier(context, actor);
    // Comes last, so that the frame lies on top of the body.
    if (exoskeleton) paintExoskeleton(context);
  });
  return keep(personnelSprites, key, sprite, PERSONNEL_LIMIT);
}

export function actorShadow(vehicle: boolean, scout: boolean): Sprite {
  const kind = vehicle ? 'vehicle' : scout ? 'scout' : 'personnel';
  let shadow = actorShadows.get(kind);
  if (!shadow) {
    // All three kinds use a canvas of the same size and differ just in the oval, so drawActor can
    // place them alike.
    const [rx, ry] = vehicle ? [12, 7] : scout ? [8, 3] : [3, 3];
    const { width, height } = SHADOW;
    shadow = paintSprite(width * SPRITE_SCALE, height * SPRITE_SCALE, SPRITE_SCALE, (context) => {
      fillOval(context, 'rgba(38, 49, 40, 0.5)', 0, 0, rx, ry);
    });
    actorShadows.set(kind, shadow);
  }
  return shadow;
}

/**
 * The rim is stroked along the path that fillOval leaves behind, so half of its width lies outside
 * the radius.
 */
export function drawPlate(context: Context, { team }: Actor, radius: number, x = 0, y = 0): void {
  fillOval(context, PLATES[team], x, y, radius);
  context.strokeStyle = RIMS[team];
  context.lineWidth = radius < 10 ? 1 : 2;
  context.stroke();
}

function factionColor(actor: Actor, otherwise: string): string {
  return FACTIONS.find((faction) => faction.id === actor.faction)?.color ?? otherwise;
}

/**
 * The first match wins: a player's paint on a vehicle, then the colours of 2030, then the type. A
 * rocket launcher of 2030 thus gets its faction's colour and not the fixed one.
 */
function bodyColor(actor: Actor): string {
  if (actor.type === 'vehicle' && actor.personalPaint) return actor.personalPaint.colors[0];
  if (actor.era === '2030') return futureColor(actor);
  if (actor.type === 'rocket') return '#938c72';
  return actor.type === 'artillery' ? '#879482' : factionColor(actor, '#819675');
}

function paintHull(context: Context, actor: Actor, body: string): void {
  const modern = actor.era === '2030';
  context.fillStyle = PLATES[actor.team];
  roundRect(begin(context), -17, -12, 34, 24, 6);
  context.fill();
  context.strokeStyle = RIMS[actor.team];
  context.lineWidth = 2.5;
  context.stroke();
  context.fillStyle = modern ? '#38434c' : '#29372c';
  // The tracks come before the armour, which covers their inner 2 units and leaves 3 showing on
  // either side.
  context.fillRect(-13, -8, 26, 5);
  context.fillRect(-13, 3, 26, 5);
  armor(context, actor, body, [-11, -5, 21, 10]);
  context.strokeStyle = modern ? '#effaff' : '#d3ddbf';
  context.lineWidth = modern ? 2 : 1;
  context.strokeRect(-11, -5, 21, 10);
}

function paintTurret(context: Context, actor: Actor, body: string): void {
  const modern = actor.era === '2030';
  // Rockets get three rails, 2 thick with gaps of 1, and neither armour nor barrel.
  if (actor.type === 'rocket') {
    context.fillStyle = modern ? '#e6eef1' : '#4a5846';
    for (let i = 0; i < 3; i++) context.fillRect(-7, -4 + 3 * i, 17, 2);
    return;
  }
  // The colour given here is for unpainted vehicles and other types; armor prefers the player's
  // own.
  armor(context, actor, modern ? body : '#b3c59a', [-4, -4, 8, 8]);
  const tank = actor.type === 'vehicle' && (modern || isTankRole(actor.role));
  strokeLine(context, modern ? '#f1f8fa' : '#d6dfc4', tank ? 0.98 : 2, [2, 0, barrelEnd(actor), 0]);
}

/**
 * Artillery has a shorter barrel in point defence, which is why the fire mode is part of the
 * sprite's key.
 */
function barrelEnd({ type, fireMode }: Actor): number {
  if (type !== 'artillery') return 18;
  return fireMode === 'point_defense' ? 15 : 24;
}

/** Fills a plate with the player's paint, cell by cell, or else with the given colour. */
function armor(
  context: Context,
  actor: Actor,
  otherwise: string,
  [left, top, width, height]: readonly [number, number, number, number],
): void {
  const paint = actor.type === 'vehicle' ? actor.personalPaint : null;
  context.fillStyle = paint ? paint.colors[0] : otherwise;
  context.fillRect(left, top, width, height);
  if (!paint || paint.pattern === 'solid') return;
  const right = left + width;
  const bottom = top + height;
  // Cells are 2 by 2 units and cut off at the edge: a hull 21 wide has 11 columns, the last of
  // them 1 wide.
  for (let x = left; x < right; x += 2) {
    for (let y = top; y < bottom; y += 2) {
      const color = patternIndex(paint.pattern, x, y, 0);
      // Colour 0 already covers the whole plate.
      if (color === 0) continue;
      context.fillStyle = paint.colors[color];
      context.fillRect(x, y, Math.min(2, right - x), Math.min(2, bottom - y));
    }
  }
}

/**
 * Starts a fresh path and hands the context on, so that it can stand as an argument.
 */
function begin(context: Context): Context {
  context.beginPath();
  return context;
}

function paintScouts(context: Context, actor: Actor): void {
  const color = actor.era === '2030' ? futureColor(actor) : '#a0c5c8';
  for (let i = 0; i < (actor.members ?? 0); i++) {
    // Steps of 2.4 radians, about 137.5 degrees, spread the members around the middle, and noise
    // loosens the pattern. The first stays near the centre. Without a known number of members
    // nobody is painted.
    const angle = 2.4 * i + 0.8 * noise(actor.id, 170 + i);
    const distance = i === 0 ? 2 : 8 + 6 * noise(actor.id, 175 + i);
    const x = Math.cos(angle) * distance;
    const y = Math.sin(angle) * distance;
    drawPlate(context, actor, 5, x, y);
    fillOval(context, color, x, y, 2.7);
    // Uses the fill colour that fillOval has just set.
    context.fillRect(x + 2, y - 0.6, 4, 1.2);
  }
}

function paintEngineer(context: Context, actor: Actor): void {
  const own = actor.team === 0 ? '#e0d09c' : '#c19981';
  drawPlate(context, actor, 8);
  context.fillStyle = actor.era === '2030' ? futureColor(actor) : own;
  context.fillRect(-4, -4, 8, 8);
  context.fillStyle = '#e5d9b5';
  context.fillRect(-6, -4, 12, 3);
}

function paintSoldier(context: Context, actor: Actor): void {
  const modern = actor.era === '2030';
  // A machine gunner's colour goes before the faction's; in 2030 neither is used.
  const uniform = actor.role === 'machinegun' ? '#d6cd9a' : factionColor(actor, '#a6b998');
  drawPlate(context, actor, 5);
  fillOval(context, modern ? futureColor(actor) : uniform, 0, 0, 2.5);
  strokeLine(context, modern ? '#effaff' : '#d0dab9', 0.8, [1, 0, 6, 0]);
}

function paintExoskeleton(context: Context): void {
  context.strokeStyle = '#f1ffff';
  context.lineWidth = 1.4;
  context.strokeRect(-3.5, -3.5, 7, 7);
  strokeLine(context, '#f1ffff', 1.4, [-2, -3, -6, -5]);
  strokeLine(context, '#f1ffff', 1.4, [-2, 3, -6, 5]);
}
