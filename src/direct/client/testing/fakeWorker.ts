import { type CodecScope, serveCodec } from '../codec/codecWorker';

interface Scope {
  postMessage(message: unknown, transfer?: ArrayBuffer[]): void;
  onmessage: ((event: { data: never }) => void) | null;
}

/** A worker on the same thread. Messages are copied, and take their time, as between threads. */
export class FakeWorker {
  onmessage: ((event: { data: unknown }) => void) | null = null;
  onerror: ((event: unknown) => void) | null = null;
  onmessageerror: unknown = null;
  terminated = false;
  /** All that the page has said. */
  readonly told: Record<string, unknown>[] = [];
  readonly scope: Scope = {
    onmessage: null,
    postMessage: (message, transfer) => {
      const data = structuredClone(message, { transfer });
      queueMicrotask(() => !this.terminated && this.onmessage?.({ data }));
    },
  };

  postMessage(message: unknown, transfer: ArrayBuffer[] = []): void {
    const data = structuredClone(message, { transfer });
    this.told.push(data as Record<string, unknown>);
    queueMicrotask(() => !this.terminated && this.scope.onmessage?.({ data: data as never }));
  }
  terminate(): void {
    this.terminated = true;
  }
}

let codecRequests = 0;

export function codecWorker(): Worker & FakeWorker {
  const worker = new FakeWorker();
  const { scope } = worker;
  serveCodec(scope as CodecScope);
  const { onmessage, postMessage } = scope;
  scope.onmessage = (event) => {
    codecRequests++;
    onmessage?.(event);
  };
  scope.postMessage = (message, transfer) => {
    codecRequests--;
    postMessage(message, transfer);
  };
  return worker as unknown as Worker & FakeWorker;
}

/** Compression takes real time, however the clock of a test stands. */
export function codecsRest(): boolean {
  return codecRequests === 0;
}
