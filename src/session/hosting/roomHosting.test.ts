/*
 * Takes one battle from display to the room and back through a single page object. The order of
 * calls matters: onHostMatchAction returns at once unless askMatchAction has left 'new' pending,
 * and returnHosted answers false unless keptForRoom was set on the way out.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { createAccount } from '../../profile/account/terminalAccount';
import { askMatchAction } from '../matchActions';
import { quietBattle } from '../quietBattle';
import { FakeElement, fakeDocument, testPage } from '../testing/testPage';
import { mountHosting } from './hostingControls';
import { onHostMatchAction, returnHosted } from './roomHosting';

// What it draws needs a browser.
vi.mock('../hud/hudPass');

afterEach(() => vi.unstubAllGlobals());

test('a battle that asks for its first goals promises no officers, and asks again when its player is back', () => {
  const find = fakeDocument();
  const banner = find('deploymentCue');
  banner.append(new FakeElement(), new FakeElement());
  const own = M.create(1);
  M.start(own, 1, 'china');
  const page = testPage(own, {
    account: createAccount({ getItem: () => null, setItem() {} }),
    framePump: { wake() {}, stop() {} } as never,
  });
  page.lobbyUI = { open: () => quietBattle(page) } as never;
  mountHosting(page);
  askMatchAction(page, 'new');
  onHostMatchAction(page);
  // The officers' notice is shown only for a battle in phase 'running', so an empty list means
  // this one was left in another phase.
  expect([find('battleNotices').children, banner.classes.has('visible')]).toEqual([[], false]);
  returnHosted(page);
  // It is the same state object, not a restored one.
  expect([page.state, page.paused, banner.classes.has('visible')]).toEqual([own, false, true]);
});
