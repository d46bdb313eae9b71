/*
 * Builds the table that sets one kind of unit side by side for the factions. A list of properties,
 * each with a label, an optional filter and a function for the value, is filtered by the first
 * faction's unit and then applied to each faction's. Values come from the unit's catalogue row,
 * from the machine's specification or from shared battle constants, and some are fixed texts. The
 * order of the list is the order of the rows.
 */
import { type MachineSpec, type PatrolSpec, spec } from '../../ai/machines/machineCatalogue';
import {
  ARTILLERY_RADIUS,
  RESEARCH_SECONDS,
  ROCKET_DURATION,
  ROCKET_RADIUS,
  ROCKET_RELOAD,
  ROCKET_ROUNDS,
} from '../../battle/state/battleTables';
import type { FactionId, MachineRole } from '../../records/battleTypes';
import type { ReferenceRow } from '../../rules/combat/unitCatalogue';
import { LABORATORY, WEAPONS } from '../../rules/combat/weaponTable';
import { type Catalogue, type ComparedRow, number, percent, WEAPON_NAMES } from './comparedValues';

type Unit = ReferenceRow;

/**
 * A label may be a function where its wording depends on the weapon; like the filter, it is asked
 * of the first faction's unit only.
 */
interface Property {
  label: string | ((unit: Unit) => string);
  /** For which units it is told; for all without it. */
  of?: (unit: Unit) => boolean;
  value: (unit: Unit) => string;
}

/**
 * Stands in each row but the name for a faction whose unit is not available in the era.
 */
const NOT_FIELDED = '未列装';
const NONE = '无';

/**
 * These filters mostly go by the type or id of a unit; only this one asks for a role, which other
 * units leave undefined.
 */
const isMachine = (unit: Unit) => unit.modernRole !== undefined;
const isSpecial = (unit: Unit) => unit.id === 'special';
const isLaboratory = (unit: Unit) => unit.type === 'laboratory';
const isLauncher = (unit: Unit) => unit.type === 'rocket';
const isArtillery = (unit: Unit) => unit.type === 'artillery';

/** What each faction's own machine fires in one turn, and how fast. */
const VOLLEYS: Partial<Record<MachineRole, string>> = {
  ball: '5枚 / 0.1秒',
  frog: '5枚标记导弹',
  moto: '2枚 / 1秒',
  helicopter: '3枚 / 1秒',
  crawler: '75发 / 15发每秒',
  shield: '25发 / 0.4秒',
};

/**
 * A machine missing here carries no charge, and its row falls back to NONE.
 */
const CHARGES: Partial<Record<MachineRole, string>> = { dog: '1包', combat_drone: '1枚' };

const GUN = WEAPONS.lab_cannon;

/** All that can be told of a unit, from top to bottom. */
const PROPERTIES: readonly Property[] = [
  { label: '生命值', value: (unit) => number(unit.maxHp) },

  { label: '弹匣装填时间', of: isSpecial, value: () => '6秒' },
  { label: '小队配备数量', of: isMachine, value: (unit) => (unit.modernRole === 'combat_drone' ? '1' : '2') },
  { label: '常态被命中倍率', of: isMachine, value: (unit) => percent(machine(unit).exposure) },
  { label: '轮巡完成后间隔', of: isMachine, value: (unit) => `${machine(unit).interval ?? 0}秒` },
  { label: '近身爆破 / 高爆弹', of: isMachine, value: (unit) => CHARGES[role(unit)] ?? NONE },
  { label: '挡板生命值', of: isSpecial, value: (unit) => `${machine(unit).shieldHp ?? NONE}` },
  { label: '标记俯身被命中', of: isSpecial, value: (unit) => (role(unit) === 'frog' ? '15%' : NONE) },
  {
    label: '巡逻速度倍率',
    of: isSpecial,
    // The two ends of a range are formatted singly and joined, so 1 and 1.2 give "1–1.2". Without
    // a patrol the cell stays empty.
    value: (unit) => (machine(unit).patrol ?? []).map(number).join('–'),
  },
  { label: '每轮武器 / 间隔', of: isSpecial, value: (unit) => VOLLEYS[role(unit)] ?? NONE },

  { label: '主武器', value: ({ weapon }) => (weapon ? (WEAPON_NAMES[weapon] ?? NONE) : NONE) },

  { label: '机炮数量', of: isLaboratory, value: () => '1' },
  {
    label: '装甲有效命中数',
    of: isLaboratory,
    // Hits needed against heavy tanks, medium tanks and other armour, in the order that unitNote
    // explains.
    value: () => [GUN.armorHits.heavy, GUN.armorHits.tank, GUN.armorHits.other].map(number).join(' / '),
  },
  { label: '生命恢复 / 秒', of: isLaboratory, value: (unit) => number(unit.regeneration ?? 0) },
  { label: '人员命中', of: isLaboratory, value: () => `${GUN.personnelShotCycle}发随机1次` },
  { label: '对人员盲区', of: isLaboratory, value: () => number(GUN.personnelBlindRange) },
  { label: '每台机炮射速', of: isLaboratory, value: () => '2秒5发' },
  { label: '每台弹匣 / 换弹', of: isLaboratory, value: () => '25发 / 3秒' },
  { label: '坦克炮减伤', of: isLaboratory, value: () => percent(LABORATORY.tankResistance) },
  { label: '完全免疫', of: isLaboratory, value: () => '火炮/火箭/枪/雷' },
  { label: '近身爆破伤害', of: isLaboratory, value: () => number(WEAPONS.demolition.damage) },

  { label: '单发基础伤害', of: (unit) => !isLaboratory(unit), value: (unit) => number(unit.damage) },
  { label: '攻击距离', value: (unit) => (unit.weapon ? number(unit.attackRange) : '无攻击') },
  { label: '视野距离', value: (unit) => number(unit.visionRange) },
  { label: '基础装填（秒）', value: (unit) => (unit.weapon ? number(unit.reloadSeconds) : '—') },
  { label: '基础命中参数', value: (unit) => (aims(unit) ? percent(unit.accuracy) : '—') },
  { label: '机动倍率', value: (unit) => `${number(unit.mobilityFactor)}×` },
  { label: '伤害倍率', value: (unit) => `${number(unit.damageMultiplier)}×` },
  { label: radiusLabel, value: (unit) => number(unit.blastRadius) },
  { label: '友军伤害', value: (unit) => (unit.friendlyFire ? '全额' : NONE) },
  { label: '近防距离', value: (unit) => number(unit.pointDefenseRange) },
  { label: '机械外骨骼', value: (unit) => (unit.exoskeleton ? '配备' : NONE) },

  {
    label: '齐射发数 / 持续秒数',
    of: isLauncher,
    // These launcher figures are constants of the battle, the same for each faction, and are not
    // read from the unit.
    value: () => `${number(ROCKET_ROUNDS)} / ${number(ROCKET_DURATION)}`,
  },
  { label: '齐射后装填（秒）', of: isLauncher, value: () => number(ROCKET_RELOAD) },
  { label: '选区半径', of: isLauncher, value: () => number(ROCKET_RADIUS) },
  { label: '选区半径', of: isArtillery, value: () => number(ARTILLERY_RADIUS) },
];

