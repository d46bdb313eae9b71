import { type CompressedLink, type CompressedOptions, createCompressedLink } from '../codec/compressedLink';
import { LEFT, type RoomSession } from './roomTypes';

/** ms that a guest gets for what was said to him before his host went. */
const FAREWELL = 3000;
const LOOK = 50;

/** A link as every room has them, with a codec worker of its own. */
export function openLink(session: RoomSession, listener: CompressedOptions['listener']): CompressedLink {
  const { options, rules, environment, hostSide } = session;
  const { permitted, iceServers, allowRelay, hmac, decodeFrames, codecWorker } = options;
  const { platform, version, digest } = rules;
  const { events } = environment;
  // No timer runs in a closed page: the others would wait for it until the line is found dead.
  const leave = () => link.close(LEFT);
  const link = createCompressedLink({
    rules: { platform, version, digest },
    hostSide,
    permitted,
    iceServers,
    allowRelay: allowRelay === true,
    environment,
    hmac,
    decodeFrames,
    worker: codecWorker(),
    listener: {
      ...listener,
      closed(reason) {
        events.removeEventListener('pagehide', leave);
        listener?.closed?.(reason);
      },
    },
  });
  events.addEventListener('pagehide', leave);
  return link;
}

/** Closes it once all that was said has left: a guest still has to hear how the battle has ended. */
export function leaveLink({ environment }: RoomSession, link: CompressedLink, reason: string): void {
  const { clock } = environment;
  const latest = clock.now() + FAREWELL;
  const look = () => {
    const status = link.status();
    const isSaid = status.codec.pendingPackets === 0 && status.link.bufferedBytes === 0;
    if (isSaid || clock.now() >= latest) link.close(reason);
    else clock.after(LOOK, look);
  };
  look();
}
