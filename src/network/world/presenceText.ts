/*
 * Puts a player's side, name, title and coming or going into one line, with the raw faction id
 * where no label is found.
 */
import type { GameBridge } from '../gameBridge';
import type { BattlePresence } from '../wire/battlePackets';

/** Who has come, or gone. */
export function presenceText(
  factions: GameBridge['factions'],
  { faction, name, title, joined }: BattlePresence,
): string {
  const side = factions.find(({ id }) => id === faction)?.label ?? faction;
  return `${side} · ${name} · ${title || '指挥官'}${joined ? '进入战局' : '退出或断开连接'}`;
}
