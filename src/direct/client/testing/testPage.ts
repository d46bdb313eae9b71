/*
 * Opens a whole game client on a test environment and writes down what it asks of its page. The
 * codec is the real one on a fake worker, while battles are fakes that a test can write through.
 * Pages opened with `near` share its network and clock, and so can reach each other.
 */
import { OrvaneRiVoWire } from '../../../network/wire/wireModule';
import type { DirectClientOptions, DirectGameClient } from '../game/clientTypes';
import { createDirectClient } from '../game/directGameClient';
import { codecWorker } from './fakeWorker';
import { RULES, type TestEnvironment, testEnvironment } from './testEnvironment';
import { type FakeBattle, fakeBattle } from './testRoom';

/** A battle page with its way to other devices. */
export interface TestPage {
  client: DirectGameClient;
  world: TestEnvironment;
  /** What the client asked the game page to do. */
  calls: unknown[][];
  closed: string[];
  /** Those that it computes for others, the last one last. */
  battles: FakeBattle[];
}

export function openTestPage(near?: TestPage, listener: DirectClientOptions['listener'] = {}): TestPage {
  const world = testEnvironment(near?.world.network, near?.world.clock);
  const page = { world, calls: [], closed: [], battles: [] } as unknown as TestPage;
  // push returns the new length, so a noted call answers true.
  const note = (name: unknown, ...values: unknown[]) => page.calls.push([name, ...values]) > 0;
  // Takes a call of any name and notes it. getPreferences alone must return an object, and isn't
  // noted.
  const bridge = new Proxy({} as never, {
    get: (_, name) => (name === 'getPreferences' ? () => ({}) : note.bind(null, name)),
  });
  page.client = createDirectClient({
    bridge,
    wire: OrvaneRiVoWire,
    keys: [],
    environment: world,
    rules: RULES,
    permitted: () => true,
    codecWorker,
    // The new length less one is the index of the battle just added.
    authorityWorker: () => page.battles[page.battles.push(fakeBattle()) - 1] as unknown as Worker,
    decodeFrames: true,
    prepareDisplay: async () => {},
    beforeStart: () => void note('beforeStart'),
    listener: {
      ...listener,
      // Stands after the spread, or the caller's own `closed` would replace it and page.closed
      // would stay empty.
      closed(reason) {
        page.closed.push(reason);
        listener.closed?.(reason);
      },
    },
  });
  return page;
}
