import type { AndroidHost } from '../../../page/handles/hosts';
import type { DirectInfo, DirectOwner } from '../directOwner';

const POLICY = '/api/platform/direct-policy';
const LONGEST_POLICY = 16_384;
const POLICY_ANSWER_MS = 2000;

/** Direct play as the app brings it. Nothing in an app that has none. */
export function nativeOwner(app: AndroidHost | undefined): DirectOwner | null {
  if (!app?.directInfo) return null;
  const owner: DirectOwner = {
    info: () => JSON.parse(app.directInfo?.() ?? '{}') as DirectInfo,
    refresh: () => fetchPolicy(app),
  };
  if (app.directHmac) owner.hmac = (secret, text) => app.directHmac?.(secret, text) ?? '';
  return owner;
}

/** The app checks who has signed it; the page only carries it. */
async function fetchPolicy(app: AndroidHost): Promise<void> {
  if (new URLSearchParams(location.search).get('platformMode') === 'offline') return;
  const breaker = new AbortController();
  const timer = setTimeout(() => breaker.abort(), POLICY_ANSWER_MS);
  try {
    const answer = await fetch(POLICY, { cache: 'no-store', signal: breaker.signal });
    if (!answer.ok) return;
    const policy = await answer.text();
    if (policy.length <= LONGEST_POLICY) app.directPolicy?.(policy);
  } finally {
    clearTimeout(timer);
  }
}
