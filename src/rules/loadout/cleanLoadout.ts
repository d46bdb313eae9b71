/*
 * Rebuilds a player's loadout from a value of unknown shape. `sanitize` hands each part to its own
 * cleaner, and each cleaner fills a new object by walking the keys of the game's tables, not those
 * of the input, so a stray key has no way in. A bad tactic, roster slot, signal or faction choice
 * drops out by itself, while paint with a wrong colour or pattern is refused as a whole.
 * `completeFaction` changes nothing: it tells `factionRoster` which eras of a preset can be used.
 */
import type {
  Era,
  FactionId,
  MapSignal,
  Officer,
  PersonalPaint,
  PersonalProfile,
  TacticChoice,
} from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../battlefield/battlefieldLayout';
import { REGIMENT_SIZE } from '../combat/regimentMakeup';
import { COMMANDER } from '../commander';
import { ERAS } from '../eras';
import { fieldsOf, isUpTo } from '../outsideRecord';
import { pictureSize } from './pictureSize';
import type { TacticKind, TacticPosition } from './tacticTables';
import { conditions, slotKey, tacticKinds, tacticPositions, tacticRegiments, tactics } from './tacticTables';
import { unitChoice } from './unitChoice';
import type { FactionPreset } from './unitTables';
import { accessories, armor, factionRoles, factions, patterns, rosterKey } from './unitTables';

const ICON_LENGTH = 4096;
/**
 * The group catches the base64 text alone, which is what `pictureSize` decodes. The `i` flag lets
 * `a-z` stand for capitals too.
 */
const ICON = /^data:image\/(?:png|jpeg|webp);base64,([a-z0-9+/]+={0,2})$/i;
const ICON_PIXELS = 256;
const COLOR = /^#[0-9a-f]{6}$/i;
const SHAPE_LENGTH = 12;
const SIGNALS = 24;
/**
 * Typed as `unknown` so that `includes` takes an unchecked value; `satisfies` still has the
 * compiler check the spelling of the kinds.
 */
const SIGNAL_KINDS: readonly unknown[] = [
  'front',
  'arrow',
  'target',
  'danger',
  'probe',
] satisfies MapSignal['kind'][];

/** Makes a valid loadout of anything that storage, a peer or a caller hands over. */
export function sanitize(value: unknown): PersonalProfile {
  const given = fieldsOf(value);
  const profile: PersonalProfile = {
    tactics: cleanTactics(given.tactics),
    roster: cleanRoster(given.roster),
    paint: cleanPaint(given.paint),
  };
  const icon = cleanIcon(given.factionIcon);
  // An absent optional field stays absent instead of becoming null or undefined.
  if (icon !== null) profile.factionIcon = icon;
  if (Array.isArray(given.officers)) profile.officers = cleanOfficers(given.officers);
  if (given.hosted === true) profile.hosted = true;
  if (Array.isArray(given.signals)) profile.signals = cleanSignals(given.signals);
  return profile;
}

/** A few characters can claim millions of pixels, for which every page that shows them would run out of memory. */
export function cleanIcon(value: unknown): string | null {
  // The length goes first, so that a huge text reaches neither the expression nor the decoder.
  if (typeof value !== 'string' || value.length > ICON_LENGTH) return null;
  const data = ICON.exec(value);
  if (!data) return null;
  const size = pictureSize(data[1]);
  // A side of 256 passes and 257 fails. A picture of unreadable size counts as endless and fails
  // too, whereas a null size lets the text through.
  return size && Math.max(size.width, size.height) > ICON_PIXELS ? null : value;
}

export function cleanPaint(value: unknown): PersonalPaint | null {
  const given = fieldsOf(value);
  const { colors, pattern } = given;
  if (!Array.isArray(colors) || colors.length !== 3 || !isKey(patterns, pattern)) return null;
  const cleaned: string[] = [];
  for (const color of colors) {
    // One bad colour refuses the whole paint: `patternIndex` picks among three, so a shorter list
    // would leave points without a colour.
    if (typeof color !== 'string' || !COLOR.test(color)) return null;
    cleaned.push(color.toLowerCase());
  }
  const chosen = fieldsOf(given.accessories);
  const worn: PersonalPaint['accessories'] = {};
  // Each vehicle role gets an entry, 'none' if its accessory is missing or unknown.
  for (const role of Object.keys(armor)) {
    const accessory = chosen[role];
    worn[role] = isKey(accessories, accessory) ? accessory : 'none';
  }
  return { colors: cleaned, pattern, accessories: worn };
}

/** Always six officers; the sixth is the commander, who has learnt everything. */
export function cleanOfficers(value: unknown): Officer[] {
  const given: unknown[] = Array.isArray(value) ? value : [];
  const officers: Officer[] = [];
  for (let id = 1; id < COMMANDER; id += 1) {
    // An officer's id is his place in the list plus one; an id written in the record itself is
    // ignored.
    const { level, unlocked, strategies } = fieldsOf(given[id - 1]);
    officers.push(officer(id, oneToSix(level), oneToSix(unlocked), strategies));
  }
  officers.push(officer(COMMANDER, 6, 6, Array(6).fill(true)));
  return officers;
}

