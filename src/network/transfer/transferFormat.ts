/*
 * Defines the plain form in which a battle is held for transfer, with the checks that other
 * transfer code builds on. `ROOT_FIELDS` limits the names at the top of a state, while
 * `graphOptions` supplies a test for keys made of known state fields and a few patterns of ids.
 * The small helpers recognise plain records, compare their member names and build errors with one
 * common prefix.
 */
import type { NavigationProfile, Point } from '../../records/battleTypes';
import type { CollisionRuntime } from '../../records/collisionTypes';
import type { SearchGraph } from '../../records/navigatorTypes';
import type { GraphLimits, GraphOptions } from './graphFormat';
import { OrvaneRiVoStateFields } from './stateFields';

/** A battle with the ways that its search has found, as its text holds it. */
export interface CapturedBattle {
  schemaVersion: 1;
  engineVersion: string;
  navigationProfile: NavigationProfile;
  state: Fields;
  graphs: CapturedGraph[];
}

export type Fields = Record<string, unknown>;

export interface CapturedGraph {
  key: string;
  width: number;
  height: number;
  /** Column after column. */
  weights: number[];
  routes?: Map<string, Point[]>;
}

export interface CaptureOptions {
  engineVersion: string;
  limits?: Partial<GraphLimits>;
}

export interface RestoreOptions extends CaptureOptions {
  Graph: new (columns: number[][], options: { diagonal: false }) => SearchGraph;
  physics: Record<NavigationProfile, CollisionRuntime>;
}

export const ACTOR_LISTS = [
  'units',
  'enemies',
  'scouts',
  'supportUnits',
  'autonomous',
  'airborneTeams',
  'flights',
] as const;

/** All that a captured battle may hold. */
export const ROOT_FIELDS: ReadonlySet<string> = new Set(
  `
  activeEra actorIndex actorSequence aiEnabled aiProfile aiControls airborneTeams airshow autonomous
  barracksPassThrough bases batchId batteryCursor cleanupAt collisionMode contacts count dangerRadius dangerZones
  deathVision defeatScoreLosses delegated deploymentLimits difficulty elapsed enemies enemyBatchId enemyFaction
  enemyFireMission enemyGroups enemyLosses enemyReconSupport enemyScoutSlots eraChoices eraControls eraGroups
  eventSequence events faction finale fire fires firstCombatAt flights formationCounts formations friendlyLosses
  hitEffects hostError hostLevel hostRollCount hostedEver initialStrategy inputMode isReplay lastModernTick
  launchWarnings localRoom localSeed losses machineAnchors mapId matchEnabled modernBatches navigationProfile
  navigationTests networkEnemyControls networkEnemyFormations networkFactionState networkRoster nextAim
  nextCoordinationAt nextDangerCheck nextEnemyFirePlan nextFollow nextLabAssault nextModernTick nextReinforcement
  nextScoutReplacement nextSpawnRetry nextTacticCheck nextVision opponentName opponentPersona opponentPlayerName
  pendingEnemyReinforcement pendingOwnReinforcement pendingSupport personalProfiles phase planQueue playerName
  playerPaint projectiles queued randomState reconSupport recoveredScoutPeople reinforcementClocks research
  researchLost result scoutPlan scoutSlots scouts selectedFormation sequence setupEnemyFaction sightBlocking
  spawnOrigins stalemateAt supportEntitlement supportModern supportSerial supportUnits targetBeams techUnlocked
  units wrecks
  `
    .trim()
    .split(/\s+/),
);

/**
 * A set, because `allowKey` asks it first and falls back to the pattern in `KEYS` only for names
 * it lacks.
 */
const FIELDS = new Set(OrvaneRiVoStateFields);

/** Records by actor id, by number, and by team and kind of actor. */
const KEYS =
  /^(\d{1,10}|(unit|enemy|scout|autonomous|airborne)_\d{1,10}|[01]:(vehicle|infantry|scout|artillery|rocket|engineer|aircraft|robot|drone))$/;

export function graphOptions({ limits }: CaptureOptions): GraphOptions {
  // `allowKey` stands after the spread, so nothing in `limits` can replace it. Keys such as
  // `unit_12`, `42` or `0:scout` pass by pattern; `unit_` fails for want of a digit. `KEYS` has no
  // `g` flag, so `test` carries no position over from one key to the next.
  return { ...limits, allowKey: (key) => FIELDS.has(key) || KEYS.test(key) };
}

export function checkVersion({ engineVersion }: CaptureOptions): void {
  // A `v`, one digit, then up to 79 lower-case letters, digits or hyphens: `v12-a` passes, while
  // `v1.2` fails at its dot.
  if (!/^v\d[a-z\d-]{0,79}$/.test(engineVersion)) throw failure('engine version');
}

export function isRecord(value: unknown): value is Fields {
  if (typeof value !== 'object' || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  // Arrays, maps, sets and class instances have other prototypes and are refused. Objects made
  // without a prototype pass, so callers can't count on inherited methods such as
  // `hasOwnProperty`.
  return prototype === Object.prototype || prototype === null;
}

export function hasShape(value: unknown, names: readonly string[]): value is Fields {
  // Sorting makes the order of members irrelevant. `names` is copied first because `sort` works in
  // place and the caller's list is readonly.
  return isRecord(value) && Object.keys(value).sort().join() === [...names].sort().join();
}

export function failure(reason: string): Error {
  return new Error(`State transfer: ${reason}`);
}
