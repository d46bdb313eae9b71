/*
 * Checks how the recordings that a page puts into global variables become playable buffers, and
 * what stands in for those missing or broken. Each case sets some of these globals, runs
 * `loadSounds` with a silent output, and looks at the buffers, gains and error names it returns.
 */
import { afterEach, expect, test } from 'vitest';
import { loadSounds, type SoundClip } from './clipBanks';
import { BLASTS } from './soundKinds';
import { SilentOutput } from './testing/silentOutput';

const BANKS = ['', 'Modern', 'Detail', 'Cinematic', 'Defense', 'Explosion'] as const;

afterEach(() => {
  // The banks are global, so one left over would leak into the next case. The empty name stands
  // for `OrvaneRiVoRecordings`.
  for (const bank of BANKS) Object.assign(globalThis, { [`OrvaneRiVo${bank}Recordings`]: undefined });
});

/**
 * Every sample has the same value, so a clip's level is simply |value| / 32768.
 */
function clip(value: number, samples = 100, rate = 8000): SoundClip {
  const bytes = Buffer.alloc(2 * samples);
  for (let i = 0; i < samples; i++) bytes.writeInt16LE(value, 2 * i);
  return { rate, pcm: bytes.toString('base64') };
}

test('without any bank every blast and shot still has a sound', () => {
  const { bank, variants, recorded, invalidClips } = loadSounds(new SilentOutput());
  expect(recorded).toBe(0);
  // One entry for each of the four shared blasts, none of which is present.
  expect(invalidClips).toHaveLength(4);
  for (const kind of BLASTS) expect(variants[kind]).toEqual([bank[kind]]);
  expect(bank.autocannon).toBe(bank.rifle);
  expect(bank.labReload).toBeUndefined();
});

test('a later bank replaces a kind, unknown kinds are left out, and a bad clip takes no other with it', () => {
  globalThis.OrvaneRiVoRecordings = { rifle: [clip(100)], trumpet: [clip(100)], metal: [clip(50)] };
  globalThis.OrvaneRiVoCinematicRecordings = {
    rifle: [
      clip(9, 100, 7999),
      { rate: 8000, pcm: 'AAAA' },
      clip(0),
      { rate: 8000, pcm: '?' },
      clip(-16_384),
    ],
  };
  const { variants, recorded, invalidClips } = loadSounds(new SilentOutput());
  // −16384 / 32768 is −0.5. The four bad clips before it are dropped, so the fifth comes first.
  expect(variants.rifle?.map((buffer) => buffer.getChannelData(0)[0])).toEqual([-0.5]);
  expect(recorded).toBe(2);
  // The reasons in turn: a rate below 8000, three bytes where samples need two each, and nothing
  // but zeros. The fourth fails in `atob`, whose message depends on the platform.
  expect(invalidClips.slice(0, 3)).toEqual([
    'rifle:0:Invalid PCM',
    'rifle:1:Invalid PCM',
    'rifle:2:Silent PCM',
  ]);
  expect(invalidClips[3]).toMatch(/^rifle:3:/);
});

test('shared blasts are as loud as those of the kind, and never more than doubled', () => {
  globalThis.OrvaneRiVoRecordings = { barrage: [clip(8000), clip(8000)] };
  globalThis.OrvaneRiVoExplosionRecordings = [clip(16_000), clip(8000), clip(1000)];
  const { variants, authoredGains, invalidClips } = loadSounds(new SilentOutput());
  expect(variants.barrage).toHaveLength(5);
  // The kind's own level is that of 8000: 8000/16000 gives 0.5, 8000/8000 gives 1, and 8000/1000
  // would give 8 but is held at 2.
  expect([...(authoredGains.barrage?.values() ?? [])]).toEqual([0.5, 1, 2]);
  expect(invalidClips).toEqual(['authoredBlast:3:Missing clip']);
});
