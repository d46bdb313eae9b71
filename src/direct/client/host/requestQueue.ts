import type { Clock } from '../../../network/world/clock';
import { MAX_STATE } from '../../directRules';
import type { NamedTimers } from '../namedTimers';

/** What the page asks of the worker that runs its battle. */
export type Wish =
  | { type: 'start'; room: unknown; prepareOpening?: true; localFramesPlayer?: string }
  | { type: 'join'; player: string }
  | { type: 'command'; player: string; text: string }
  | { type: 'activate' };

export interface AuthorityRequest {
  wish: Wish;
  /** Bytes of a command. */
  size: number;
  /** ms. */
  expires: number;
  /** The last packet that had come when its turn came. All up to it must have left first. */
  before: number | null;
  /** Its number, once the worker has it. */
  request: number;
  started: boolean;
  /** The last packet that had come with its answer. */
  through: number | null;
}

/** Requests reach the worker one after another, players' commands at an even pace. */
export interface RequestQueue {
  add(wish: Wish, size: number, expires: number): void;
  dispatch(): void;
  current(): AuthorityRequest | null;
  /** The current one is done. */
  next(): void;
  /** Whether another command of this size finds room. */
  hasRoom(size: number): boolean;
  /** ms; of the one that expires first. */
  expires(): number;
  isEmpty(): boolean;
  commands(): number;
  bytes(): number;
  clear(): void;
}

interface Worker {
  timers: NamedTimers;
  clock: Clock;
  lastPacket(): number;
  /** Whether all packets up to this one have left the page. */
  hasLeft(packet: number): boolean;
  /** Answers the number under which it was sent. */
  post(wish: Wish): number;
}

const MOST_COMMANDS = 64;
/** ms between two commands of one player. */
const PACE = 50;

export function createRequestQueue(worker: Worker): RequestQueue {
  const { clock, timers } = worker;
  const lastCommandAt = new Map<string, number>();
  let queue: AuthorityRequest[] = [];
  let current: AuthorityRequest | null = null;
  let commands = 0;
  let bytes = 0;

  /** Whether the first in the queue may go now. What waits holds back everything behind it. */
  const isDue = (head: AuthorityRequest): boolean => {
    const { wish } = head;
    if (wish.type !== 'command') {
      head.before ??= worker.lastPacket();
      return worker.hasLeft(head.before);
    }
    const wait = (lastCommandAt.get(wish.player) ?? Number.NEGATIVE_INFINITY) + PACE - clock.now();
    if (wait > 0) timers.start('pace', wait, dispatch);
    return wait <= 0;
  };
  const dispatch = () => {
    const [head] = queue;
    if (!head || current || timers.has('pace') || !isDue(head)) return;
    queue.shift();
    current = head;
    const { wish, size } = head;
    if (wish.type === 'command') {
      commands--;
      bytes -= size;
      lastCommandAt.set(wish.player, clock.now());
    }
    head.request = worker.post(wish);
  };
  return {
    add(wish, size, expires) {
      queue.push({ wish, size, expires, before: null, request: 0, started: false, through: null });
      if (wish.type !== 'command') return;
      commands++;
      bytes += size;
    },
    dispatch,
    current: () => current,
    next() {
      current = null;
    },
    hasRoom: (size) => commands < MOST_COMMANDS && bytes + size <= MAX_STATE,
    expires: () => Math.min(current?.expires ?? Infinity, queue[0]?.expires ?? Infinity),
    isEmpty: () => !current && queue.length === 0,
    commands: () => commands,
    bytes: () => bytes,
    clear() {
      queue = [];
      current = null;
      commands = bytes = 0;
    },
  };
}
