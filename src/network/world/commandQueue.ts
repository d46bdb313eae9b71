import type { Packet } from '../../records/orderPackets';
import type { Alarm, Clock } from './clock';

/** What carries the commands to the battle. */
export interface CommandLine {
  isOpen(): boolean;
  /** Bytes that it still holds. */
  buffered(): number;
  write(command: Packet): void;
}

/**
 * The player's commands on their way: numbered, one every 50 ms, and kept until the battle confirms them. After a lost
 * connection the battle says how far it has come, and the rest leaves once more.
 */
export interface CommandQueue {
  isFull(): boolean;
  /** Commands that haven't left, those that the battle hasn't confirmed, and the number of the last one. */
  counts(): { queued: number; pending: number; sequence: number };
  /** So many commands wait for a word of the battle after a lost connection. */
  carried(): number;
  send(command: Packet): void;
  confirm(sequence: unknown): void;
  /** A new connection is being made. Without `sameBattle` nothing is left to say. */
  reconnect(sameBattle: boolean): void;
  /** The battle has all commands up to this one. */
  resume(lastSequence: number): void;
  /** Nothing leaves until the battle has said where to go on. */
  hold(): void;
  forget(): void;
}

const MOST_UNCONFIRMED = 64;
/** ms between two commands. */
const PACE = 50;
/** More bytes than this in the line, and it gets nothing new. */
export const CROWDED = 32_768;

export function createCommandQueue(line: CommandLine, clock: Clock): CommandQueue {
  /** By number, in their order. */
  const unconfirmed = new Map<number, Packet>();
  /** Of the connections before, until the battle has said which of them it knows. */
  let carried = new Map<number, Packet>();
  let waiting: Packet[] = [];
  let sequence = 0;
  let lastSentAt = Number.NEGATIVE_INFINITY;
  let pause: Alarm | null = null;

  const enqueue = (command: Packet) => {
    sequence++;
    const numbered = { ...command, sequence };
    unconfirmed.set(sequence, numbered);
    waiting.push(numbered);
  };
  const flush = () => {
    pause?.stop();
    pause = null;
    if (!line.isOpen() || waiting.length === 0) return;
    const wait = Math.max(0, PACE - (clock.now() - lastSentAt));
    if (wait === 0 && line.buffered() <= CROWDED) {
      const [next] = waiting.splice(0, 1);
      lastSentAt = clock.now();
      line.write(next);
    }
    if (waiting.length > 0) pause = clock.after(Math.max(PACE, wait), flush);
  };
  const hold = () => {
    pause?.stop();
    pause = null;
    waiting = [];
  };
  return {
    isFull: () => unconfirmed.size >= MOST_UNCONFIRMED,
    counts: () => ({ queued: waiting.length, pending: unconfirmed.size, sequence }),
    carried: () => carried.size,
    send(command) {
      enqueue(command);
      flush();
    },
    confirm(number) {
      if (typeof number === 'number') unconfirmed.delete(number);
    },
    reconnect(sameBattle) {
      const kept = sameBattle ? new Map([...carried, ...unconfirmed]) : new Map<number, Packet>();
      carried = new Map([...kept].sort(([a], [b]) => a - b));
      unconfirmed.clear();
      hold();
    },
    resume(lastSequence) {
      const left = [...carried].filter(([number]) => Number.isSafeInteger(number) && number > lastSequence);
      carried = new Map();
      sequence = lastSequence;
      lastSentAt = Number.NEGATIVE_INFINITY;
      for (const [, command] of left) enqueue(command);
      flush();
    },
    hold,
    forget() {
      hold();
      unconfirmed.clear();
      carried.clear();
    },
  };
}
