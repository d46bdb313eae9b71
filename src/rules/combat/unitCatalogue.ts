/*
 * Builds the list in which players look up units: one flat row per unit, with name, statistics,
 * weapon and damage for a faction and era. `reference` makes rows from UNIT_TYPES and, for 2030,
 * puts machine rows in place of soldiers, robots and drones. Both kinds of row start from `vitals`
 * and end with `armament`, which is spread last because it replaces the damage multiplier. The
 * machine tables come in as an argument, and their `configure` changes a row that is built here.
 */
import type { ActorType, InfantryRole, VehicleRole, WeaponKind } from '../../records/battleTypes';
import { directWeapon } from './combatDamage';
import { equipmentName } from './factionTables';
import { type LaboratoryVitals, type UnitVitals, vitals } from './unitVitals';
import { WEAPONS } from './weaponTable';

export interface UnitType {
  id: string;
  type: ActorType | 'laboratory';
  role?: VehicleRole | InfantryRole;
  label: string;
  /**
   * Multiplies the hit points of a scout team; a missing number counts as one.
   */
  members?: number;
  /**
   * In 1970 the unit is still listed, but as unavailable.
   */
  modernOnly?: boolean;
}

/** The units that players can look up. */
export const UNIT_TYPES: UnitType[] = [
  { id: 'heavy', type: 'vehicle', role: 'heavy', label: '重型坦克' },
  { id: 'tank', type: 'vehicle', role: 'tank', label: '坦克' },
  { id: 'ifv', type: 'vehicle', role: 'ifv', label: '步兵战车' },
  { id: 'antitank_vehicle', type: 'vehicle', role: 'antitank_vehicle', label: '反坦克战车' },
  { id: 'rifle', type: 'infantry', role: 'rifle', label: '步枪兵' },
  { id: 'machinegun', type: 'infantry', role: 'machinegun', label: '机枪兵' },
  { id: 'antitank', type: 'infantry', role: 'antitank', label: '反坦克步兵' },
  { id: 'field_engineer', type: 'infantry', role: 'field_engineer', label: '随队工兵' },
  { id: 'scout', type: 'scout', label: '侦察狙击手', members: 1 },
  { id: 'engineer', type: 'engineer', label: '研究所工程师' },
  { id: 'artillery', type: 'artillery', label: '火炮' },
  { id: 'rocket', type: 'rocket', label: '火箭炮' },
  { id: 'aircraft', type: 'aircraft', label: '运输机' },
  { id: 'robot', type: 'robot', label: '机器狗', modernOnly: true },
  { id: 'drone', type: 'drone', label: '无人机', modernOnly: true },
  { id: 'laboratory', type: 'laboratory', label: '研究所' },
];

interface MachineSpec {
  /**
   * Chooses the weapon through MACHINE_WEAPONS.
   */
  role: string;
  label: string;
  /**
   * Shown as it stands, instead of the weapon's damage times the multiplier.
   */
  damage?: number;
  /** Lowest and highest speed factor on patrol. */
  patrol?: readonly number[];
}

/** What the catalogue needs of the 2030 machines. */
export interface MachineTables {
  SPECIAL: Record<string, MachineSpec>;
  DOG: MachineSpec;
  DRONE: MachineSpec;
  /** Turns a 2030 soldier into the machine of its place behind a vehicle. */
  configure(soldier: object, slot: number, tankMobility: number): void;
}

/**
 * Leaves out what a laboratory doesn't have, so that both results of `vitals` fit. This concerns
 * the type alone: the rows of other units still carry these fields.
 */
type Statistics = Omit<UnitVitals, 'aimHeading' | 'targetId' | 'initialMembers'> &
  Partial<Pick<LaboratoryVitals, 'regeneration'>>;

interface UnarmedRow extends UnitType, Statistics {
  faction: string;
  era: string;
  available: boolean;
}

/** One kind of unit as a faction fields it in an era. */
export interface ReferenceRow extends UnarmedRow {
  weapon: WeaponKind | null;
  /**
   * The multiplier is already in it. Unarmed units show 0, and so does the laboratory, whose
   * cannon has a table damage of 0.
   */
  damage: number;
  blastRadius: number;
  friendlyFire: boolean;
  modernRole?: string;
  /**
   * Missing on ordinary units, null on a machine that has no patrol.
   */
  patrolSpeedMultiplier?: number[] | null;
  patrolMobilityRange?: number[];
}

/** The catalogue of a faction and era; machines take the soldiers' place in 2030. The laboratory is last. */
export function reference(faction: string, era: string, machines: MachineTables): ReferenceRow[] {
  if (era !== '2030') return UNIT_TYPES.map((unit) => unitRow(unit, faction, era));
  const rows = UNIT_TYPES.filter((unit) => !REPLACED_BY_MACHINES.has(unit.type));
  const catalogue = rows.map((unit) => unitRow(unit, faction, era));
  // Inserts before the last row, so the laboratory has to stay the last entry of UNIT_TYPES and
  // must not be filtered out.
  catalogue.splice(-1, 0, ...machineRows(faction, machines));
  return catalogue;
}

