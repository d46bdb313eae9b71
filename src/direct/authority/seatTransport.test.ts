/*
 * Checks through a transport with a collecting `post` that both the number and the size of
 * undelivered packets can put a player behind.
 */
import { expect, test } from 'vitest';
import { OrvaneRiVoWire } from '../../network/wire/wireModule';
import { createTransport, type PacketMessage } from './seatTransport';

test('a player is behind when much is on its way to him, and also when it is many small things', () => {
  const sent: PacketMessage[] = [];
  const post = (message: PacketMessage) => void sent.push(message);
  const coding = { losslessRows: true, sparsePoses: true, localPlayer: null };
  const transport = createTransport({ wire: OrvaneRiVoWire, ...coding, post });
  const tell = (message: string) => transport.send('a', { type: 'battle.notice', message });
  for (let i = 0; i < 3; i++) tell('.');
  expect(transport.isBehind('a')).toBe(false);
  tell('.');
  expect([transport.isBehind('a'), transport.isBehind('b')]).toEqual([true, false]);
  // Delivering every packet brings the count back to zero.
  for (const { id } of sent) transport.delivered(id);
  expect(transport.isBehind('a')).toBe(false);
  // A single packet, but its 600,000 characters exceed the byte limit of 512 * 1024 = 524,288.
  tell('.'.repeat(600_000));
  expect(transport.isBehind('a')).toBe(true);
  transport.forget('a');
  expect(transport.isBehind('a')).toBe(false);
});
