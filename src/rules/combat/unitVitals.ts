/*
 * Works out the statistics of a fresh unit in three steps: base numbers by type and role, factors
 * for the era, then factors from the faction's ratings. `vitals` runs these steps on one new
 * record, registers it for the settings and copies it into the result. The order matters, because
 * the later steps multiply what the earlier ones left. A laboratory skips all this and takes its
 * numbers from the weapon table.
 */
import type { ActorType } from '../../records/battleTypes';
import { register } from '../settings/settingsRegistry';
import { CAPABILITIES, ofFaction } from './factionTables';
import { LABORATORY, WEAPONS } from './weaponTable';

/** What a unit's statistics follow from. */
export interface UnitKind {
  type: ActorType | 'laboratory';
  role?: string;
  era?: string;
  /**
   * Without a faction, or with an unknown one, the numbers stay unscaled.
   */
  faction?: string | null;
  /**
   * Null-like or zero counts as one. Hit points depend on it for scouts alone.
   */
  members?: number;
}

/** The numbers of one kind of unit that a designer can change. */
interface Statistics {
  maxHp: number;
  attackRange: number;
  visionRange: number;
  reloadSeconds: number;
  damageMultiplier: number;
  mobilityFactor: number;
  accuracy: number;
  pointDefenseRange: number;
  /** Factor on the aiming time; only with a known faction. */
  aimFactor?: number;
  /** Divides the time of an evasion; only with a known faction. */
  resolve?: number;
}

export interface UnitVitals extends Statistics {
  hp: number;
  alive: boolean;
  exoskeleton: boolean;
  aimHeading: null;
  targetId: null;
  initialMembers: number;
  flying?: boolean;
}

export interface LaboratoryVitals extends Statistics {
  hp: number;
  alive: boolean;
  exoskeleton: boolean;
  regeneration: number;
}

/** A unit's statistics, at full strength, by type, role, era and faction. */
export function vitals(unit: UnitKind & { type: ActorType }): UnitVitals;
/**
 * Callers whose unit may be a laboratory get both shapes and have to tell them apart.
 */
export function vitals(unit: UnitKind): UnitVitals | LaboratoryVitals;
export function vitals(unit: UnitKind): UnitVitals | LaboratoryVitals {
  if (unit.type === 'laboratory') return laboratoryVitals();
  const statistics = eraStatistics(unit);
  // The fixed numbers replace those of the era but come before the ratings, so a faction still
  // scales them.
  if (unit.type === 'robot') Object.assign(statistics, ROBOT);
  if (unit.type === 'drone') Object.assign(statistics, DRONE);
  applyCapabilities(statistics, unit);
  // Comes after the scaling and before the copy below, so that whatever `register` changes in the
  // record reaches the result, `hp` included.
  register(`unit.${unit.faction || 'china'}.${unit.era || '1970'}.${unit.role || unit.type}`, statistics);
  const result: UnitVitals = {
    hp: statistics.maxHp,
    alive: true,
    exoskeleton: unit.type === 'infantry' && unit.era === '2030',
    aimHeading: null,
    targetId: null,
    initialMembers: unit.members || 1,
    // Last: fields added behind a spread record cost forty times as much.
    ...statistics,
  };
  // Other units don't get the field at all, so spreading the result leaves an existing `flying`
  // alone.
  if (unit.type === 'drone') result.flying = true;
  return result;
}

type BaseRow = [maxHp: number, attackRange: number, reloadSeconds: number];

/**
 * Maps find nothing under inherited names such as `constructor`, and a missing role falls through
 * to the general row.
 */
const VEHICLES = new Map<string | undefined, BaseRow>([
  ['heavy', [220, 360, 7.5]],
  ['tank', [160, 340, 6.5]],
  ['ifv', [160, 260, 1.2]],
  ['antitank_vehicle', [160, 400, 7]],
  ['recon_vehicle', [160, 260, 1.5]],
]);
const OTHER_VEHICLE: BaseRow = [160, 300, 6];

const INFANTRY = new Map<string | undefined, BaseRow>([
  ['machinegun', [36, 220, 2.8]],
  ['antitank', [36, 280, 5.5]],
]);
const OTHER_INFANTRY: BaseRow = [36, 180, 3.8];

const OTHER_TYPES = new Map<string, BaseRow>([
  ['scout', [36, 360, 5]],
  ['engineer', [36, 180, 4]],
  ['artillery', [140, 900, 8]],
  ['rocket', [130, 1100, 100]],
  ['aircraft', [180, 0, 0]],
]);
/**
 * No reach and no reload. Robots and drones pass through here too, but their fixed numbers then
 * replace all three.
 */
const UNKNOWN_TYPE: BaseRow = [100, 0, 0];

/** How far a type sees in 1970 and in 2030. */
const VISION = new Map<string, [number, number]>([
  ['vehicle', [280, 500]],
  ['infantry', [280, 500]],
  ['scout', [300, 300 * 1.8]],
  ['artillery', [600, 600]],
  ['rocket', [600, 600]],
]);
const OTHER_VISION: [number, number] = [120, 120 * 1.8];

