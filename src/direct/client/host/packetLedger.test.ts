/*
 * Feeds the ledger with all that a real transport sends while nobody confirms anything, to see
 * that the limits of the two fit together.
 */
import { expect, test } from 'vitest';
import { OrvaneRiVoWire } from '../../../network/wire/wireModule';
import { createTransport } from '../../authority/seatTransport';
import { createLedger } from './packetLedger';

test.each([2, 3, 4, 5, 6])('a page that has stood still catches up with what %i players get', (count) => {
  const ledger = createLedger(() => 0, 1);
  const coding = { losslessRows: true, sparsePoses: true, localPlayer: null };
  const waiting: { player: string; id: number; size: number }[] = [];
  const transport = createTransport({
    wire: OrvaneRiVoWire,
    ...coding,
    post: ({ player, id, data }) => void waiting.push({ player, id, size: data.byteLength }),
  });
  const players = [...'abcdef'].slice(0, count);
  for (let pass = 0; pass < 100; pass++) {
    for (const player of players) {
      if (!transport.isBehind(player)) transport.send(player, { type: 'battle.notice', message: '.' });
    }
  }
  // There is no `confirm`, so the reports pile up; `add` would throw at the 129th packet and fail
  // the test.
  for (const { player, id, size } of waiting) {
    ledger.add(id, player, size);
    ledger.deliver(id);
    // The battle's answers stand behind all that it wrote before.
    ledger.report(id);
  }
  // Too few packets would prove nothing: six players need more than 12.
  expect(waiting.length).toBeGreaterThan(2 * count);
});
