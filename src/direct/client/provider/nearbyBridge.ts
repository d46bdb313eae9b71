import type { AndroidHost } from '../../../page/handles/hosts';
import { fieldsOf } from '../../../rules/outsideRecord';
import type { Environment } from '../environment';
import { createTimers } from '../namedTimers';

export type NearbyAnswer = Readonly<Record<string, unknown>>;

/** Finds devices around this one, and carries the texts by which they join. */
export interface NearbyService {
  readonly available: boolean;
  /** Rooms are joined by codes alone: there is no camera. */
  readonly codeOnly?: boolean;
  /** Fails with a text for the player. */
  request(op: string, payload?: object): Promise<NearbyAnswer>;
  /** Hears which rooms are around, and who wants to come into the player's own. */
  subscribe(hear: (event: NearbyAnswer) => void): () => void;
  dispose(): void;
}

interface Waiting {
  resolve(answer: NearbyAnswer): void;
  reject(error: unknown): void;
}

const MOST_REQUESTS = 8;
/** ms; a code takes its time to be found by the camera. */
const NEARBY_ANSWER_MS = 30_000;
const SCAN_MS = 120_000;
export const NO_NEARBY = '请更新手机平台以使用附近发现和扫码';
export const BUSY = '正在处理直连请求，请稍后重试';

/** The service of the app around the page. */
export function createNearbyBridge(host: AndroidHost | undefined, environment: Environment): NearbyService {
  const { events, clock } = environment;
  const timers = createTimers(clock);
  const waiting = new Map<string, Waiting>();
  const hearers = new Set<(event: NearbyAnswer) => void>();
  const available = typeof host?.directNearby === 'function';
  let isDisposed = false;
  let last = 0;

  const settle = (id: string, finish: (one: Waiting) => void) => {
    const one = waiting.get(id);
    if (!one) return;
    waiting.delete(id);
    timers.stop(id);
    finish(one);
  };
  const hear = (event: Event) => {
    const message = fieldsOf((event as CustomEvent).detail);
    if (message.type !== 'result') {
      for (const hearer of [...hearers]) hearer(message);
      return;
    }
    const { id, ok, error } = message;
    settle(String(id), ({ resolve, reject }) => {
      if (ok === true) resolve(message);
      else reject(new Error(typeof error === 'string' && error ? error : '直连操作未完成'));
    });
  };
  events.addEventListener('orv-direct-native', hear);
  return {
    available,
    async request(op, payload = {}) {
      if (!available || isDisposed) throw new Error(NO_NEARBY);
      if (waiting.size >= MOST_REQUESTS) throw new Error(BUSY);
      const id = `nearby-${++last}`;
      return new Promise((resolve, reject) => {
        waiting.set(id, { resolve, reject });
        const fail = (error: unknown) => settle(id, () => reject(error));
        const [patience, late] =
          op === 'scan' ? [SCAN_MS, '扫码已结束，请重试'] : [NEARBY_ANSWER_MS, '直连请求超时，请重试'];
        timers.start(id, patience, () => fail(new Error(late)));
        try {
          const isTaken = host?.directNearby?.(JSON.stringify({ ...payload, id, op })) === true;
          if (!isTaken) fail(new Error('当前直连服务不可用'));
        } catch (error) {
          fail(error);
        }
      });
    },
    subscribe(hearer) {
      hearers.add(hearer);
      return () => void hearers.delete(hearer);
    },
    dispose() {
      if (isDisposed) return;
      isDisposed = true;
      events.removeEventListener('orv-direct-native', hear);
      for (const id of [...waiting.keys()]) settle(id, ({ reject }) => reject(new Error('直连页面已关闭')));
      hearers.clear();
    },
  };
}
