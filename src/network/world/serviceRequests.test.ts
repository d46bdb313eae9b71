/*
 * Checks which text, unavailable flag and status requestJSON gives to refusals, unreadable
 * answers, lost connections and timeouts. Each test puts a stub in the place of fetch, and fake
 * timers let the timeout pass without a real wait.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { requestJSON } from './serviceRequests';

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Makes a new Response at each call, since a body can be read only once.
 */
const answer = (status: number, body: string) => async () => new Response(body, { status });
const fails = (name: string) => async () => {
  throw new DOMException('', name);
};

// Each row holds the stub and then the expected text, unavailable flag and status. The same HTML
// body gives two results: with 404 the refusal counts and keeps its status, with 200 the parse
// error becomes a connection failure without one.
test.each([
  ['a refusal', answer(409, '{"error": "房间已满"}'), ['房间已满', false, 409]],
  ['a refusal without a text', answer(404, '<html>'), ['连接失败', false, 404]],
  ['a fault of the service', answer(503, '{}'), ['连接失败', true, 503]],
  ['an answer that can not be read', answer(200, '<html>'), ['网络连接失败', true, undefined]],
  ['no connection', fails('NetworkError'), ['网络连接失败', true, undefined]],
  ['a page that goes', fails('AbortError'), ['连接已取消', true, undefined]],
])('%s fails with what the player should read', async (_, fetch, [text, unavailable, status]) => {
  vi.stubGlobal('fetch', fetch);
  const failure = await requestJSON('/x').catch((error: unknown) => error);
  expect(failure).toMatchObject({ message: text, unavailable, status });
});

test.each([
  ['breaks off', true],
  ['is no longer waited for where the engine can not break it off', false],
])('a request that takes too long %s', async (_, breaksOff) => {
  // requestJSON looks for AbortController at each request, so taking it away here is enough to
  // test the way without a signal.
  if (!breaksOff) vi.stubGlobal('AbortController', undefined);
  let signal: AbortSignal | undefined;
  vi.stubGlobal('fetch', async (_: string, request: RequestInit) => {
    signal = request.signal ?? undefined;
    // The head is there at once; the body never comes.
    return new Response(new ReadableStream());
  });
  // The catch is attached before the clock moves. Otherwise the rejection would come while nobody
  // handles it.
  const failure = requestJSON('/x', { timeout: 4000 }).catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(4000);
  expect(await failure).toMatchObject({ message: '连接超时，请检查网络', unavailable: true });
  // Without an AbortController the request carries no signal at all, so there is nothing to read
  // here.
  expect(signal?.aborted).toBe(breaksOff ? true : undefined);
});
