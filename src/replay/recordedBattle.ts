import { battleUnder } from '../battle/state/battleView';
import type { BattleState } from '../records/battleTypes';

/**
 * The battle that a record belongs to, as recordings count them. An order reaches the recorder with a view
 * of its battle. Nothing for the battle below a local drill: the page shows, samples and ends the drill's
 * own record.
 */
export function recordedBattle(record: BattleState): BattleState | null {
  const s = battleUnder(record);
  return s.networkRoster && !s.network ? null : s;
}
