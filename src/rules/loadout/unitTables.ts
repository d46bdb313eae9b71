import type { Era, FactionId, InfantryRole, VehicleRole } from '../../records/battleTypes';

/** What a place of the 2030 infantry can hold. */
export type MachineChoice = 'combat_drone' | 'dog' | 'special';
export type RosterRole = VehicleRole | InfantryRole | MachineChoice;
export type Accessory = 'none' | 'ears' | 'pennant' | 'antenna';
export type PaintPattern =
  | 'camo'
  | 'stripe'
  | 'digital'
  | 'solid'
  | 'spots'
  | 'speckle'
  | 'puzzle1'
  | 'puzzle2'
  | 'puzzle3'
  | 'geometry'
  | 'horizontal'
  | 'vertical'
  | 'trefoil'
  | 'cinquefoil';

export const factions: readonly FactionId[] = ['china', 'usa', 'soviet', 'europe', 'middle_east', 'india'];

export const armor: Readonly<Record<VehicleRole, string>> = {
  heavy: '重型坦克',
  tank: '坦克',
  ifv: '步兵战车',
  antitank_vehicle: '反坦克战车',
  recon_vehicle: '侦察车',
};

export const infantry: Readonly<Record<InfantryRole, string>> = {
  rifle: '步枪兵',
  machinegun: '机枪兵',
  antitank: '反坦克步兵',
  field_engineer: '随队工兵',
};

export const modern: Readonly<Record<MachineChoice, string>> = {
  combat_drone: '战斗无人机',
  dog: '机器狗',
  special: '特种单位',
};

export const patterns: Readonly<Record<PaintPattern, string>> = {
  camo: '迷彩',
  stripe: '条纹',
  digital: '数码',
  solid: '纯色',
  spots: '大斑点',
  speckle: '小斑点',
  puzzle1: '拼图块1',
  puzzle2: '拼图块2',
  puzzle3: '拼图块3',
  geometry: '几何线条',
  horizontal: '粗横条纹',
  vertical: '粗竖条纹',
  trefoil: '三叶',
  cinquefoil: '五叶',
};

export const accessories: Readonly<Record<Accessory, string>> = {
  none: '无',
  ears: '兔子耳朵',
  pennant: '短旗',
  antenna: '双天线',
};

/** In coins: a faction preset, the personal paint, each further paint slot, a tactic slot. */
export const prices = { personalFaction: 100, personalPaint: 100, customPaint: 100, tacticalSlot: 100 };

const eraRoles: Readonly<Record<Era, Readonly<Record<string, string>>>> = {
  '1970': { ...armor, ...infantry },
  '2030': { ...armor, ...modern },
};

/** One of a player's five factions of his own: an icon, and whose units fill each role. */
export interface FactionPreset {
  icon: string | null;
  choices: Record<Era, Partial<Record<RosterRole, FactionId>>>;
}

/** The roles that a faction preset fills in an era, with their labels. */
export function factionRoles(era: Era): Readonly<Record<string, string>> {
  return eraRoles[era];
}

/** What unlocks a faction preset, 0 to 4; a player without a chosen preset (-1) needs the key of the first. */
export function factionKey(index: number): string {
  return index > 0 ? `personalFaction:${index}` : 'personalFaction';
}

/** What names the roster of one regiment in one era. */
export function rosterKey(regiment: number, era: Era): string {
  return `${regiment}:${era}`;
}
