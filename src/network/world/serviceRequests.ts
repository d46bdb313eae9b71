export interface RequestOptions {
  method?: string;
  /** Travels as JSON. */
  data?: unknown;
  /** ms until the answer has been read. */
  timeout?: number;
}

/** Why a service gave no answer. The text is for the player. */
export class RequestFailure extends Error {
  constructor(
    text: string,
    /** The service can't be reached, or has a fault of its own; it hasn't refused. */
    readonly unavailable: boolean,
    readonly status?: number,
    options?: ErrorOptions,
  ) {
    super(text, options);
  }
}

const TIMEOUT = 10_000;

/** Asks a service of the page's own site, and answers its JSON. Fails with a `RequestFailure`. */
export async function requestJSON(
  url: string,
  { method = 'GET', data, timeout = TIMEOUT }: RequestOptions = {},
): Promise<unknown> {
  const { status, value } = await inTime(timeout, (signal) =>
    exchange(url, {
      method,
      credentials: 'same-origin',
      cache: 'no-store',
      ...(data !== undefined && {
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(data),
      }),
      ...(signal && { signal }),
    }),
  );
  if (status >= 200 && status < 300) return value;
  throw new RequestFailure(refusalOf(value), status === 0 || status >= 500, status);
}

/** Whether a failure says that there is nobody to ask. */
export function isUnavailable(failure: unknown): boolean {
  return failure instanceof Object && (failure as { unavailable?: unknown }).unavailable === true;
}

/** The service's refusal, or nothing when it never came to one. */
export function statusOf(failure: unknown): number | undefined {
  const status = failure instanceof Object ? (failure as { status?: unknown }).status : undefined;
  return typeof status === 'number' ? status : undefined;
}

async function exchange(url: string, request: RequestInit): Promise<{ status: number; value: unknown }> {
  const answer = await fetch(url, request);
  try {
    return { status: answer.status, value: await answer.json() };
  } catch (error) {
    // A refusal counts without its text.
    if (answer.status >= 400) return { status: answer.status, value: null };
    throw error;
  }
}

function refusalOf(value: unknown): string {
  const text = value instanceof Object ? (value as { error?: unknown }).error : null;
  return typeof text === 'string' && text !== '' ? text : '连接失败';
}

/** Older engines can't break a request off: there nobody waits for it any longer. */
async function inTime<Answer>(
  timeout: number,
  ask: (signal: AbortSignal | null) => Promise<Answer>,
): Promise<Answer> {
  const breaker = typeof AbortController === 'function' ? new AbortController() : null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new RequestFailure('连接超时，请检查网络', true));
      breaker?.abort();
    }, timeout);
  });
  try {
    return await Promise.race([ask(breaker?.signal ?? null), late]);
  } catch (error) {
    if (error instanceof RequestFailure) throw error;
    const cancelled = error instanceof Error && error.name === 'AbortError';
    throw new RequestFailure(cancelled ? '连接已取消' : '网络连接失败', true, undefined, { cause: error });
  } finally {
    clearTimeout(timer);
  }
}