/** Robots and drones are the same in both eras. */
const ROBOT: Partial<Statistics> = {
  maxHp: 180,
  attackRange: 420,
  visionRange: 260,
  reloadSeconds: 1.8,
  damageMultiplier: 1.5,
  mobilityFactor: 1.8,
  accuracy: 0.96,
};
const DRONE: Partial<Statistics> = {
  maxHp: 150,
  attackRange: 720,
  visionRange: 700,
  reloadSeconds: 3.2,
  damageMultiplier: 1.5,
  mobilityFactor: 2.7,
  accuracy: 0.98,
};

/**
 * Answers a new record each time, which the later steps may change without touching the tables. A
 * 2030 heavy tank gets 220 * 3 = 660 hit points and 360 * 2.2 = 792 range. The larger factors
 * belong to the type `vehicle`; artillery, rockets and aircraft grow like people, by 2.5 and 1.8.
 */
function eraStatistics(unit: UnitKind): Statistics {
  const modern = unit.era === '2030';
  const vehicle = unit.type === 'vehicle';
  const [maxHp, attackRange, reloadSeconds] = baseRow(unit);
  const people = unit.type === 'scout' ? unit.members || 1 : 1;
  return {
    maxHp: maxHp * people * (modern ? (vehicle ? 3 : 2.5) : 1),
    attackRange: attackRange * (modern ? (vehicle ? 2.2 : 1.8) : 1),
    visionRange: (VISION.get(unit.type) ?? OTHER_VISION)[modern ? 1 : 0],
    reloadSeconds: reloadSeconds * (modern && unit.type !== 'rocket' ? 0.65 : 1),
    damageMultiplier: modern ? 2 : 1,
    mobilityFactor: modern ? 1.4 : 1,
    accuracy: modern ? 0.98 : 0.72,
    pointDefenseRange: unit.type === 'artillery' ? (modern ? 480 : 260) : 0,
  };
}

function baseRow(unit: UnitKind): BaseRow {
  if (unit.type === 'vehicle') return VEHICLES.get(unit.role) ?? OTHER_VEHICLE;
  if (unit.type === 'infantry') return INFANTRY.get(unit.role) ?? OTHER_INFANTRY;
  return OTHER_TYPES.get(unit.type) ?? UNKNOWN_TYPE;
}

/**
 * Scales the record in place. Ratings are read by position, so their order in the table matters.
 */
function applyCapabilities(statistics: Statistics, unit: UnitKind): void {
  const ratings = unit.faction ? ofFaction(CAPABILITIES, unit.faction, unit.era || '1970') : undefined;
  // Leaves `aimFactor` and `resolve` off the record entirely, rather than setting them to
  // undefined.
  if (!ratings) return;
  const [vehicle, soldier, strategy, will, training] = ratings;
  const personnel = unit.type === 'infantry' || unit.type === 'scout' || unit.type === 'engineer';
  // People fight by the soldier rating, everything else by the vehicle rating.
  const power = personnel ? soldier : vehicle;
  // Hit points of people don't depend on ratings. For a heavy tank, 660 and a vehicle rating of 92
  // give 862.7, rounded to 863.
  statistics.maxHp = Math.round(statistics.maxHp * (personnel ? 1 : 0.65 + vehicle / 140));
  statistics.damageMultiplier *= 0.55 + power / 130;
  statistics.attackRange *= 0.85 + strategy / 500;
  statistics.pointDefenseRange *= 0.85 + strategy / 500;
  // Better training shortens the reload: at 60 it is unchanged, at 95 it takes 0.825 of the time.
  // Rockets keep theirs in every era.
  if (unit.type !== 'rocket') statistics.reloadSeconds *= 1.3 - training / 200;
  // The cap matters in 2030: 0.98 with training 95 would come to 1.0094, more than certainty.
  statistics.accuracy = Math.min(0.995, statistics.accuracy * (0.65 + training / 250));
  statistics.mobilityFactor *= 0.8 + strategy / 400;
  statistics.aimFactor = 1.35 - training / 180;
  statistics.resolve = 0.6 + will / 200;
}

/**
 * Reads the tables at each call, so values changed there show in the next result. It has no
 * `aimFactor` or `resolve`, whatever the faction.
 */
function laboratoryVitals(): LaboratoryVitals {
  const gun = WEAPONS.lab_cannon;
  return {
    maxHp: LABORATORY.health,
    hp: LABORATORY.health,
    alive: true,
    attackRange: gun.attackRange,
    visionRange: gun.visionRange,
    reloadSeconds: 3,
    damageMultiplier: 1,
    mobilityFactor: 0,
    accuracy: gun.armorAccuracy,
    pointDefenseRange: 0,
    exoskeleton: false,
    regeneration: LABORATORY.regeneration,
  };
}
