/*
 * Sends bursts of one guest's words through relayVoice, on a clock moved by hand, and counts those
 * that go out to another guest.
 */
import { expect, test } from 'vitest';
import { handClock } from '../../../network/world/testing/handClock';
import type { GuestSeat, RoomSession } from './roomTypes';
import { relayVoice } from './roomVoiceRelay';

test('a guest reaches others with forty words at once, and then with no more than his page would send', () => {
  const clock = handClock();
  const waiting = { pendingPackets: 0 };
  let heard = 0;
  const seat = (player: string) => {
    const link = { send: () => ++heard > 0, status: () => ({ codec: waiting }) };
    return { player, link, nextWord: 0 } as unknown as GuestSeat;
  };
  const [ann, ben] = ['ann', 'ben'].map(seat);
  const guests = new Map([ann, ben].map((one) => [one.player, one]));
  const session = { localPlayer: 'host', environment: { clock }, guests } as unknown as RoomSession;
  const reached = (words: number, data: unknown = {}) => {
    heard = 0;
    for (let i = 0; i < words; i++) relayVoice(session, ann, { to: 'ben', data });
    return heard;
  };
  expect(reached(100)).toBe(40);
  // Forty words have put nextWord 6000 ms ahead of the clock. After 1500 ms it is 4500 ahead, and
  // ten words of 150 ms fill it up again.
  clock.pass(1500);
  expect(reached(100)).toBe(10);
  clock.pass(60_000);
  // Too long for 8192 bytes. These ten still use up their turns, for the pace is checked first.
  expect(reached(10, 'x'.repeat(10_000))).toBe(0);
  expect(reached(10)).toBe(10);
  // His line is full of the battle.
  waiting.pendingPackets = 30;
  expect(reached(10)).toBe(0);
});
