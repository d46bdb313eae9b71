/*
 * Checks which designer values reach the settings and which are turned away. Each test loads the
 * settings anew through `settingsWith`, because the registry reads the designer's global a single
 * time, while it loads. The last test takes its values from the script of the offline page instead
 * of writing them out as an object.
 */
import { readFileSync } from 'node:fs';
import { runInNewContext } from 'node:vm';
import { afterEach, expect, test, vi } from 'vitest';

/** Loads the settings as a page does whose designer left these values. */
async function settingsWith(designerValues?: unknown) {
  // Without the reset the import would answer with the modules of the test before, whose groups
  // are already merged. The global has to stand before the import for the same reason.
  vi.resetModules();
  vi.stubGlobal('OrvaneRiVoDefaults', designerValues);
  return (await import('./settingsModule')).OrvaneRiVoSettings;
}

afterEach(() => vi.unstubAllGlobals());

test('without designer values every group holds its defaults', async () => {
  const settings = await settingsWith();
  const { setup, performance, rules, sound, modelTextures } = settings;
  expect(Object.fromEntries(settings.registry)).toEqual({ setup, performance, rules, sound, modelTextures });
  expect(rules.captureSeconds).toBe(60);
  const textures = Object.values(modelTextures).flatMap(Object.values).flatMap(Object.values);
  // 6 factions × 2 eras × 22 roles make 264 empty texts.
  expect(textures).toEqual(Array(264).fill(''));
});

// Each value fails for its own reason: '80' is a text, NaN is not finite, `mudDepth` has no
// default, 'loud' is no record, and `count` is inherited rather than the record's own.
test('a designer value counts only where a default of its type stands', async () => {
  const { rules, sound, setup, registry } = await settingsWith({
    rules: { captureSeconds: 90, rocketRounds: '80', artilleryRadius: Number.NaN, mudDepth: 3 },
    sound: 'loud',
    setup: Object.create({ count: 4 }),
  });
  expect(rules).toMatchObject({ captureSeconds: 90, rocketRounds: 50, artilleryRadius: 95 });
  expect(rules).not.toHaveProperty('mudDepth');
  expect(sound.masterGain).toBe(0.07);
  expect(setup.count).toBe(1);
  // The registry took its copy before the merge, so it still says 60 while the live group says 90.
  expect(registry.get('rules')).toMatchObject({ captureSeconds: 60 });
});

test('nested records merge and lists keep their length', async () => {
  const { merge } = await settingsWith();
  const target = { pair: [1, 2], dog: { hp: 180, label: '机器狗' }, note: null };
  expect(merge(target, { pair: [5, 6, 7], dog: { hp: 200, label: 3 }, note: 'x' })).toBe(target);
  // The 7 has no place in a list of two. A null default has the type of an object, so the text for
  // `note` doesn't fit it.
  expect(target).toEqual({ pair: [5, 6], dog: { hp: 200, label: '机器狗' }, note: null });
  // A shorter list changes the places it has and leaves the rest; a number can't replace a whole
  // record.
  merge(target, { pair: [9], dog: 4 });
  expect(target).toMatchObject({ pair: [9, 6], dog: { hp: 200 } });
});

test('a group declared again gets the designer values too, and keeps its first defaults on record', async () => {
  const { register, registry } = await settingsWith({ tank: { speed: 9 } });
  register('tank', { speed: 1, armour: 2 });
  const second = { speed: 3, armour: 4 };
  expect(register('tank', second)).toBe(second);
  expect(second).toEqual({ speed: 9, armour: 4 });
  expect(registry.get('tank')).toEqual({ speed: 1, armour: 2 });
});

test('what the designer writes between the markers reaches the game', async () => {
  const slot = readFileSync('pages/offline/game/orvane-rivo-defaults.js', 'utf8');
  // The markers are captured as well, so that the replacement below can put them back around the
  // new values. The `s` flag lets the values run over several lines.
  const marked = /(\/\* SETTINGS_JSON_BEGIN \*\/)(.*)(\/\* SETTINGS_JSON_END \*\/)/s;
  expect(JSON.parse(marked.exec(slot)?.[2] ?? '')).toEqual({});
  const page: { OrvaneRiVoDefaults?: unknown } = {};
  // `page` serves as the script's global object, so what the script sets globally can be read from
  // it afterwards.
  runInNewContext(slot.replace(marked, '$1{"rules":{"researchSeconds":300}}$3'), page);
  expect((await settingsWith(page.OrvaneRiVoDefaults)).rules.researchSeconds).toBe(300);
});
