import { vi } from 'vitest';
import { RequestFailure } from '../../network/world/serviceRequests';
import { handClock } from '../../network/world/testing/handClock';
import type { LobbyOptions } from '../../page/handles/lobbyHandles';
import { SEATS } from '../../rules/roomSeats';
import { createLobby, type Lobby } from '../lobby';

type Answer = (data: unknown) => unknown;

export interface TestLobby {
  lobby: Lobby;
  /** What the service answers, by method and route. Anything else is unknown to it. */
  answers: Map<string, Answer>;
  /** What it was asked, in this order, but for what the lobby asks by itself. */
  asked: string[];
  notices: string[];
  hidden: boolean;
  /** Time goes on, and whatever was asked for is answered. */
  pass(ms: number): Promise<void>;
}

/** A lobby without a page. */
export function testLobby(options: Partial<LobbyOptions> = {}): TestLobby {
  const clock = handClock();
  const request = async (url: string, { method = 'GET', data = undefined as unknown } = {}) => {
    const route = `${method} ${url.replace('/api/lobby', '')}`;
    if (!/chat|ping/.test(route)) test.asked.push(route);
    const answer = test.answers.get(route);
    if (!answer) throw new RequestFailure('没有', false, 404);
    return answer(data);
  };
  const surroundings = {
    clock,
    request,
    isHidden: () => test.hidden,
    storage: { getItem: () => null, setItem() {} },
  };
  const voice = { running: false, listen: async () => {}, paint() {}, stop: vi.fn(), dispose() {} };
  const test: TestLobby = {
    lobby: createLobby({ ...(options as LobbyOptions) }, surroundings, voice, () => ({
      notice: (text) => text && test.notices.push(text),
      rooms() {},
      direct() {},
      chat() {},
      forgetChat() {},
      voiceOutput() {},
      rest() {},
      dispose() {},
    })),
    answers: new Map(),
    asked: [],
    notices: [],
    hidden: false,
    async pass(ms) {
      clock.pass(ms);
      await settle();
    },
  };
  return test;
}

/** Everything that needs no time has happened. */
export async function settle(): Promise<void> {
  for (let turn = 0; turn < 30; turn += 1) await Promise.resolve();
}

/** As the service describes a room. `seats`: players by slot. */
export function room(id: string, fields: object = {}, seats: Readonly<Record<number, string>> = {}): object {
  const taken = Array.from({ length: SEATS }, (_, slot) =>
    seats[slot] ? { player: seats[slot], name: seats[slot] } : null,
  );
  return { id, name: id, host: id, state: 'waiting', revision: 1, settings: {}, seats: taken, ...fields };
}

/** The lobby of Ann, who sits at home. */
export function annsLobby(home: object = room('ann', {}, { 0: 'ann' }), fields: object = {}): object {
  const own = { room: 'ann', slot: 0 };
  return { player: 'ann', rooms: [], homeRoom: home, ownRoom: home, own, ...fields };
}