function officer(id: number, level: number, unlocked: number, strategies: unknown): Officer {
  // Without a list the first strategy alone is on. With `unlocked` 3, the list [true, false, true,
  // true] gives true, false, true and then three times false: the fourth is not unlocked yet.
  const enabled = Array.isArray(strategies) ? strategies : [true];
  return {
    id,
    level,
    unlocked,
    strategies: Array.from({ length: 6 }, (_, slot) => slot < unlocked && enabled[slot] === true),
  };
}

function oneToSix(value: unknown): number {
  // Whole numbers are pulled into the range, 9 to 6 and 0 to 1; 2.5 or the text '3' gives 1.
  return Number.isInteger(value) ? Math.min(6, Math.max(1, value as number)) : 1;
}

export function cleanSignals(value: unknown): MapSignal[] {
  if (!Array.isArray(value)) return [];
  const signals: MapSignal[] = [];
  // The newest entries stand last. They are cut out before the check, so a bad one among them is
  // not replaced by an older one.
  for (const entry of value.slice(-SIGNALS)) {
    const { kind, x, y, endX, endY } = fieldsOf(entry);
    if (!SIGNAL_KINDS.includes(kind) || !isUpTo(x, WIDTH) || !isUpTo(y, HEIGHT)) continue;
    const signal: MapSignal = { kind: kind as MapSignal['kind'], x, y };
    // These two kinds are strokes and are dropped without a valid end; for the other kinds a given
    // end is left out.
    if (kind === 'front' || kind === 'arrow') {
      if (!isUpTo(endX, WIDTH) || !isUpTo(endY, HEIGHT)) continue;
      signal.endX = endX;
      signal.endY = endY;
    }
    signals.push(signal);
  }
  return signals;
}

export function cleanFaction(value: unknown): FactionPreset {
  const given = fieldsOf(value);
  const chosen = fieldsOf(given.choices);
  // Both eras exist even when nothing was chosen, so `factionRoster` can index them without a
  // check.
  const choices: FactionPreset['choices'] = { '1970': {}, '2030': {} };
  for (const era of ERAS) {
    const eraChoices = fieldsOf(chosen[era]);
    const cleaned: Record<string, FactionId> = choices[era];
    for (const role of Object.keys(factionRoles(era))) {
      const faction = eraChoices[role];
      if (isFaction(faction)) cleaned[role] = faction;
    }
  }
  return { icon: cleanIcon(given.icon), choices };
}

/** Whether every role of the era has its faction. */
export function completeFaction(preset: unknown, era: Era): boolean {
  // Unwraps level by level, since the preset may not have been through `cleanFaction`.
  const chosen = fieldsOf(fieldsOf(fieldsOf(preset).choices)[era]);
  return Object.keys(factionRoles(era)).every((role) => isFaction(chosen[role]));
}

function cleanTactics(value: unknown): Record<string, TacticChoice> {
  const given = fieldsOf(value);
  const cleaned: Record<string, TacticChoice> = {};
  for (const regiment of tacticRegiments) {
    for (const kind of tacticKinds) {
      for (const position of tacticPositions) {
        const key = slotKey(regiment, kind, position);
        const choice = cleanTactic(given[key], kind, position);
        if (choice) cleaned[key] = choice;
      }
    }
  }
  return cleaned;
}

function cleanTactic(value: unknown, kind: TacticKind, position: TacticPosition): TacticChoice | null {
  const { id, shape, condition, useDefaultCondition } = fieldsOf(value);
  // The id must belong to this kind: 'rear' passes for a rush but not for a defence. A refused
  // slot stays empty, and `regimentTactic` then finds no choice of the player's there.
  if (typeof id !== 'string' || !tactics[kind].some((tactic) => tactic[0] === id)) return null;
  const choice: TacticChoice = {
    id,
    shape: typeof shape === 'string' ? shape.slice(0, SHAPE_LENGTH) : '',
    condition: isKey(conditions, condition) ? condition : 'contact',
  };
  // Kept on the primary slot alone, the one where `regimentTactic` looks for it.
  if (position === 'primary' && useDefaultCondition === true) choice.useDefaultCondition = true;
  return choice;
}

function cleanRoster(value: unknown): PersonalProfile['roster'] {
  const given = fieldsOf(value);
  const roster: PersonalProfile['roster'] = {};
  for (let regiment = 1; regiment <= 5; regiment += 1) {
    for (const era of ERAS) {
      const key = rosterKey(regiment, era);
      const slots = cleanSlots(given[key], era);
      if (slots) roster[key] = slots;
    }
  }
  return roster;
}

function cleanSlots(value: unknown, era: Era): Record<number, string> | null {
  const given = fieldsOf(value);
  const slots: Record<number, string> = {};
  let filled = false;
  for (let index = 0; index < REGIMENT_SIZE; index += 1) {
    const text = given[index];
    // The index matters: 'soviet:tank' fits a vehicle slot but not an infantry slot. A bad slot is
    // left out and its neighbours stay.
    if (typeof text !== 'string' || !unitChoice(text, era, index)) continue;
    slots[index] = text;
    filled = true;
  }
  // Null keeps a regiment without a single valid slot out of the roster altogether.
  return filled ? slots : null;
}

function isFaction(value: unknown): value is FactionId {
  return (factions as readonly unknown[]).includes(value);
}

/** Own keys only: a name such as "constructor" is no entry of a table. */
function isKey<K extends string>(table: Readonly<Record<K, unknown>>, value: unknown): value is K {
  return typeof value === 'string' && Object.hasOwn(table, value);
}
