/*
 * Describes the stored account and makes a valid one of whatever was parsed from storage.
 * cleanAccount takes the fields one by one, so a broken field falls back without costing the
 * others. Sets of known keys, built once when the module loads, decide which unlocks survive, and
 * the regiments' slots are derived from those unlocks. Loading an account and catching up with
 * another page both go through this cleaning, so its limits hold for every record that is read
 * back.
 */
import type { Officer, PersonalPaint, PersonalProfile } from '../../records/battleTypes';
import { cleanFaction, cleanOfficers, cleanPaint, sanitize } from '../../rules/loadout/cleanLoadout';
import type { TacticKind, TacticPosition } from '../../rules/loadout/tacticTables';
import { slotKey, tacticKinds, tacticPositions, tacticRegiments } from '../../rules/loadout/tacticTables';
import type { FactionPreset } from '../../rules/loadout/unitTables';
import { factionKey, prices } from '../../rules/loadout/unitTables';
import { countOf, fieldsOf, isCount, listOf } from '../../rules/outsideRecord';
import type { CareerRecord } from '../career/careerRecord';
import { cleanCareer } from '../career/careerRecord';
import { randomId } from './randomId';

/**
 * Sets the length of the preset list, the known faction keys and the range of isPreset together:
 * indexes 0 to 4.
 */
const FACTION_PRESETS = 5;
export const PAINTS = 12;
/**
 * Cleaning applies this limit to keys, tokens and modes alike. beginMatch refuses a longer
 * identity, which would otherwise be lost at the next load.
 */
export const MATCH_KEY_LENGTH = 180;
/**
 * Holds for the active and the settled matches separately.
 */
export const MATCHES = 32;
const DAYS = 31;

/** The player's account as this device stores it, in the order of its text. */
export interface AccountRecord {
  /**
   * Written as 4 whatever was stored; the stored number only decides whether the unlocks are kept.
   */
  version: number;
  /**
   * First part of every match token: with nextMatch at 6, the next one is this id, a colon and 7.
   */
  terminalId: string;
  /** Each pays for any one thing. */
  tickets: number;
  /** Coins. */
  balance: number;
  experience: number;
  initialGrant: boolean;
  launchReset: boolean;
  /** Number of the last match token. */
  nextMatch: number;
  /**
   * beginMatch closes the one that stands here before it opens another. It counts as unfinished
   * only while activeMatches holds the same token under its key.
   */
  currentMatch: CurrentMatch | null;
  /** Match → token, oldest first. */
  activeMatches: Record<string, string>;
  /**
   * beginMatch refuses an identity that stands here, so a match isn't played for coins again.
   */
  settledMatches: Record<string, string>;
  totals: { completed: number; protected: number; fast: number; earned: number };
  /** Local date, as in "2024-05-31" → coins earned. */
  daily: Record<string, number>;
  career: CareerRecord;
  unlocks: Record<string, true>;
  factionPresets: FactionPreset[];
  /** −1 for none, as for the paint. */
  selectedFaction: number;
  officers: Officer[];
  paints: PersonalPaint[];
  selectedPaint: number;
  useFaction: boolean;
  profile: PersonalProfile;
  /**
   * Taken from the program's own table at each cleaning, so a stored price has no effect.
   */
  prices: typeof prices;
  /** Slots that follow regiment 1 without an unlock of their own. */
  copiedTactics: string[];
  /**
   * Derived from unlocks and never read back from storage. Whoever changes unlocks has to rebuild
   * it, as buy does.
   */
  regiments: RegimentSlots[];
}

export interface CurrentMatch {
  key: string;
  token: string;
  competitive: boolean;
  mode: string;
  /**
   * Set by rememberProgress for competitive matches. Without it, an escape is charged with no time
   * and no losses.
   */
  progress?: MatchProgress;
}

/** What an escape is charged by. */
export interface MatchProgress {
  elapsed: number;
  ownLosses: unknown;
  enemyLosses: unknown;
  playerName: unknown;
}

export interface RegimentSlots {
  number: number;
  slots: Record<TacticKind, Record<TacticPosition, { key: string; cost: number; locked: boolean }>>;
}

/**
 * Holds unknown values so that has accepts anything from storage; the guards below then narrow it
 * to a string.
 */
const slotKeys: ReadonlySet<unknown> = new Set(
  tacticRegiments.flatMap((regiment) =>
    tacticKinds.flatMap((kind) => tacticPositions.map((position) => slotKey(regiment, kind, position))),
  ),
);
const factionKeys: ReadonlySet<unknown> = new Set(
  Array.from({ length: FACTION_PRESETS }, (_, index) => factionKey(index)),
);

export function isSlotKey(key: unknown): key is string {
  return slotKeys.has(key);
}

export function isUnlockKey(key: unknown): key is string {
  return key === 'personalPaint' || factionKeys.has(key) || isSlotKey(key);
}

