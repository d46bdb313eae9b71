/*
 * Checks the bridge between a replay and the page: that errors reach the notices, and that `enter`
 * followed by `leave` gives back what the replay covered. The pages are fakes that carry only the
 * handles which each case needs.
 */
import { expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../battle/battleModel';
import { createDrill } from '../network/drill/localDrill';
import { replayBridge } from './replayBridge';
import { FakeElement, fakeDocument, testPage } from './testing/testPage';

// What these draw needs a browser.
vi.mock('../map/ground/battlefieldGround');
// Vitest moves these calls ahead of the imports, so the modules are already replaced when
// `replayBridge` loads.
vi.mock('../map/ground/facilityElements');
vi.mock('./hud/hudPass');

test('a replay that fails says so also in its first seconds, in which most notices are held back', () => {
  const find = fakeDocument();
  const replay = Object.assign(M.create(), { phase: 'running', isReplay: true });
  // The replay is the page's own battle here, so `report` works without `enter`.
  replayBridge(testPage(replay)).report('战局分块缺失');
  expect(find('battleNotices').children).toMatchObject([{ textContent: '回看 · 战局分块缺失' }]);
});

test('a replay takes the place of the panel that lies over a finished battle, and gives it back', () => {
  fakeDocument()('deploymentCue').append(new FakeElement(), new FakeElement());
  const debrief = {
    active: true,
    open: vi.fn(() => void Object.assign(debrief, { active: true })),
    // Both fakes really switch `active`, so the test can see the panel closed during the replay
    // and open after it.
    reset: () => void Object.assign(debrief, { active: false }),
    render() {},
  };
  const finished = Object.assign(M.create(), { phase: 'victory', result: { outcome: 'victory' } });
  const page = testPage(finished, { debrief, framePump: { wake() {}, stop() {} } as never });
  const bridge = replayBridge(page);
  bridge.enter(Object.assign(M.create(), { phase: 'running', isReplay: true }), false);
  expect(debrief.active).toBe(false);
  bridge.leave();
  // The very same object must return, not a copy of the finished battle.
  expect(page.state).toBe(finished);
  expect(debrief.open).toHaveBeenCalledExactlyOnceWith(false);
});

test('a drill that a replay covers takes orders again after it, also when its player looked at another tab', () => {
  fakeDocument()('deploymentCue').append(new FakeElement(), new FakeElement());
  const access = { room: 'home', seed: 7, team: 1, player: 'a' } as const;
  const resumeLocal = vi.fn();
  // The lobby has nothing but `resumeLocal`, so a call of another of its methods would fail the
  // test.
  const page = testPage(createDrill(M, access, { count: 1 }), {
    lobbyUI: { resumeLocal } as never,
    framePump: { wake() {}, stop() {} } as never,
  });
  const bridge = replayBridge(page);
  bridge.enter(Object.assign(M.create(), { phase: 'running', isReplay: true }), false);
  bridge.leave();
  // The drill is resumed by the access with which it was created, and just once.
  expect(resumeLocal).toHaveBeenCalledExactlyOnceWith(access);
});
