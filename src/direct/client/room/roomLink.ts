import { type CompressedLink, type CompressedOptions, createCompressedLink } from '../codec/compressedLink';
import type { RoomSession } from './roomTypes';

/** A link as every room has them, with a codec worker of its own. */
export function openLink(session: RoomSession, listener: CompressedOptions['listener']): CompressedLink {
  const { options, rules, environment, hostSide } = session;
  const { permitted, iceServers, allowRelay, hmac, decodeFrames, codecWorker } = options;
  const { platform, version, digest } = rules;
  return createCompressedLink({
    rules: { platform, version, digest },
    hostSide,
    permitted,
    iceServers,
    allowRelay: allowRelay === true,
    environment,
    hmac,
    decodeFrames,
    worker: codecWorker(),
    listener,
  });
}
