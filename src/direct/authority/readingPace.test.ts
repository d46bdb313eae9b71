/*
 * Simulates a page that reads slowly, to see that the pace keeps frames flowing without letting
 * packets pile up. The pace hears only what is sent; that the page has caught up shows in the next
 * pong, which goes out only after the last was read.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { BattlePacket } from '../../network/wire/battlePackets';
import { createReadingPace } from './readingPace';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Two minutes with a page that needs `reading` ms for a packet of `size` bytes, and once stands still for `pause` ms. */
function play(reading: number, pause: number, size: number) {
  const pace = createReadingPace();
  const waiting: { type: BattlePacket['type']; at: number }[] = [];
  let [frames, late, longest, busyUntil] = [0, 0, 0, 0];
  let hasAsked = false;
  const send = (type: BattlePacket['type'], at: number) => {
    pace.sent(type, size);
    longest = Math.max(longest, waiting.push({ type, at }));
  };
  for (let now = 0; now < 120_000; now += 10) {
    vi.advanceTimersByTime(10);
    if (now === 60_000) busyUntil = now + pause;
    // At most ten frames a second, fewer while the pace holds them back. Pongs below go out even
    // then.
    if (now % 100 === 0 && !pace.isBehind()) send('battle.frame', now);
    if (now % 2000 === 0 && !hasAsked) {
      hasAsked = true;
      send('battle.pong', now);
    }
    const next = busyUntil <= now && waiting.shift();
    if (!next) continue;
    busyUntil = now + reading;
    if (next.type === 'battle.pong') hasAsked = false;
    else frames++;
    late += now - next.at;
  }
  // Frames per second over the 120 seconds, and the mean delay in ms.
  return { rate: frames / 120, late: late / frames, longest };
}

test.each([
  { reading: 50, pause: 0, rate: 9.9, late: 100 },
  { reading: 50, pause: 3000, rate: 9.5, late: 200 },
  { reading: 50, pause: 5000, size: 80_000, rate: 9, late: 300 },
  { reading: 150, pause: 0, rate: 6, late: 2000 },
  { reading: 250, pause: 0, rate: 3.5, late: 3000 },
])(
  'a page that reads a packet in $reading ms, with a pause of $pause, stays close behind the battle',
  (page) => {
    const { size = 10_000 } = page;
    // Reading sets the ceiling: 150 ms a packet allows about 6.7 a second, of which more than 6
    // must be frames.
    const { rate, late, longest } = play(page.reading, page.pause, size);
    expect(rate).toBeGreaterThan(page.rate);
    expect(late).toBeLessThan(page.late);
    // It gives up at 64 packets, and at 2 MiB.
    expect(longest).toBeLessThan(40);
    // This is the tighter bound for large packets: at 80,000 bytes, no more than 26 may wait.
    expect(longest * size).toBeLessThan(2 ** 21);
  },
);
