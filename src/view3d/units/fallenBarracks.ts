import type { Visible } from '../../page/handles/visible';
import type { BattleState } from '../../records/battleTypes';
import { explosion } from './blasts';
import type { Units } from './units';

/** Where it goes up, one place after the other: from its middle, and so many seconds after its fall. */
const BLASTS = [
  [-20, -12, 0],
  [30, 20, 0.25],
  [-38, 22, 0.7],
  [12, -24, 1.2],
  [-14, 16, 2.6],
  [34, -8, 4.1],
  [-28, -10, 5.5],
] as const;

/** A barracks that was shot down blows up with all that it held. */
export function drawFallenBarracks(units: Units, s: BattleState, observed: Visible): void {
  const { finale } = s;
  if (finale?.reason !== 'barracks_destroyed' || s.phase !== 'running') return;
  const base = s.bases.find(({ id }) => id === finale.baseId);
  if (!base) return;
  for (const [id, [x, y, delay]] of BLASTS.entries()) {
    const position = { x: base.x + x, y: base.y + y };
    const blast = { id: id + 1, position, time: finale.start + delay, kind: 'demolition' } as const;
    explosion(units, blast, s.elapsed, observed);
  }
}
