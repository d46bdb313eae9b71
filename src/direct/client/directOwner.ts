import type { DirectRules } from '../directRules';
import type { NativeHmac } from './invitation/proof';
import type { NearbyService } from './provider/nearbyBridge';

/** What the host of the page says of direct play. Only `true` itself counts. */
export interface DirectInfo {
  /** This device can. */
  available?: unknown;
  /** It may, now. */
  permitted?: unknown;
  rules: DirectRules;
  iceServers?: RTCIceServer[];
  allowRelay?: boolean;
}

/** Whoever brings direct play into the page. */
export interface DirectOwner {
  info(): DirectInfo;
  hmac?: NativeHmac;
  /** Asks whether the device still may. */
  refresh?(): Promise<unknown>;
  nearby?: NearbyService;
}

export function isAllowed({ available, permitted }: DirectInfo): boolean {
  return available === true && permitted === true;
}
