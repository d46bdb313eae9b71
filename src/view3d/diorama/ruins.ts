import { Color, Mesh, type Object3D } from 'three';
import type { Base, BattleState } from '../../records/battleTypes';

/** Battle seconds of a finale after which nothing is left of the barracks, whatever its reason. */
const RUINED_AFTER = 10;

export function isRuined(base: Pick<Base, 'id'>, { finale }: Pick<BattleState, 'finale'>): boolean {
  if (finale?.baseId !== base.id) return false;
  return finale.reason === 'barracks_destroyed' || (finale.age ?? 0) >= RUINED_AFTER;
}

const SOOT = new Color('#9c8878');
const CLEAN = new Color('#ffffff');

/** Blackens what burnt. In the next battle it stands there like new. */
export function charBuilding(building: Object3D, burnt: boolean): void {
  for (const part of building.children) {
    if (part instanceof Mesh) part.material.color.copy(burnt ? SOOT : CLEAN);
  }
}
