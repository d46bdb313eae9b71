import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openedBattle } from '../../battle/testing/openedBattle';
import { fakeDocument, type TestPage, testPage } from '../../session/testing/testPage';
import { refreshOverviewTerrain } from './overviewRaster';

// The mock is lifted above the imports, but markup is read only when terrainMarkup is called, so
// each test can change it.
vi.mock('../../view/terrainMarkup', () => ({ terrainMarkup: () => markup }));

class FakeImage {
  static made: FakeImage[] = [];
  onload: (() => void) | null = null;
  onerror: (() => void) | null = null;
  src = '';
  naturalWidth = 0;
  constructor() {
    FakeImage.made.push(this);
  }
}

let markup = '';
let released: string[] = [];
let page: TestPage;

beforeEach(() => {
  fakeDocument();
  FakeImage.made = [];
  released = [];
  let count = 0;
  vi.stubGlobal('Image', FakeImage);
  // Addresses count up from blob:1 in each test, so the released list tells which picture was let
  // go.
  vi.stubGlobal('URL', {
    createObjectURL: () => `blob:${++count}`,
    revokeObjectURL: (url: string) => released.push(url),
  });
  page = testPage(openedBattle());
});
afterEach(() => vi.unstubAllGlobals());

function show(ground: string): FakeImage | undefined {
  markup = ground;
  const before = FakeImage.made.length;
  refreshOverviewTerrain(page);
  // Undefined when the refresh made no new image.
  return FakeImage.made[before];
}

test('only the newest ground is shown, and the same one is decoded once', () => {
  const dunes = show('dunes');
  // Kept now, because the next refresh clears the handler on the image; calling it later imitates
  // a load that finishes too late.
  const lateDunes = dunes?.onload;
  const snow = show('snow');
  expect(released).toEqual(['blob:1']);
  expect(dunes?.onload).toBeNull();
  lateDunes?.();
  expect(page.overviewSource).toBeNull();
  page.viewDirty = false;
  snow?.onload?.();
  // Without a size its pixels can't be copied: the picture itself serves.
  expect(page.overviewSource).toBe(snow);
  expect(page.viewDirty).toBe(true);
  expect(show('snow')).toBeUndefined();
});

test('a ground that can not be decoded is tried again', () => {
  show('dunes')?.onerror?.();
  expect(released).toEqual(['blob:1']);
  // The failure cleared the remembered markup, so the same ground no longer counts as unchanged.
  expect(show('dunes')).toBeDefined();
});
