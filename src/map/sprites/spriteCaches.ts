import type { Actor, PersonalPaint } from '../../records/battleTypes';

// What is painted once and copied at each drawing. A key holds everything that a sprite depends on, so nothing here
// ever grows old; the limits bound the memory of long battles.

export type Sprite = HTMLCanvasElement;

export const vehicleSprites = new Map<string, Sprite>();
export const personnelSprites = new Map<string, Sprite>();
/** Sprite → its red copies by strength of the mark. */
export const markedSprites = new Map<Sprite, Sprite[]>();
export const markedColors = new Map<string, string>();
export const actorShadows = new Map<string, Sprite>();

export const PERSONNEL_LIMIT = 512;
export const MARKED_LIMIT = 32;
export const COLOR_LIMIT = 512;

/** The sprites that an actor was last drawn with, and the fields that they follow from. */
export interface LastSprites {
  era: Actor['era'];
  type: Actor['type'];
  role: Actor['role'];
  faction: Actor['faction'];
  team: Actor['team'];
  members: number | undefined;
  exoskeleton: boolean | undefined;
  pointDefense: boolean;
  paint: PersonalPaint | null | undefined;
  /** The hull of a vehicle, or a whole soldier. */
  body: Sprite;
  turret: Sprite | null;
}

let lastSprites = new WeakMap<Actor, LastSprites>();

/** Spares the text key for an actor that looks as it did at the last drawing. */
export function spritesOf(
  actor: Actor,
  make: (actor: Actor) => Pick<LastSprites, 'body' | 'turret'>,
): Readonly<LastSprites> {
  const last = lastSprites.get(actor);
  if (last && looksAsBefore(actor, last)) return last;
  const { era, type, role, faction, team, members, exoskeleton, personalPaint: paint } = actor;
  const pointDefense = actor.fireMode === 'point_defense';
  const looks = { era, type, role, faction, team, members, exoskeleton, pointDefense, paint };
  const sprites = { ...looks, ...make(actor) };
  lastSprites.set(actor, sprites);
  return sprites;
}

function looksAsBefore(actor: Actor, last: LastSprites): boolean {
  return (
    actor.members === last.members &&
    actor.era === last.era &&
    actor.role === last.role &&
    (actor.fireMode === 'point_defense') === last.pointDefense &&
    actor.personalPaint === last.paint &&
    actor.faction === last.faction &&
    actor.team === last.team &&
    actor.exoskeleton === last.exoskeleton &&
    actor.type === last.type
  );
}

/** Adds an entry; a full cache gives up its oldest one first. */
export function keep<Key, Value>(cache: Map<Key, Value>, key: Key, value: Value, limit: number): Value {
  if (cache.size >= limit) {
    for (const oldest of cache.keys()) {
      cache.delete(oldest);
      break;
    }
  }
  cache.set(key, value);
  return value;
}

/** Empties all sprite caches and answers how many entries they held. */
export function clearSprites(): number {
  let count = 0;
  for (const cache of [vehicleSprites, personnelSprites, markedSprites, markedColors, actorShadows]) {
    count += cache.size;
    cache.clear();
  }
  lastSprites = new WeakMap();
  return count;
}
