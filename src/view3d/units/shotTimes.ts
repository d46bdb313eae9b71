import { renderOptions } from '../../page/renderOptions';
import type { BattleState } from '../../records/battleTypes';
import type { Units } from './units';

/** A shot is forgotten after so many seconds. */
const REMEMBERED = 0.5;

/** When everybody last fired, for the recoil of the miniatures; figures of blocks have none. */
export function rememberShots({ lowFireTimes }: Units, { events, elapsed }: BattleState): void {
  if (renderOptions().detail !== 'low') return;
  for (const event of events) {
    if (event.type !== 'weapon_fired' || elapsed - event.time >= REMEMBERED) continue;
    const { kind } = event;
    if (kind !== 'vehicle_mg' && kind !== 'drone_bomb' && kind !== 'demolition') {
      lowFireTimes.set(event.unitId, event.time);
    }
  }
  for (const [id, time] of lowFireTimes) if (elapsed - time > REMEMBERED) lowFireTimes.delete(id);
}
