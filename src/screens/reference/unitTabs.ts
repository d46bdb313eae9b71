/*
 * Turns a list of units into tabs in the same order: the icon follows from the unit's type, the
 * caption from its label, apart from the 'special' unit and types that factions name differently.
 */
import type { ActorType } from '../../records/battleTypes';
import { UNIT_TYPES, type UnitType } from '../../rules/combat/unitCatalogue';

export interface UnitTab {
  id: string;
  icon: string;
  caption: string;
}

const ICONS: Readonly<Record<ActorType | 'laboratory', string>> = {
  vehicle: 'truck',
  infantry: 'person-standing',
  scout: 'binoculars',
  engineer: 'wrench',
  artillery: 'crosshair',
  rocket: 'rocket',
  aircraft: 'plane',
  robot: 'cpu',
  drone: 'radar',
  laboratory: 'flask-conical',
};

/** Each faction gives its vehicles and guns names of its own; the tab stands for all of them. */
const NAMED_BY_FACTION = new Set<string>(['vehicle', 'artillery', 'rocket']);

export function unitTabs(units: readonly UnitType[]): UnitTab[] {
  return units.map((unit) => ({ id: unit.id, icon: ICONS[unit.type], caption: caption(unit) }));
}

function caption({ id, type, label }: UnitType): string {
  if (id === 'special') return '阵营特色装备';
  // Looks up the shared label in UNIT_TYPES by id; an id that is absent there keeps the unit's own
  // label.
  const common = NAMED_BY_FACTION.has(type) ? UNIT_TYPES.find((unit) => unit.id === id) : undefined;
  return common?.label ?? label;
}
