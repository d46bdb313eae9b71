import { utf8 } from '../../../network/wire/wireText';
import { fromBase64, toBase64 } from '../../../page/base64';
import { fieldsOf } from '../../../rules/outsideRecord';
import { openResumeStore } from '../../resumeStore';

/** Proves that a player comes from the same device as before. */
export interface SeatProof {
  /** The device's public key. */
  key: string;
  /** The battle in which the player is; empty for none. */
  match: string;
  signature: string;
}

const SIGNER_ALGORITHM = { name: 'ECDSA', namedCurve: 'P-256' };
const SIGNATURE_ALGORITHM = { name: 'ECDSA', hash: 'SHA-256' };
/** Characters of a key, and of a signature. */
const LENGTH = 88;

let signer: Promise<CryptoKeyPair> | null = null;

/** The device's own pair of keys. Its private part can't be read out of the browser. */
function loadSigner(): Promise<CryptoKeyPair> {
  signer ??= findSigner();
  return signer;
}

async function findSigner(): Promise<CryptoKeyPair> {
  const store = openResumeStore();
  const stored = (await store.read('signer')) as CryptoKeyPair | undefined;
  if (stored) return stored;
  const made = await crypto.subtle.generateKey(SIGNER_ALGORITHM, false, ['sign', 'verify']);
  await store.writeResume(() => ({ signer: made }));
  return made;
}

export async function signSeat(room: string, match: string, keys = loadSigner()): Promise<SeatProof> {
  const { publicKey, privateKey } = await keys;
  const key = await crypto.subtle.exportKey('raw', publicKey);
  const signature = await crypto.subtle.sign(SIGNATURE_ALGORITHM, privateKey, seatPayload(room, match));
  return { key: toBase64(new Uint8Array(key)), match, signature: toBase64(new Uint8Array(signature)) };
}

/** Keeps of what another device has sent only what can be a proof. */
export function readProof(value: unknown): SeatProof | undefined {
  const { key, match, signature } = fieldsOf(value);
  const isProof = isLong(key) && isLong(signature) && typeof match === 'string' && match.length <= LENGTH;
  return isProof ? { key, match, signature } : undefined;
}

/** Fails when the proof can't even be read. */
export async function verifySeat(proof: unknown, room: string, match: string): Promise<boolean> {
  const given = fieldsOf(proof);
  if (given.match !== match || !isLong(given.key) || !isLong(given.signature)) return false;
  const key = await crypto.subtle.importKey('raw', fromBase64(given.key), SIGNER_ALGORITHM, true, ['verify']);
  return crypto.subtle.verify(
    SIGNATURE_ALGORITHM,
    key,
    fromBase64(given.signature),
    seatPayload(room, match),
  );
}

function isLong(value: unknown): value is string {
  return typeof value === 'string' && value.length === LENGTH;
}

function seatPayload(room: string, match: string): Uint8Array<ArrayBuffer> {
  return utf8(JSON.stringify(['orv-seat-1', room, match]));
}
