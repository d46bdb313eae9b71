/*
 * Checks which actors share a sprite, how marks tint, which picture a wreck gets and how a hit
 * moves its victim. The canvases come from a fake document, so identity and cache counts are
 * compared and not pixels. The caches belong to their module and outlast a test, so they are
 * emptied after each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openedBattle } from '../../battle/testing/openedBattle';
import type { Actor } from '../../records/battleTypes';
import { fakeDocument, type TestPage, testPage } from '../../session/testing/testPage';
import { wreckStyle } from './mapArt';
import { hitPose } from './recoil';
import { clearSprites, MARKED_LIMIT, type Sprite } from './spriteCaches';
import { markedColor, markedSprite } from './spriteTint';
import { personnelSprite, vehicleSprite } from './unitSprites';

let page: TestPage;
let soldier: Actor;

beforeEach(() => {
  // Has to come before any sprite is painted, since painting creates canvas elements.
  fakeDocument();
  page = testPage(openedBattle());
  soldier = page.state.units.find((unit) => unit.type === 'infantry') as Actor;
});
afterEach(() => {
  // Leftover sprites would upset the counts that the first test expects.
  clearSprites();
  vi.unstubAllGlobals();
});

test('soldiers who look alike share a sprite, scout teams keep their own', () => {
  const spriteOf = (change: Partial<Actor>): Sprite => personnelSprite({ ...soldier, ...change });
  expect(spriteOf({ id: 'a' })).toBe(spriteOf({ id: 'b' }));
  expect(spriteOf({ id: 'a' })).not.toBe(spriteOf({ id: 'a', team: 1 }));
  const scouts = { type: 'scout', members: 3 } as const;
  expect(spriteOf({ ...scouts, id: 'a' })).not.toBe(spriteOf({ ...scouts, id: 'b' }));
  // Four different looks were painted: the soldier, the same in team 1, and the two scout teams.
  // The repeated calls added none.
  expect(clearSprites()).toBe(4);
  expect(clearSprites()).toBe(0);
});

test.each([
  { type: 'vehicle', painted: true },
  { type: 'artillery', painted: false },
] as const)("a player's paint covers a $type: $painted", ({ type, painted }) => {
  const gun = { ...soldier, type };
  const paint = { colors: ['#111111', '#222222', '#333333'], pattern: 'digital', accessories: {} };
  // The artillery's key leaves the paint out, so the second call finds this very sprite again.
  const plain = vehicleSprite(gun, true);
  expect(vehicleSprite({ ...gun, personalPaint: paint }, true) !== plain).toBe(painted);
});

test('a marked target turns red in sixteen steps, and only so many sprites keep red copies', () => {
  const sprites = Array.from({ length: MARKED_LIMIT + 1 }, () => document.createElement('canvas'));
  // 16 / 33 rounds to level 0, which returns the sprite itself and leaves the cache empty.
  expect(markedSprite(sprites[0], 1 / 33)).toBe(sprites[0]);
  const red = markedSprite(sprites[0], 1);
  expect(red).not.toBe(sprites[0]);
  // 16 * 0.98 = 15.68 rounds to 16, the same level as full strength.
  expect(markedSprite(sprites[0], 0.98)).toBe(red);
  // The other 32 sprites fill the cache, and the last of them pushes out the first sprite, which
  // must then be tinted anew.
  for (const sprite of sprites.slice(1)) markedSprite(sprite, 1);
  expect(markedSprite(sprites[0], 1)).not.toBe(red);
  expect(markedColor('#000', 0)).toBe('#000');
  expect(markedColor('#000', 1)).toBe('rgb(217, 21, 21)');
  // Level 8 mixes in 0.85 * 8 / 16 = 0.425 of the red: 255 gives 108 and 25 gives 11.
  expect(markedColor('#000000', 0.5)).toBe('rgb(108, 11, 11)');
});

test.each([
  [{ type: 'vehicle', role: 'ifv', era: '1970' }, 'carrier'],
  [{ type: 'vehicle', role: 'ifv', era: '2030' }, 'tank'],
  [{ type: 'vehicle', role: 'heavy', era: '1970' }, 'tank'],
  [{ type: 'rocket', era: '1970' }, 'rocket'],
  [{ type: 'scout', era: '2030' }, 'tank'],
] as const)('the wreck of %o lies there as a %s', (wreck, kind) => {
  const styles = ['u_1', 'u_2', 'u_3'].map((id) => wreckStyle({ id, ...wreck }));
  expect(styles.map((style) => style.kind)).toEqual([kind, kind, kind]);
  // FNV-1a of the id: the same on every device.
  expect(styles.map((style) => style.variant)).toEqual([4, 5, 2]);
});

test('a hit throws its victim back and lets it return', () => {
  const hit = { time: 10, angle: 0, push: 8, tilt: 0.2 };
  // 0.6 of 1.2 is halfway, where the weight is 0.5: a push of 8 gives 4.
  const thrown = hitPose(hit, 10.6);
  expect(thrown.x).toBeCloseTo(4, 9);
  expect(thrown.turn).toBeCloseTo(0.1, 9);
  // The very start, just after the end, and long after it.
  for (const time of [10, 11.21, 20]) expect(hitPose(hit, time)).toEqual({ x: 0, y: 0, turn: 0 });
  expect(hitPose(undefined, 10)).toEqual({ x: 0, y: 0, turn: 0 });
});
