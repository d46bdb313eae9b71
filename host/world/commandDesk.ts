import type { BattleSession, SeatCommand } from '../../src/direct/authority/session';
import { fieldsOf, isWhole } from '../../src/rules/outsideRecord';
import { isForPlayers } from '../../src/rules/reasonOf';
import { readJson } from '../route';
import type { WorldPacket } from './seatLine';

/** Takes the commands of the players of a battle, each once. */
export interface CommandDesk {
  /** The number of the player's last command, also of one that was refused: his page goes on from it. */
  lastSequence(player: string): number;
  /** `text`: a message of his page. */
  take(player: string, text: string, reply: (packet: WorldPacket) => void): void;
}

/**
 * A refusal reaches its sender as a notice, and its command counts as taken: otherwise his page would send it again
 * after every lost connection. The battle gives no number to what it throws out, so it is told numbers of its own.
 */
export function openCommandDesk(battle: BattleSession): CommandDesk {
  const taken = new Map<string, number>();
  const lastSequence = (player: string) => taken.get(player) ?? 0;
  return {
    lastSequence,
    take(player, text, reply) {
      const command = commandOf(text);
      if (!command) return;
      if (command.type === 'battle.ping') {
        reply({ type: 'battle.pong', at: command.at });
        return;
      }
      const { sequence } = command;
      if (!isWhole(sequence, 1)) return;
      const isNew = sequence > lastSequence(player);
      if (isNew) taken.set(player, sequence);
      reply({ type: 'battle.ack', sequence });
      // One that was under way when the battle ended has nothing left to do.
      if (!isNew || battle.getResult()) return;
      const refusal = carryOut(battle, player, command);
      if (refusal) reply({ type: 'battle.notice', message: refusal });
    },
  };
}

/** Answers what the player should read when it can't be done. */
function carryOut(battle: BattleSession, player: string, command: SeatCommand): string | null {
  // Every page offers it, and no shared battle knows it.
  if (command.command === 'reinforce') return '联机战局不能重新分配兵力';
  try {
    battle.onCommand(player, { ...command, sequence: battle.lastSequence(player) + 1 });
    return null;
  } catch (error) {
    return reasonOf(error);
  }
}

function commandOf(text: string): SeatCommand | null {
  const command = fieldsOf(readJson(text));
  return typeof command.type === 'string' ? (command as SeatCommand) : null;
}

/** What a battle says in English is meant for those who build pages. */
function reasonOf(error: unknown): string {
  const isRefusal = error instanceof Error && error.constructor === Error;
  if (!isRefusal) console.error(error);
  return isRefusal && isForPlayers(error.message) ? error.message : '指令未被接受';
}
