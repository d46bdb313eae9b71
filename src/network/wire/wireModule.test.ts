/*
 * Sends four frames through one encoder and one decoder while the same records are overwritten
 * between rounds, so anything kept by reference from an earlier round would show up as a wrong
 * value.
 */
import { expect, test } from 'vitest';
import type { BattleFrame } from './battlePackets';
import { OrvaneRiVoWire } from './wireModule';

test('whoever writes into his last frame again still sends what it says each time', () => {
  const { createEncoder, createDecoder, pack, unpack } = OrvaneRiVoWire;
  const encoder = createEncoder();
  const decoder = createDecoder();
  const [event, shot, formation] = [0, 1, 2].map((id) => ({ id, x: 0, kind: 'as long as it usually is' }));
  const patch = ['a', 1, 0];
  const rest = { changed: [], added: [], removed: [], display: { formations: [formation] } };
  const frame = { type: 'battle.frame', sequence: 0, events: [event], projectiles: [shot], ...rest };
  for (let x = 1; x < 5; x++) {
    for (const record of [event, shot, formation]) record.x = x;
    patch[2] = x;
    const sent = Object.assign(frame, { sequence: x, patches: [patch] }) as unknown as BattleFrame;
    // Cloned before encoding, so the expectation shares no record with what is sent.
    const told = structuredClone(sent);
    expect(decoder.decode(unpack(pack(encoder.encode(sent)) as Uint8Array))).toEqual(told);
  }
});
