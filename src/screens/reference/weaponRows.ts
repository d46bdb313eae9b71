/*
 * Builds the weapon rows of a comparison table, with one value per catalogue in the order given.
 * Radius and friendly fire come straight from the weapon table and are the same in each column,
 * while damage is worked out per catalogue from the table value and the multiplier of a unit that
 * carries the weapon. weaponNote puts into words the rules that the rows can't show.
 */
import type { Era, WeaponKind } from '../../records/battleTypes';
import type { ReferenceRow } from '../../rules/combat/unitCatalogue';
import { WEAPONS } from '../../rules/combat/weaponTable';
import { type Catalogue, type ComparedRow, number, percent, WEAPON_NAMES } from './comparedValues';

/** Rows that each weapon takes up. */
export const ROWS_PER_WEAPON = 3;

/** Who carries the weapon. */
const BEARERS: Readonly<Record<WeaponKind, string>> = {
  direct: 'rifle',
  vehicle_mg: 'ifv',
  sniper: 'scout',
  defense_cannon: 'artillery',
  cannon: 'tank',
  antitank: 'antitank',
  demolition: 'tank',
  grenade: 'rifle',
  artillery: 'artillery',
  rocket: 'rocket',
  ambush: 'rifle',
  lab_cannon: 'tank',
  machine_sniper: 'dog',
  crawler_round: 'special',
  sticky: 'special',
  micro_missile: 'special',
  small_missile: 'special',
  drone_bomb: 'combat_drone',
};

/** The factions' own machines load these with charges of their own. */
const SPECIAL_ROUNDS = new Set<WeaponKind>(['sticky', 'micro_missile', 'small_missile', 'crawler_round']);

/** These do the same damage in everybody's hands. */
const FIXED_DAMAGE = new Set<WeaponKind>([...SPECIAL_ROUNDS, 'demolition', 'drone_bomb']);

/** Damage, radius and friendly fire of every weapon, for each faction. */
export function weaponRows(catalogues: readonly Catalogue[], era: Era): ComparedRow[] {
  const weapons = Object.keys(WEAPONS) as WeaponKind[];
  return weapons.flatMap((weapon) => {
    const { radius, singleTarget, friendlyFire } = WEAPONS[weapon];
    const name = WEAPON_NAMES[weapon] ?? '研究所机炮';
    const same = (value: string) => catalogues.map(() => value);
    // In the 2030 era these two reach half as far again: a table radius of 40 would give 60.
    const wide = era === '2030' && (weapon === 'artillery' || weapon === 'rocket');
    // The number of rows returned here has to agree with ROWS_PER_WEAPON.
    return [
      damageRow(catalogues, era, weapon, name),
      {
        label: `${name} · ${singleTarget ? '判定半径' : '作用半径'}`,
        values: same(number(radius * (wide ? 1.5 : 1))),
      },
      { label: `${name} · 友军伤害`, values: same(friendlyFire ? '全额' : '无') },
    ];
  });
}

export function weaponNote(): string {
  const { armorAccuracy, personnelShotCycle, personnelBlindRange } = WEAPONS.lab_cannon;
  return (
    `机炮按有效命中次数击毁装甲，装甲命中率${percent(armorAccuracy)}；人员每${personnelShotCycle}发随机命中1次，` +
    `${personnelBlindRange}内不攻击人员及机器狗；无人机没有近距盲区。` +
    '大狙与同阵营2030反坦克弹等伤害。爆破及特色炸弹不乘阵营倍率。'
  );
}

function damageRow(
  catalogues: readonly Catalogue[],
  era: Era,
  weapon: WeaponKind,
  name: string,
): ComparedRow {
  // This weapon is measured in hits needed to destroy armour, so no multiplier applies and the
  // columns share one text.
  if (weapon === 'lab_cannon') {
    const { heavy, tank, other } = WEAPONS.lab_cannon.armorHits;
    const hits = `重${number(heavy)}/中${number(tank)}/装${number(other)}发`;
    return { label: `${name} · 击毁命中数`, values: catalogues.map(() => hits) };
  }
  return {
    label: `${name} · 基础伤害`,
    values: catalogues.map((catalogue) => number(damage(catalogue, era, weapon))),
  };
}

function damage(catalogue: Catalogue, era: Era, weapon: WeaponKind): number {
  if (era === '2030' && SPECIAL_ROUNDS.has(weapon)) {
    const special = catalogue.find(({ id }) => id === 'special');
    // Only a catalogue whose special unit carries this very weapon shows that unit's damage. The
    // others fall through to the table value with a multiplier of 1, because FIXED_DAMAGE includes
    // these rounds.
    if (special?.weapon === weapon) return special.damage;
  }
  const multiplier = FIXED_DAMAGE.has(weapon) ? 1 : bearer(catalogue, weapon).damageMultiplier;
  return WEAPONS[weapon].damage * multiplier;
}

/** An era may lack those who usually carry it. */
function bearer(catalogue: Catalogue, weapon: WeaponKind): ReferenceRow {
  // Tries the usual bearer, then the first row armed with this weapon, then simply the first row.
  // A catalogue must therefore hold at least one row.
  return (
    catalogue.find(({ id }) => id === BEARERS[weapon]) ??
    catalogue.find((row) => row.weapon === weapon) ??
    catalogue[0]
  );
}
