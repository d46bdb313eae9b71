import type { BattleState, Formation } from '../../records/battleTypes';
import { holdHere } from '../state/holdHere';
import { assignFormation } from './formationStations';

/** Lets a formation wait for its player's word, everybody where he is. */
export function standStill(s: BattleState, f: Formation): void {
  holdHere(s, f);
  f.shape = '保持';
  f.orderShape = '强盾';
  f.heldOffsets = null;
  assignFormation(s, f);
}
