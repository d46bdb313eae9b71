/*
 * Checks how the starting options come from the device, the settings and a saved record, and what
 * a save brings back. An in-memory storage stands in for the browser's, so a test can save, load
 * again and look at the raw entries.
 */
import { expect, test } from 'vitest';
import { createRenderOptions, type DeviceTier, saveRenderOptions } from './renderOptions';

const SETTINGS = { detail: 'low', material: 'efficient' };

function storage(entries: Record<string, string> = {}) {
  const kept = new Map(Object.entries(entries));
  return {
    kept,
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => void kept.set(key, text),
  };
}

// Both weak phones ignore the 'low' of the settings and get 'basic', but only `veryOld` passes
// through `weakDefaults`, which turns the smoke off.
test.each<[string, DeviceTier, object]>([
  ['a desktop', {}, { shadows: 'realtime', detail: 'low', smoke: true, highResolution: false }],
  ['a good phone', { enabled: true, qualityDefault: true }, { shadows: 'realtime', highResolution: true }],
  [
    'a small phone',
    { enabled: true, constrainedFull: true },
    { shadows: 'none', detail: 'basic', smoke: true },
  ],
  ['a very old phone', { enabled: true, veryOld: true }, { shadows: 'none', detail: 'basic', smoke: false }],
])('%s starts with what it can bear', (_, device, expected) => {
  expect(createRenderOptions(device, SETTINGS, storage())).toMatchObject(expected);
});

test('the quality that a player saves is there again, and nothing else of it', () => {
  const store = storage();
  const options = createRenderOptions({}, SETTINGS, store);
  // `smoke` is changed along with the others but is not part of the saved record, so it returns to
  // its starting value, true.
  Object.assign(options, { antialias: 4, renderStyle: 'cool', wrecks: 'off', smoke: false });
  saveRenderOptions(options, {}, store);
  expect(createRenderOptions({}, SETTINGS, store)).toMatchObject({
    antialias: 4,
    renderStyle: 'cool',
    wrecks: 'off',
    smoke: true,
  });
});

test('a phone sets the quality of another kind of device aside', () => {
  // The full tier does not accept a 'very-old' record: the text moves to the second key and its
  // antialias of 8 is ignored.
  const saved = JSON.stringify({ deviceTier: 'very-old', antialias: 8 });
  const store = storage({ 'orv-render-quality': saved });
  expect(createRenderOptions({ enabled: true, qualityDefault: true }, SETTINGS, store).antialias).toBe(0);
  expect(store.kept.get('orv-render-quality-before-device-v2')).toBe(saved);
});

// The first text fails to parse; the next two parse but carry none of the fields. In the last, 3
// is not among 0, 2, 4, 8 and "constructor" is no wreck mode, so each value is dropped by itself.
test.each(['{', '[]', '"mist"', '{"antialias":3,"wrecks":"constructor"}'])(
  'a damaged record %s counts as none',
  (text) => {
    const fresh = createRenderOptions({}, SETTINGS, storage());
    expect(createRenderOptions({}, SETTINGS, storage({ 'orv-render-quality': text }))).toEqual(fresh);
  },
);
