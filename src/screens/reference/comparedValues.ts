import type { WeaponKind } from '../../records/battleTypes';
import type { ReferenceRow } from '../../rules/combat/unitCatalogue';

/** One property with its value for each faction, in the factions' order. */
export interface ComparedRow {
  label: string;
  values: string[];
}

/** What one faction fields in an era. */
export type Catalogue = readonly ReferenceRow[];

export const WEAPON_NAMES: Readonly<Record<WeaponKind, string>> = {
  direct: '枪弹',
  vehicle_mg: '车载机枪',
  sniper: '狙击枪',
  defense_cannon: '近防反坦克炮',
  cannon: '战车炮',
  antitank: '反坦克弹',
  demolition: '爆破炸弹',
  grenade: '手雷',
  artillery: '火炮炮弹',
  rocket: '火箭弹',
  ambush: '伏击火力',
  lab_cannon: '穿甲机炮',
  machine_sniper: '穿甲大狙',
  crawler_round: '近防穿甲弹',
  sticky: '粘性炸弹',
  micro_missile: '微型导弹',
  small_missile: '小型对地导弹',
  drone_bomb: '高爆投弹',
};

/** At most two decimals, and none that say nothing. */
export function number(value: number): string {
  return `${Number(value.toFixed(2))}`;
}

export function percent(share: number): string {
  return `${number(share * 100)}%`;
}
