import { utf8 } from '../../../network/wire/wireText';
import { isHexOfLength, toHex } from './fields';
import type { OfferInvitation } from './invitation';

/** The host app's own way to the same proof, where the page has none. */
export type NativeHmac = (secret: string, text: string) => string | Promise<string>;

/** Ties both descriptions to the secret of the offer: a changed one proves nothing. */
export async function invitationProof(
  { format, room, rules, expires, secret, sdp }: OfferInvitation,
  answerSdp: string,
  crypto: Crypto,
  hmac?: NativeHmac,
): Promise<string> {
  const { platform, version, digest } = rules;
  const text = JSON.stringify([format, room, platform, version, digest, expires, sdp, answerSdp]);
  if (canSign(crypto)) {
    const bytes = Uint8Array.from(secret.match(/../g) ?? [], (pair) => Number.parseInt(pair, 16));
    const key = await crypto.subtle.importKey('raw', bytes, { name: 'HMAC', hash: 'SHA-256' }, false, [
      'sign',
    ]);
    return toHex(new Uint8Array(await crypto.subtle.sign('HMAC', key, utf8(text))));
  }
  const proof = await hmac?.(secret, text);
  if (!isHexOfLength(proof, 64)) throw new Error('Invalid native RTC proof');
  return proof;
}

/** Browsers keep it from pages that are not secure. */
export function canSign(crypto: Partial<Crypto> | undefined): boolean {
  return typeof crypto?.subtle?.sign === 'function';
}

/** Takes the same time wherever the texts differ. */
export function isSameProof(a: string, b: string): boolean {
  let difference = a.length ^ b.length;
  for (let i = 0; i < a.length; i++) difference |= a.charCodeAt(i) ^ b.charCodeAt(i);
  return difference === 0;
}
