/*
 * Runs the command queue against a fake line and a clock moved by hand, so that pacing, crowding
 * and renumbering can be checked to the millisecond. The tests send orders, let time pass and
 * compare `sent`, which holds the moment and the number of what the line was given. Clock, line
 * and queue are made anew before each test, so numbers begin at 1 and times at 0.
 */
import { beforeEach, expect, test } from 'vitest';
import type { Packet } from '../../records/orderPackets';
import { type CommandQueue, createCommandQueue } from './commandQueue';
import { handClock } from './testing/handClock';

const order = { type: 'battle.order' };

let clock: ReturnType<typeof handClock>;
let queue: CommandQueue;
let line: { open: boolean; buffered: number };
/** What left, and when. */
let sent: [at: number, sequence: unknown][];

beforeEach(() => {
  clock = handClock();
  const started = clock.now();
  line = { open: true, buffered: 0 };
  sent = [];
  queue = createCommandQueue(
    {
      isOpen: () => line.open,
      buffered: () => line.buffered,
      write: ({ sequence }: Packet) => sent.push([clock.now() - started, sequence]),
    },
    clock,
  );
  queue.resume(0);
});

const send = (count: number) => {
  for (let i = 0; i < count; i++) queue.send(order);
};
const numbers = () => sent.map(([, sequence]) => sequence);

test('commands of one moment leave in their order, 50 ms apart', () => {
  send(3);
  clock.pass(1000);
  expect(sent).toEqual([
    [0, 1],
    [50, 2],
    [100, 3],
  ]);
});

test('a crowded line gets the next command as soon as it has room', () => {
  // One byte over the limit. The queue looks again at 50 and 100 ms in vain; the room made at 120
  // ms is noticed at 150, and the second command follows at 200.
  line.buffered = 32_769;
  send(2);
  clock.pass(120);
  expect(sent).toEqual([]);
  line.buffered = 32_768;
  clock.pass(80);
  expect(sent).toEqual([
    [150, 1],
    [200, 2],
  ]);
});

test.each([
  ['what the battle has not heard of leaves once more', 6, [7, 8], 9],
  ['what it has is not repeated', 8, [], 9],
  ['numbers close up when the battle knows of fewer than it confirmed', 3, [4, 5, 6, 7], 8],
])('after a lost connection %s', (_, known, repeated, next) => {
  // Eight leave and four are confirmed, so 5 to 8 are carried over. Told 6, the queue repeats 7
  // and 8; told 3, it counts on from there, and 5 to 8 become 4 to 7.
  send(8);
  clock.pass(1000);
  for (let i = 1; i <= 4; i++) queue.confirm(i);
  sent = [];
  queue.reconnect(true);
  // It breaks once more before the battle has said anything.
  queue.reconnect(true);
  queue.resume(known);
  clock.pass(1000);
  expect(numbers()).toEqual(repeated);
  send(1);
  expect(numbers().at(-1)).toBe(next);
});

test('commands that were still waiting when the line broke are not lost', () => {
  send(3);
  line.open = false;
  // This empties the list of what waits to leave, but 2 and 3 are still unconfirmed, and
  // `reconnect(true)` carries them over.
  queue.hold();
  clock.pass(1000);
  queue.reconnect(true);
  line.open = true;
  queue.resume(1);
  clock.pass(1000);
  expect(numbers()).toEqual([1, 2, 3]);
});

test('another battle hears nothing of the orders for the last one', () => {
  send(3);
  queue.reconnect(false);
  queue.resume(0);
  clock.pass(1000);
  // Number 1 left at once, before the change of battle; 2 and 3 were still waiting and are
  // dropped.
  expect(numbers()).toEqual([1]);
});

test('64 commands may wait for their confirmation', () => {
  send(63);
  expect(queue.isFull()).toBe(false);
  send(1);
  expect(queue.isFull()).toBe(true);
  queue.confirm(1);
  expect(queue.isFull()).toBe(false);
});