const REPLACED_BY_MACHINES = new Set<string>(['infantry', 'robot', 'drone']);

function unitRow(unit: UnitType, faction: string, era: string): ReferenceRow {
  // The label comes after the spread unit, because it replaces the general name with the faction's
  // own.
  const row: UnarmedRow = {
    ...unit,
    label: equipmentName(faction, era, unit),
    faction,
    era,
    available: !unit.modernOnly || era === '2030',
    ...vitals({ ...unit, faction, era }),
  };
  // The 2030 scout is shown as a drone. This has to follow `vitals`, since the fixed mobility of
  // 1.5 replaces the one scaled by the faction's ratings.
  if (unit.type === 'scout' && era === '2030') {
    Object.assign(row, { label: '侦察无人机', flying: true, mobilityFactor: 1.5 });
  }
  return { ...row, ...armament(row, unitWeapon(unit)) };
}

function machineRows(faction: string, machines: MachineTables): ReferenceRow[] {
  const rows = [
    machineRow('combat_drone', 0, machines.DRONE, faction, machines),
    machineRow('dog', 1, machines.DOG, faction, machines),
  ];
  // An unknown faction has no machine of its own.
  const special = Object.hasOwn(machines.SPECIAL, faction) ? machines.SPECIAL[faction] : undefined;
  if (special) rows.push(machineRow('special', 3, special, faction, machines));
  return rows;
}

/**
 * Starts from a 2030 antitank soldier and lets `configure` turn it into the machine. The row keeps
 * the soldier's type and role; the machine's role goes into `modernRole`.
 */
function machineRow(
  id: string,
  slot: number,
  spec: MachineSpec,
  faction: string,
  machines: MachineTables,
): ReferenceRow {
  const soldier = { type: 'infantry', role: 'antitank', faction, era: '2030' } as const;
  const tank = vitals({ type: 'vehicle', role: 'tank', faction, era: '2030' });
  const row = { id, slot, ...soldier, available: true, ...vitals(soldier), label: spec.label };
  // Works on the row in place and returns nothing. It must run before the patrol range and the
  // armament are worked out, as both read values that it may set.
  machines.configure(row, slot, tank.mobilityFactor);
  return {
    ...row,
    modernRole: spec.role,
    patrolSpeedMultiplier: spec.patrol ? [...spec.patrol] : null,
    patrolMobilityRange: (spec.patrol ?? []).map((factor) => factor * row.mobilityFactor),
    ...armament(row, MACHINE_WEAPONS.get(spec.role) ?? 'machine_sniper', spec.damage),
  };
}

/**
 * Roles that aren't listed, such as `dog` and `combat_drone`, get the `machine_sniper`.
 */
const MACHINE_WEAPONS = new Map<string, WeaponKind>([
  ['ball', 'sticky'],
  ['frog', 'micro_missile'],
  ['moto', 'antitank'],
  ['helicopter', 'small_missile'],
  ['crawler', 'crawler_round'],
  ['shield', 'lab_cannon'],
]);

function unitWeapon(unit: UnitType): WeaponKind | null {
  if (unit.type === 'aircraft' || unit.type === 'engineer') return null;
  if (unit.type === 'laboratory') return 'lab_cannon';
  // These two types are also the names of their weapons.
  if (unit.type === 'artillery' || unit.type === 'rocket') return unit.type;
  return directWeapon(unit);
}

/** Weapons whose damage doesn't grow with the unit that fires them. */
const FIXED_DAMAGE = new Set<WeaponKind | null>([
  'sticky',
  'micro_missile',
  'small_missile',
  'drone_bomb',
  'crawler_round',
]);

/**
 * Answers the multiplier along with the damage, so that spreading the result over a row keeps the
 * two in step. For example, a 2030 artillery piece with multiplier 2 shows damage 60 * 2 = 120 and
 * radius 48 * 1.5 = 72.
 */
function armament(
  row: { era: string; damageMultiplier: number },
  weapon: WeaponKind | null,
  ownDamage?: number,
) {
  const damageMultiplier = FIXED_DAMAGE.has(weapon) ? 1 : row.damageMultiplier;
  if (!weapon) return { damageMultiplier, weapon, damage: 0, blastRadius: 0, friendlyFire: false };
  const { damage, radius, friendlyFire } = WEAPONS[weapon];
  // The radius grows by half in 2030 for these two weapons alone.
  const wide = row.era === '2030' && (weapon === 'artillery' || weapon === 'rocket');
  return {
    damageMultiplier,
    weapon,
    damage: ownDamage ?? damage * damageMultiplier,
    blastRadius: radius * (wide ? 1.5 : 1),
    friendlyFire,
  };
}
