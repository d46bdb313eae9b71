import { handClock } from '../../../network/world/testing/handClock';
import type { DirectRules } from '../../directRules';
import type { Environment } from '../environment';
import { type FakeNetwork, fakeNetwork } from './fakePeer';
import { codecsRest } from './fakeWorker';

export const RULES: DirectRules = {
  protocol: 1,
  platform: 'a'.repeat(64),
  version: 'v220-room-voice',
  digest: 'b'.repeat(64),
  channel: 'mobile',
  protection: 'p',
  navigation: 'mobile-reserved',
};

const { platform, version, digest } = RULES;
export const INVITATION_RULES = { platform, version, digest };

export interface TestEnvironment extends Environment {
  clock: ReturnType<typeof handClock>;
  network: FakeNetwork;
  hidden: boolean;
}

/** A device whose time stands still until it is moved, on a network of its own or that of others. */
export function testEnvironment(network = fakeNetwork(), clock = handClock()): TestEnvironment {
  const environment: TestEnvironment = {
    clock,
    network,
    hidden: false,
    wallTime: () => 1_800_000_000_000 + clock.now(),
    crypto: globalThis.crypto,
    createPeer: network.createPeer,
    events: new EventTarget(),
    isHidden: () => environment.hidden,
    isSecure: () => true,
    openMicrophone: () => Promise.reject(new Error('No microphone')),
    createPlayer: () => ({}) as HTMLAudioElement,
  };
  return environment;
}

/** Lets everything happen that needs none of the test's time. */
export async function settle(): Promise<void> {
  for (let quiet = 0; quiet < 5; quiet++) {
    await new Promise((resolve) => setImmediate(resolve));
    if (!codecsRest() || proofs.pending > 0) quiet = 0;
  }
}

/** Keys and signatures take real time too, and on a busy machine a lot of it. */
const proofs = countPending(globalThis.crypto.subtle);

function countPending(subtle: SubtleCrypto): { pending: number } {
  const count = { pending: 0 };
  for (const name of ['generateKey', 'importKey', 'exportKey', 'sign', 'verify'] as const) {
    const work = subtle[name] as (...values: unknown[]) => Promise<unknown>;
    const counted = async (...values: unknown[]) => {
      count.pending++;
      try {
        return await work.apply(subtle, values);
      } finally {
        count.pending--;
      }
    };
    Object.assign(subtle, { [name]: counted });
  }
  return count;
}