/** Makes a valid account of whatever was stored; the fields stand in the order in which they are written. */
export function cleanAccount(value: unknown): AccountRecord {
  const given = fieldsOf(value);
  const totals = fieldsOf(given.totals);
  const presets = fieldsOf(given.factionPresets);
  // Records of other versions start without unlocks. The cleaned result is kept here because both
  // unlocks and regiments are made from it.
  const unlocks = given.version === 3 || given.version === 4 ? cleanUnlocks(given.unlocks) : {};
  // The presets are always filled up to five, so an index that passes isPreset finds an entry.
  return {
    version: 4,
    terminalId: typeof given.terminalId === 'string' ? given.terminalId : randomId(),
    tickets: countOf(given.tickets),
    balance: countOf(given.balance),
    experience: countOf(given.experience),
    initialGrant: given.initialGrant === true,
    launchReset: given.launchReset === true,
    nextMatch: countOf(given.nextMatch),
    currentMatch: cleanCurrentMatch(given.currentMatch),
    activeMatches: cleanMatches(given.activeMatches),
    settledMatches: cleanMatches(given.settledMatches),
    totals: {
      completed: countOf(totals.completed),
      protected: countOf(totals.protected),
      fast: countOf(totals.fast),
      earned: countOf(totals.earned),
    },
    daily: latestDays(fieldsOf(given.daily)),
    career: cleanCareer(given.career),
    unlocks,
    factionPresets: Array.from({ length: FACTION_PRESETS }, (_, index) => cleanFaction(presets[index])),
    selectedFaction: isPreset(given.selectedFaction) ? given.selectedFaction : -1,
    officers: cleanOfficers(given.officers),
    paints: listOf(given.paints)
      .slice(0, PAINTS)
      .map(cleanPaint)
      .filter((paint) => paint !== null),
    selectedPaint: Number.isInteger(given.selectedPaint) ? (given.selectedPaint as number) : -1,
    useFaction: given.useFaction === true,
    profile: sanitize(given.profile),
    prices: { ...prices },
    copiedTactics: listOf(given.copiedTactics).filter(isSlotKey).slice(0, slotKeys.size),
    regiments: regimentSlots(unlocks),
  };
}

export function isPreset(index: unknown): index is number {
  return isCount(index) && index < FACTION_PRESETS;
}

/** What the panels show of the tactic slots of regiments 1 to 5. */
export function regimentSlots(unlocks: AccountRecord['unlocks']): RegimentSlots[] {
  // Gives 5 regiments with 3 kinds of 2 positions, 30 slots in all. They are made anew at each
  // call, so a slot bought since the last one now has locked false.
  return [1, 2, 3, 4, 5].map((number) => {
    const slot = (kind: TacticKind, position: TacticPosition) => {
      const key = slotKey(number, kind, position);
      return { key, cost: prices.tacticalSlot, locked: !unlocks[key] };
    };
    const row = (kind: TacticKind) => ({
      primary: slot(kind, 'primary'),
      conditional: slot(kind, 'conditional'),
    });
    return { number, slots: { defend: row('defend'), advance: row('advance'), rush: row('rush') } };
  });
}

/** The valid entries of a list of coins by day, without the oldest ones. */
export function latestDays(daily: Readonly<Record<string, unknown>>): Record<string, number> {
  // Entries with another form of date or a value that is no count are dropped before the limit
  // applies, so they don't push out valid days.
  const days = Object.entries(daily).filter((entry): entry is [string, number] => {
    return /^\d{4}-\d{2}-\d{2}$/.test(entry[0]) && isCount(entry[1]);
  });
  // Text order is date order because the year comes first and each part has a fixed width:
  // "2024-05-31" stands before "2024-06-01". Keys of one object are never equal, so no case for a
  // tie is needed.
  days.sort(([a], [b]) => (a < b ? -1 : 1));
  // Counts days that have an entry, not calendar days: of 32 entries the earliest goes, however
  // far apart they lie.
  return Object.fromEntries(days.slice(-DAYS));
}

/** One that can't be settled would refuse every match after it. */
function cleanCurrentMatch(value: unknown): CurrentMatch | null {
  const { key, token, competitive, mode, progress } = fieldsOf(value);
  // Key and token are both needed to find the match among the active ones; the other fields have
  // fallbacks.
  if (!isMatchText(key) || !isMatchText(token)) return null;
  const match: CurrentMatch = {
    key,
    token,
    competitive: competitive === true,
    mode: isMatchText(mode) ? mode : '',
  };
  const { elapsed, ownLosses, enemyLosses, playerName } = fieldsOf(progress);
  // Number.isFinite converts nothing, so a stored "12" is refused like a negative time. The match
  // then stays, but without progress.
  if (Number.isFinite(elapsed) && (elapsed as number) >= 0) {
    match.progress = { elapsed: elapsed as number, ownLosses, enemyLosses, playerName };
  }
  return match;
}

function isMatchText(value: unknown): value is string {
  return typeof value === 'string' && value.length <= MATCH_KEY_LENGTH;
}

function cleanMatches(value: unknown): Record<string, string> {
  const matches = Object.entries(fieldsOf(value)).filter((entry): entry is [string, string] => {
    const [key, token] = entry;
    return isMatchText(key) && isMatchText(token);
  });
  // New matches are added at the end, so the slice keeps the latest 32.
  return Object.fromEntries(matches.slice(-MATCHES));
}

function cleanUnlocks(value: unknown): Record<string, true> {
  const unlocks: Record<string, true> = {};
  for (const [key, unlocked] of Object.entries(fieldsOf(value))) {
    // Only an exact true under a known key counts; a stored 1 or "true" unlocks nothing.
    if (unlocked === true && isUnlockKey(key)) unlocks[key] = true;
  }
  return unlocks;
}
