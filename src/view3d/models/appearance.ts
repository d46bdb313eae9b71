/*
 * Turns the fields of an actor into a record of its role, tank design, colours and trimmings. Two
 * caches stand before that work: a weak map remembers what each actor looked like last, and a map
 * by key lets actors that look alike share one object. A change in a watched field drops the
 * actor's entry, and the key is built again. Unknown words fall back to known rows, such as China,
 * 1970 or the faction's own paint. Callers share the records, so altering one would change every
 * actor that uses it.
 */
import type { Era, FactionId, PersonalPaint } from '../../records/battleTypes';
import type { Appearance, DrawnActor, Helmet, Paint } from './modelTypes';
import { FACTION_TANKS, TANKS, tankShape } from './tankDesigns';

/** An actor's looks, and whatever they followed from when they were last asked for. */
interface LastLooks {
  type: DrawnActor['type'];
  faction: DrawnActor['faction'];
  era: DrawnActor['era'];
  role: DrawnActor['role'];
  modernRole: DrawnActor['modernRole'];
  paint: DrawnActor['paint'];
  /**
   * Compared by reference: a new paint must come as a new record, since colours changed inside the
   * old one go unnoticed.
   */
  personalPaint: DrawnActor['personalPaint'];
  cinematic: DrawnActor['cinematic'];
  /**
   * Null until asked for. The two are filled apart, because one actor can have another role and
   * design as a miniature.
   */
  block: Appearance | null;
  miniature: Appearance | null;
}

const looks = new Map<string, Appearance>();
let lastLooks = new WeakMap<DrawnActor, LastLooks>();

/**
 * How an actor looks. `lowDetail`: as a textured miniature, where every vehicle is modelled as a tank. Runs for each
 * actor in each frame.
 */
export function appearance(actor: DrawnActor, lowDetail = false): Appearance {
  let last = lastLooks.get(actor);
  if (!last || !looksAsBefore(actor, last)) {
    const { type, faction, era, role, modernRole, paint, personalPaint, cinematic } = actor;
    const followedFrom = { type, faction, era, role, modernRole, paint, personalPaint, cinematic };
    last = { ...followedFrom, block: null, miniature: null };
    lastLooks.set(actor, last);
  }
  if (lowDetail) {
    last.miniature ??= findLook(actor, true);
    return last.miniature;
  }
  last.block ??= findLook(actor, false);
  return last.block;
}

/**
 * A WeakMap cannot be cleared, so a new one takes its place. The joined paint keys may stay, as
 * they follow from the paint records alone.
 */
export function forgetLooks(): void {
  looks.clear();
  lastLooks = new WeakMap();
}

/**
 * Must compare each field that findLook reads, or an actor would keep its old look after that
 * field changes.
 */
function looksAsBefore(actor: DrawnActor, last: LastLooks): boolean {
  return (
    actor.personalPaint === last.personalPaint &&
    actor.paint === last.paint &&
    actor.cinematic === last.cinematic &&
    actor.role === last.role &&
    actor.modernRole === last.modernRole &&
    actor.era === last.era &&
    actor.faction === last.faction &&
    actor.type === last.type
  );
}

function findLook(actor: DrawnActor, lowDetail: boolean): Appearance {
  const faction = factionOf(actor);
  const era = actor.era === '2030' ? '2030' : '1970';
  const ownRole = actor.modernRole || actor.role || actor.type;
  // A tank of 1970 stays a tank as plain boxes and takes the second design of its row; as a
  // miniature, or in 2030, a vehicle is heavy and takes the first.
  const role = actor.type === 'vehicle' && (lowDetail || era === '2030') ? 'heavy' : ownRole;
  const paint = actor.personalPaint;
  // Looked up by the actor's own role, not the one it is modelled as, so a tank shown as heavy
  // keeps the tank's accessory.
  const accessory = (paint && ownValue(paint.accessories, ownRole)) || 'none';

  // Whatever the record depends on must be in this text, or two different looks would share one
  // record.
  let key = `${faction}-${era}-${role}-${actor.paint || 'default'}`;
  if (paint) key += `${paintKey(paint)}-${accessory}`;
  if (actor.cinematic) key += '-cinematic';

  const known = looks.get(key);
  if (known) return known;
  const design = FACTION_TANKS[faction][era][role === 'tank' ? 1 : 0];
  const look: Appearance = {
    key,
    faction,
    era,
    role,
    design,
    tank: tankShape(design, TANKS[design]),
    paint: paintOf(actor, faction, era),
    personal: !!paint,
    pattern: paint?.pattern || 'camo',
    accessory,
    helmet: era === '2030' ? 'highcut' : HELMETS[faction],
    hair: HAIR[faction],
  };
  looks.set(key, look);
  return look;
}

