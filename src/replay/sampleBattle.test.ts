import { expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../battle/battleModel';
import { openedMatch, playUntil } from '../battle/testing/playedMatch';
import type { BattleState } from '../records/battleTypes';
import { clone } from './copyRule';
import { pressHere } from './pressChunk';
import { DYNAMIC, GROUPS, type RecordingFrame, STATE } from './recordingTypes';
import { openChunk, sampleBattle } from './sampleBattle';
import { decodeChunk } from './stores/chunkCodec';

// Samples rely on what a battle never writes to (wrecks, hits), and on values that they have seen before.
test('in the middle of a fight each sample is a plain copy of the battle', async () => {
  const s = playUntil(openedMatch({ seed: 4, own: 'china', enemy: 'usa', formations: 2 }), 130);
  const chunk = openChunk();
  const copies = [];
  for (let sample = 0; sample < 8; sample++) {
    for (let step = 0; step < 10; step++) M.stepDelegated(s, 0.05);
    sampleBattle(s, chunk, null);
    copies.push(copyOf(s));
  }
  expect(s.wrecks.length).toBeGreaterThan(0);
  const { definitions, frames } = await decodeChunk(await pressHere(chunk.tape), 'whole');
  const named = frames.map((frame) => ({
    ...frame,
    rows: frame.rows.map((group) => group.map(([i, ...row]) => [definitions[i as number].id, ...row])),
  }));
  expect(named).toEqual(copies);
});

function copyOf(s: BattleState): RecordingFrame {
  const shell = Object.fromEntries(STATE.map((key) => [key, (s as object as Record<string, unknown>)[key]]));
  const rows = GROUPS.map((group) =>
    s[group]
      .filter(({ alive }) => alive !== false)
      .map((a) => [
        a.id,
        ...DYNAMIC.map((column) => a[column] ?? null),
        !a.needsPath && (a.pathIndex ?? 0) < (a.path?.length ?? 0),
      ]),
  );
  const { projectiles, wrecks } = s;
  return clone({ t: s.elapsed, shell, rows, camera: null, projectiles, wrecks });
}
