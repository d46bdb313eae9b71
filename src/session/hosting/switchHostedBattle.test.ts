/*
 * Checks what becomes of the player's own hosted battle and of its reward token when he stops
 * watching a battle of others. Each test starts from watchingPage, then leaves either through
 * switchHost or by asking for a new match and confirming it, and counts the calls of leaveBattle.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { openedBattle } from '../../battle/testing/openedBattle';
import { createAccount } from '../../profile/account/terminalAccount';
import { askMatchAction, onConfirmMatchAction } from '../matchActions';
import { beginPointsMatch, finishDeparture } from '../matchToken';
import { quietBattle } from '../quietBattle';
import { FakeElement, fakeDocument, testPage } from '../testing/testPage';
import { mountHosting } from './hostingControls';
import { switchHost } from './switchHostedBattle';

// What these draw needs a browser.
vi.mock('../../map/ground/battlefieldGround');
// vi.mock is hoisted above the imports, so modules imported higher up get the mocks as well.
vi.mock('../../map/ground/facilityElements');
vi.mock('../hud/hudPass');

afterEach(() => vi.unstubAllGlobals());

/** The computer has his own battle, and he looks at one of others. */
function watchingPage() {
  fakeDocument()('deploymentCue').append(new FakeElement(), new FakeElement());
  const own = openedBattle();
  const leaveBattle = vi.fn();
  const page = testPage(own, {
    account: createAccount({ getItem: () => null, setItem() {} }),
    framePump: { wake() {}, stop() {} } as never,
    lobbyUI: { active: true, leaveBattle, forgetWorld() {} } as never,
  });
  mountHosting(page);
  beginPointsMatch(page);
  M.delegate(own);
  quietBattle(page);
  // The watched battle replaces page.state only after the own one has been delegated and put
  // aside, so that hosting holds the own one and the page shows the other.
  page.state = Object.assign(openedBattle(), { network: { spectator: true } });
  return { page, own, leaveBattle };
}

test('whoever takes his own battle back from watching others has left them, and a match that counts', () => {
  const { page, own, leaveBattle } = watchingPage();
  // The other one has ended meanwhile.
  page.rewardToken = null;
  // Without a token switchHost begins a new points match, and with takeover set it ends the
  // delegation; the last expectation reads both results.
  switchHost(page, own, true);
  expect(page.state).toBe(own);
  expect([leaveBattle.mock.calls.length, own.delegated, Boolean(page.rewardToken)]).toEqual([1, null, true]);
});

test('nobody loses a battle that he only watches, and none of his own by leaving it', () => {
  const { page, leaveBattle } = watchingPage();
  // Both are kept before leaving, because page.state is read anew below and the result has to come
  // from the battle that was watched.
  const { rewardToken, state } = page;
  finishDeparture(page, false);
  askMatchAction(page, 'new');
  onConfirmMatchAction(page);
  expect([state.result, page.rewardToken, leaveBattle.mock.calls.length]).toEqual([null, rewardToken, 1]);
  expect([page.state.phase, page.hosting?.matches.length]).toEqual(['deployment', 1]);
});

test('whoever has come back to a battle that he had closed can leave it again', () => {
  const { page, leaveBattle } = watchingPage();
  // He now plays in this battle instead of watching it, and there is no token left to settle;
  // leaving must still reach deployment and call leaveBattle once.
  Object.assign(page.state, { network: { spectator: false } });
  page.rewardToken = null;
  askMatchAction(page, 'new');
  onConfirmMatchAction(page);
  expect([page.state.phase, leaveBattle.mock.calls.length]).toEqual(['deployment', 1]);
});