const paintKeys = new WeakMap<PersonalPaint, string>();

/** One record serves all actors of a player, so its colours are joined once. */
function paintKey(paint: PersonalPaint): string {
  let key = paintKeys.get(paint);
  if (!key) {
    key = `-${paint.colors.join('')}-${paint.pattern}`;
    paintKeys.set(paint, key);
  }
  return key;
}

/** Factions, roles and paints may come from recordings and other players: only a table's own rows count. */
function ownValue<Value>(table: Readonly<Record<string, Value>>, key: string): Value | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined;
}

/**
 * The rows of PAINTS decide which factions count; the result then indexes the other tables without
 * another check.
 */
function factionOf({ faction }: DrawnActor): FactionId {
  return faction && Object.hasOwn(PAINTS, faction) ? faction : 'china';
}

/**
 * The first that applies wins: film scene, personal colours, named army paint, the faction's own.
 * A name without a row ends at the faction's colours.
 */
function paintOf(actor: DrawnActor, faction: FactionId, era: Era): Paint {
  if (actor.cinematic) return CINEMATIC_PAINT;
  if (actor.personalPaint) {
    const [base, light, dark] = actor.personalPaint.colors;
    return [base, light, dark];
  }
  return (actor.paint && ownValue(CUSTOM_PAINTS, actor.paint)) || PAINTS[faction][era];
}

const PAINTS: Readonly<Record<FactionId, Record<Era, Paint>>> = {
  china: { '1970': ['#555d49', '#6b705b', '#393e34'], '2030': ['#59634f', '#89836a', '#374039'] },
  usa: { '1970': ['#5c604c', '#73755d', '#3f4337'], '2030': ['#ab9d80', '#c0b293', '#7e7864'] },
  soviet: { '1970': ['#4f5847', '#666d58', '#353e33'], '2030': ['#58634e', '#94907a', '#303a32'] },
  europe: { '1970': ['#59604f', '#707864', '#373e34'], '2030': ['#4d5849', '#514b3f', '#2d3430'] },
  middle_east: { '1970': ['#a4977a', '#b9aa8a', '#79725e'], '2030': ['#b0a082', '#c2b294', '#887c67'] },
  india: { '1970': ['#626a50', '#857d65', '#414a38'], '2030': ['#717858', '#a28f70', '#454d3c'] },
};

/** What a player may choose for his whole army. */
const CUSTOM_PAINTS: Readonly<Record<string, Paint>> = {
  aurora: ['#4f7e8c', '#bfe8e2', '#2d4b55'],
  ember: ['#9a5548', '#f0bd91', '#63352e'],
  cobalt: ['#3e5f91', '#b6d1f0', '#253c62'],
  jade: ['#477b69', '#b9e1bd', '#2f5548'],
  violet: ['#6e5d8f', '#dbc8ef', '#4a3d68'],
  signal: ['#8b7d3c', '#f1e9a3', '#5c5227'],
};

const CINEMATIC_PAINT: Paint = ['#1e2529', '#333a3d', '#14191c'];

/** Of 1970. */
const HELMETS: Readonly<Record<FactionId, Helmet>> = {
  china: 'dome',
  usa: 'm1',
  soviet: 'dome',
  europe: 'rim',
  middle_east: 'm1',
  india: 'dome',
};

const HAIR: Readonly<Record<FactionId, string>> = {
  china: '#25221f',
  usa: '#795d3c',
  soviet: '#8c754e',
  europe: '#6a5036',
  india: '#30241e',
  middle_east: '#3e3027',
};
