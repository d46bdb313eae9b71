/** How a peer connection looks for its way. */
export interface TrustedIce extends RTCConfiguration {
  iceServers: RTCIceServer[];
}

const MOST_SERVERS = 4;
const MOST_URLS = 8;
const LONGEST = 256;
const HOST = String.raw`([a-z0-9]([a-z0-9.-]*[a-z0-9])?|\[[0-9a-f:]+\])`;
/**
 * 'turn:a.example:3478?transport=udp' fits, and so does 'TURN:[::1]', as case doesn't matter. A
 * path, a user name or a port of six digits doesn't.
 */
const URL_FORM = new RegExp(`^(stuns?|turns?):${HOST}(:\\d{1,5})?(\\?transport=(udp|tcp))?$`, 'i');

/** Servers that relay what is said need the permission to do so, and a login. */
export function normalizeIceServers(list: unknown, allowRelay: unknown): TrustedIce {
  if (!Array.isArray(list) || list.length > MOST_SERVERS || typeof allowRelay !== 'boolean')
    throw new Error('Invalid trusted ICE configuration');
  // Counts addresses over all servers together: five in the first and four in the second make 9,
  // and the second one throws.
  let total = 0;
  const iceServers = list.map((entry: unknown) => {
    if (typeof entry !== 'object' || entry === null) throw new Error('Invalid ICE server');
    const { urls: given, username, credential } = entry as Record<string, unknown>;
    const urls: unknown[] = Array.isArray(given) ? given : [given];
    total += urls.length;
    if (urls.length === 0 || total > MOST_URLS) throw new Error('ICE server limit');
    for (const url of urls) {
      if (typeof url !== 'string' || url.length > LONGEST || !URL_FORM.test(url))
        throw new Error('Invalid ICE URL');
      // The pattern also catches turns:. One relay address without permission or login rejects the
      // whole list.
      if (/^turn/i.test(url) && !(allowRelay && isSecret(username) && isSecret(credential)))
        throw new Error('Relay requires explicit permission and credentials');
    }
    // Only these fields are carried over. Without a username the credential is dropped too.
    return { urls: urls as string[], ...(username ? { username, credential } : {}) } as RTCIceServer;
  });
  return { iceServers, iceTransportPolicy: 'all', iceCandidatePoolSize: 0 };
}

function isSecret(value: unknown): boolean {
  return typeof value === 'string' && value.length >= 1 && value.length <= LONGEST;
}
