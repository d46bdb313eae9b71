import type { BattleState } from '../../records/battleTypes';
import { add } from './addPart';
import type { Units } from './units';

/** The charges that the winners lay at the corners of the lost barracks blink until they go off. */
export function drawFinaleCharges(units: Units, { finale, bases, elapsed }: BattleState): void {
  if (!finale?.performers) return;
  const age = elapsed - finale.start;
  const base = bases.find(({ id }) => id === finale.baseId);
  if (!base || age <= 2.5 || age >= 5) return;
  const blink = 0.4 + 0.4 * Math.sin(8 * age);
  for (const { planted, corner } of finale.performers) {
    if (!planted) continue;
    const x = base.x + (corner % 2 === 1 ? 60 : -60);
    const y = base.y + (corner < 2 ? -50 : 50);
    const ground = units.T.heightAt(x, y);
    add(units, 'detail', x, y, ground + 4, 8, 5, 4, 0, '#342628');
    add(units, 'flash', x, y, ground + 7, 2, 2, 2, 0, '#ff4221', blink);
  }
}