/** One kind of unit as each faction fields it. What is told of it, the first faction's decides. */
export function unitRows(catalogues: readonly Catalogue[], id: string): ComparedRow[] {
  // Keeps the order of the catalogues, on which the columns of the table rely.
  const units = catalogues.map((catalogue) => {
    const unit = catalogue.find((row) => row.id === id);
    // An id that one catalogue lacks stops the whole comparison, so callers must pass one that
    // they all contain.
    if (!unit) throw new Error(`The catalogue has no unit "${id}"`);
    return unit;
  });
  const [first] = units;
  // The filters never see the other factions' units. If those differed in kind, they would still
  // get the rows chosen for the first.
  const told = PROPERTIES.filter(({ of }) => !of || of(first));
  return [
    { label: '单位', values: units.map(({ label }) => label) },
    ...told.map(({ label, value }) => ({
      label: typeof label === 'string' ? label : label(first),
      values: units.map((unit) => (unit.available ? value(unit) : NOT_FIELDED)),
    })),
  ];
}

/**
 * Laboratories have a note of their own. Its 16/13/11 are written out, not worked out from
 * armorHits, so the two must be changed together; the seconds of research and reload do follow
 * their constants.
 */
export function unitNote(id: string): string {
  return id === 'laboratory'
    ? '装甲命中数依次为重坦/中坦/装甲；实际击毁需向上取整为16/13/11发。对人员16发中随机1发命中即击杀，' +
        `70内不射击。研究${RESEARCH_SECONDS}秒，摧毁暂停、修复延续。`
    : '距离为地图单位；侦察兵为单人狙击手。火炮/火箭炮不能伤害研究所；火箭炮' +
        `${ROCKET_RELOAD}秒装满，可按已装填发数发射。`;
}

/**
 * For a weapon that hits a single target the radius only decides what counts as hit, so the row is
 * named differently.
 */
function radiusLabel({ weapon }: Unit): string {
  return weapon && WEAPONS[weapon].singleTarget ? '单目标判定半径' : '作用半径';
}

/** Guns and launchers that fire at an area hit by other rules. */
function aims(unit: Unit): boolean {
  // False for unarmed units as well; their accuracy is shown as a dash, like that of artillery and
  // launchers.
  return unit.weapon !== null && !isArtillery(unit) && !isLauncher(unit);
}

/**
 * The cast does not check anything. It is meant for rows filtered by isMachine or isSpecial, whose
 * units are expected to have a role.
 */
function role({ modernRole }: Unit): MachineRole {
  return modernRole as MachineRole;
}

/** Drones patrol on no route of their own. */
function machine(unit: Unit): MachineSpec & Partial<Pick<PatrolSpec, 'interval' | 'patrol'>> {
  // Both patrol fields are optional in the type, so callers supply their own substitute: an
  // interval of 0 seconds or an empty range.
  return spec({ modernRole: role(unit), faction: unit.faction as FactionId });
}
