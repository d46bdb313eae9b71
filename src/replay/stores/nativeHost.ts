import { uid } from '../recordingIds';
import { LOW_SPACE } from './recordingStore';

/** The way of an app's bridge to its recordings. */
export interface NativeHost {
  /** False: refused. Else the answer comes as an event with the same ticket. */
  replayRequest(ticket: string, request: string): boolean;
}

interface Answer {
  ticket: string;
  ok: boolean;
  value?: unknown;
  lowSpace?: boolean;
}

const ANSWER = 'orv-replay-result';
const HOST_ANSWER_MS = 15_000;

export function nativeHost(): NativeHost | null {
  const bridge = globalThis.OrvaneAndroid;
  return bridge?.replayRequest ? (bridge as NativeHost) : null;
}

export function requestNatively(host: NativeHost, request: string): Promise<unknown> {
  const ticket = uid();
  return new Promise((resolve, reject) => {
    const onAnswer = (event: Event) => {
      const answer: Partial<Answer> = (event as CustomEvent).detail ?? {};
      if (answer.ticket !== ticket) return;
      settle();
      if (answer.ok === true) resolve(answer.value);
      else reject(new Error(answer.lowSpace === true ? LOW_SPACE : '本地回看读写失败'));
    };
    const timer = setTimeout(() => {
      settle();
      reject(new Error('本地回看读写超时'));
    }, HOST_ANSWER_MS);
    const settle = () => {
      clearTimeout(timer);
      removeEventListener(ANSWER, onAnswer);
    };
    addEventListener(ANSWER, onAnswer);
    if (host.replayRequest(ticket, request) === false) {
      settle();
      reject(new Error('本地回看不可用'));
    }
  });
}
