/*
 * Reddens sprites and plain colours by the strength of a mark. Strengths are rounded to sixteen
 * levels, so the caches can serve nearly equal ones with the same result. Both ways mix in the
 * same share of red, and level 0 hands back the input untouched.
 */
import { COLOR_LIMIT, keep, MARKED_LIMIT, markedColors, markedSprites, type Sprite } from './spriteCaches';

// A target that a machine has marked turns red for two seconds.

const LEVELS = 16;
const STRONGEST = 0.85;
const MARK = [255, 25, 25];

/** `strength` from 0 to 1. */
export function markedSprite(sprite: Sprite, strength: number): Sprite {
  const level = Math.round(LEVELS * strength);
  if (level === 0) return sprite;
  // The copies are listed by level and filled as they are asked for. A new sprite may push out all
  // copies of the oldest one.
  const copies = markedSprites.get(sprite) ?? keep(markedSprites, sprite, [], MARKED_LIMIT);
  copies[level] ??= tinted(sprite, (STRONGEST * level) / LEVELS);
  return copies[level];
}

/** `color` as in "#fa3" or "#ffaa33". */
export function markedColor(color: string, strength: number): string {
  const level = Math.round(LEVELS * strength);
  if (level === 0) return color;
  const key = `${color}:${level}`;
  return markedColors.get(key) ?? keep(markedColors, key, mixed(color, level), COLOR_LIMIT);
}

function tinted(sprite: Sprite, alpha: number): Sprite {
  const copy = document.createElement('canvas');
  copy.width = sprite.width;
  copy.height = sprite.height;
  const context = copy.getContext('2d');
  if (!context) return sprite;
  context.drawImage(sprite, 0, 0);
  // Paints just where the sprite has pixels, so its transparent surroundings don't become a red
  // box.
  context.globalCompositeOperation = 'source-atop';
  context.globalAlpha = alpha;
  context.fillStyle = `rgb(${MARK.join(', ')})`;
  context.fillRect(0, 0, copy.width, copy.height);
  return copy;
}

function mixed(color: string, level: number): string {
  // Doubles the digits of the short form: "#fa3" becomes "#ffaa33". The result is in rgb() form
  // and can't be marked again.
  const digits = color.length === 4 ? color.replace(/[\da-f]/gi, '$&$&') : color;
  const share = (STRONGEST * level) / LEVELS;
  const channels = MARK.map((target, i) => {
    const value = Number.parseInt(digits.slice(1 + 2 * i, 3 + 2 * i), 16);
    // At full strength a red channel of 100 becomes 100 + 155 * 0.85, rounded to 232.
    return Math.round(value + (target - value) * share);
  });
  return `rgb(${channels.join(', ')})`;
}
