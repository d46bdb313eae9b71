/*
 * Checks the way into the rooms while the lobby service can't be reached, and what becomes of a
 * remembered battle room. The real entry code and lobby options run on a test session; the lobby
 * and the dialog are fakes, and the dialog keeps its state in one small object per test. An entry
 * is started, time is passed by hand, and only then is it awaited.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeDocument } from '../../session/testing/testPage';
import { openLobby } from './lobbyEntry';
import { lobbyOptions } from './lobbyOptions';
import { RequestFailure } from './serviceRequests';
import { type TestSession, testSession } from './testing/testSession';

const ROOM = '01234567-89ab-cdef-0123-456789abcdef';
let world: TestSession;
/**
 * Serves the dialog and the lobby alike, so a test sees the text wherever it is shown.
 */
const notices = vi.fn();
const refreshSource = vi.fn(async () => {});
/** Nobody answers for the lobby service. */
const lobby = {
  // A getter, so that the rejected promise comes into being only when somebody asks for it, and
  // not as an unhandled rejection while the tests load.
  get ready() {
    return Promise.reject(new RequestFailure('网络连接失败', true));
  },
  requests: {},
  wake() {},
  suspend() {},
  selectSource() {},
  refreshSource,
  showNotice: notices,
  getState: () => null,
};

beforeEach(() => {
  fakeDocument();
  vi.stubGlobal('OrvLegacyLobby', { mountLobby: () => lobby });
  world = testSession();
  const { session } = world;
  const shown = { open: false, pending: false, lobby: false };
  Object.assign(session.dialog, {
    returnButton: {},
    notice: notices,
    isOpen: () => shown.open,
    open: () => Object.assign(shown, { open: true }),
    isPending: () => shown.pending,
    setPending: (pending: boolean) => Object.assign(shown, { pending }),
    showsLobby: () => shown.lobby,
    showLobby: (isShown: boolean) => Object.assign(shown, { lobby: isShown }),
  });
  session.lobbyOptions = lobbyOptions(session);
});

afterEach(() => {
  vi.unstubAllGlobals();
});

test('devices nearby are found although the lobby service is away', async () => {
  const entered = openLobby(world.session, 'direct', 'offline');
  await world.pass(400);
  await entered;
  expect(refreshSource).toHaveBeenCalledWith('direct', 'offline');
  // The entry goes through although `ready` rejects: a direct source doesn't need the service. The
  // notice is set after the search has begun, so it is the last one.
  expect(notices.mock.lastCall?.[0]).toBe('世界服务暂未连接，直连仍可使用');
  expect([world.session.dialog.showsLobby(), world.session.dialog.isPending()]).toEqual([true, false]);
});

test('a battle that was fought alone no longer keeps the lobby still once its player looks for others', async () => {
  const { session } = world;
  // Such a battle has no `access`, so `suspend` isn't called for it; `openLobby` has to clear the
  // flag itself, and does so before it loads anything.
  session.localActive = true;
  const entered = openLobby(session, 'world');
  await world.pass(400);
  await entered;
  expect(session.lobbyOptions?.isBattleActive?.()).toBe(false);
});

// A status means that the service has answered, and its 409 ends the matter. Without one nobody
// has said that the room is gone, so its id has to stay for another try.
test.each([
  ['refuses its player is forgotten', 409, null],
  ['does not answer is asked again', undefined, ROOM],
])('a room that %s', async (_, status, remembered) => {
  const { session, request, pass } = world;
  let kept: string | null = ROOM;
  const removeItem = () => {
    kept = null;
  };
  vi.stubGlobal('localStorage', { getItem: () => kept, removeItem });
  request.mockRejectedValue(new RequestFailure('没有', status === undefined, status));
  session.lobbyOptions?.onBattle?.(ROOM);
  await pass(50);
  expect(kept).toBe(remembered);
});
