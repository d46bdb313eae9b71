import { isWhole } from '../../../rules/outsideRecord';
import {
  type InvitationRules,
  isHexOfLength,
  isRoomId,
  isSameBuild,
  normalizeRules,
  requireExactFields,
} from './fields';
import { checkDataSdp, MAX_SDP } from './sessionDescription';

/** Opens a room to one guest. Whoever has the text may come in. */
export interface OfferInvitation {
  format: string;
  type: 'offer';
  room: string;
  rules: InvitationRules;
  /** ms since 1970, by the host's clock. */
  expires: number;
  /** New for every offer. */
  secret: string;
  sdp: string;
}

/** The guest's answer. It proves that he has read the offer. */
export interface AnswerInvitation {
  format: string;
  type: 'answer';
  room: string;
  expires: number;
  proof: string;
  sdp: string;
}

interface Invitations {
  offer: OfferInvitation;
  answer: AnswerInvitation;
}

export const RTC_FORMAT = 'orv-rtc-1';
export const FRAMED_RTC_FORMAT = 'orv-rtc-zlib-1';
export const MAX_INVITATION = MAX_SDP + 2048;
/** ms. */
export const OFFER_LIFETIME = 120_000;

const FIELDS = {
  offer: ['format', 'type', 'room', 'rules', 'expires', 'secret', 'sdp'],
  answer: ['format', 'type', 'room', 'expires', 'proof', 'sdp'],
};

/** Reads a text that another device has written. `now`: an answer is only good in its time. */
export function parseInvitation<Type extends keyof Invitations>(
  text: unknown,
  type: Type,
  rules: InvitationRules,
  now: number,
  allowRelay: boolean,
  format: string,
): Invitations[Type] {
  if (typeof text !== 'string' || text.length > MAX_INVITATION) throw new Error('RTC invitation limit');
  const given = requireExactFields(JSON.parse(text), FIELDS[type]);
  const isWanted = given.format === format && given.type === type && isRoomId(given.room);
  if (!isWanted || !isInTime(given.expires, type === 'answer' ? now : null))
    throw new Error('RTC invitation expired or invalid');
  checkDataSdp(given.sdp, allowRelay);
  if (type === 'offer') {
    if (!isOfBuild(given.rules, rules) || !isHexOfLength(given.secret, 64))
      throw new Error('RTC rule identity mismatch');
  } else if (!isHexOfLength(given.proof, 64)) {
    throw new Error('Invalid RTC answer proof');
  }
  return given as unknown as Invitations[Type];
}

/** The clocks of two devices may differ, so only the host compares with his own. */
function isInTime(expires: unknown, now: number | null): boolean {
  if (!isWhole(expires, 1)) return false;
  return now === null || (expires > now && expires <= now + OFFER_LIFETIME);
}

function isOfBuild(given: unknown, own: InvitationRules): boolean {
  try {
    return isSameBuild(normalizeRules(given), own);
  } catch {
    return false;
  }
}
