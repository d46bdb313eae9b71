/**
 * Checks and rewrites descriptions of WebRTC data connections line by line. checkDataSdp throws on
 * whatever doesn't fit and returns a good text unchanged. toLegacySctpSdp never throws for a fault
 * in the text but gives it back as it was.
 */
export const MAX_SDP = 48 * 1024;

const MOST_LINES = 512;
const MOST_CANDIDATES = 64;
const FINGERPRINT = /^a=fingerprint:sha-256 [0-9a-f]{2}(:[0-9a-f]{2}){31}$/i;
const RELAY = / typ relay( |$)/;
const DATA_CHANNEL = /^(m=application \d+ )UDP\/DTLS\/SCTP webrtc-datachannel$/;

/** Lets only connections through that carry data and nothing else. */
export function checkDataSdp(sdp: unknown, allowRelay = true): string {
  if (typeof sdp !== 'string' || sdp.length > MAX_SDP || !sdp.startsWith('v=0\r\n'))
    throw new Error('Invalid RTC SDP');
  const lines = sdp.split('\r\n');
  const media = linesOf(lines, 'm=');
  const fingerprints = linesOf(lines, 'a=fingerprint:');
  const candidates = linesOf(lines, 'a=candidate:');
  // A second section of any kind, such as video beside the application one, is refused.
  const isData = media.length === 1 && media[0].startsWith('m=application ');
  const isProven = fingerprints.length === 1 && FINGERPRINT.test(fingerprints[0]);
  if (lines.length > MOST_LINES || !isData || !isProven || candidates.length > MOST_CANDIDATES)
    throw new Error('RTC data-only fingerprint required');
  if (!allowRelay && candidates.some((line) => RELAY.test(line)))
    throw new Error('RTC relay requires explicit permission');
  return sdp;
}

/** Writes a data channel as older engines do; newer ones read that too. */
export function toLegacySctpSdp(sdp: string): string {
  const lines = sdp.split('\r\n');
  const media = lines.findIndex((line) => DATA_CHANNEL.test(line));
  const ports = linesOf(lines, 'a=sctp-port:');
  const port = /^a=sctp-port:(\d+)$/.exec(ports[0] ?? '')?.[1];
  // With no readable port Number gives NaN, which fails both comparisons.
  const isPort = ports.length === 1 && Number(port) >= 1 && Number(port) <= 65535;
  if (media < 0 || !isPort || linesOf(lines, 'a=sctpmap:').length > 0) return sdp;
  // With port 5000, 'm=application 9 UDP/DTLS/SCTP webrtc-datachannel' becomes 'm=application 9
  // DTLS/SCTP 5000'. The port line must change with it, as the channel's name now stands there.
  lines[media] = lines[media].replace(DATA_CHANNEL, `$1DTLS/SCTP ${port}`);
  lines[lines.indexOf(ports[0])] = `a=sctpmap:${port} webrtc-datachannel 1024`;
  return lines.join('\r\n');
}

function linesOf(lines: readonly string[], start: string): string[] {
  return lines.filter((line) => line.startsWith(start));
}
