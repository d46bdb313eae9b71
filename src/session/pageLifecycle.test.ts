/*
 * Checks, with a stubbed document, that a press ends a running battle's flight to an event but not
 * a paused one's.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { openedBattle } from '../battle/testing/openedBattle';
import { jumpEvent } from '../map/view/eventCamera';
import { installLifecycle } from './pageLifecycle';
import { fakeDocument, testPage } from './testing/testPage';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['ends a flight to an event', false],
  ['leaves one alone that waits for a paused battle to go on', true],
])('a press on the page %s', (_, paused) => {
  fakeDocument();
  const presses: ((event: object) => void)[] = [];
  const addEventListener = (type: string, listener: (event: object) => void) => {
    // Waking and touching listeners both land here, in the order of their registration.
    if (type === 'pointerdown') presses.push(listener);
  };
  vi.stubGlobal('document', { ...document, addEventListener });
  const page = testPage(openedBattle(), { paused });
  installLifecycle(page);
  jumpEvent(page);
  // `onTouch` ignores an event that is not trusted, so the fake one must claim to be.
  for (const press of presses) press({ isTrusted: true });
  expect(page.cameraDirector.shot !== null).toBe(paused);
});
