/*
 * Joins an RTC link and a codec pipe into one link. A message passes through the pipe, which
 * frames it and gives it to the link; incoming frames take the way back, and delivery reports
 * return through the pipe to the sender. The two halves end together, except that a pipe may first
 * finish reading after its link has closed.
 */
import { reasonOf } from '../../../rules/reasonOf';
import { closeOnce } from '../closeOnce';
import type { LinkListener, LinkOptions, LinkStatus, PeerLink } from '../link/linkTypes';
import { createRtcLink } from '../link/peerLink';
import { type CodecPipe, type CodecStatus, createCodecPipe, type DecodedMessage } from './codecPipe';

/** The link of a room: what is long travels compressed. */
export interface CompressedLink extends Omit<PeerLink, 'status'> {
  status(): CompressedStatus;
}

export interface CompressedStatus {
  link: LinkStatus;
  codec: CodecStatus;
}

export interface CompressedOptions extends Omit<LinkOptions, 'framed' | 'listener'> {
  worker: Worker;
  hostSide: boolean;
  profile?: boolean;
  /** A guest's battles come read. */
  decodeFrames?: boolean;
  listener?: Omit<LinkListener, 'message'> & { message?(message: DecodedMessage): void };
}

export function createCompressedLink(options: CompressedOptions): CompressedLink {
  const { worker, hostSide, profile, decodeFrames, listener = {}, ...linkOptions } = options;
  let link: PeerLink | null = null;
  let codec: CodecPipe | null = null;
  // Either half can bring this about, and the other is closed with the same reason.
  const ending = closeOnce(
    (reason) => {
      codec?.close(reason);
      link?.close(reason);
    },
    (reason) => listener.closed?.(reason),
  );
  const { close } = ending;
  try {
    const made = createRtcLink({
      ...linkOptions,
      framed: true,
      listener: {
        opened: () => listener.opened?.(),
        // The link is made before the pipe, so codec can still be null when a callback comes.
        message: (frame) => void codec?.receive(frame),
        sent: (id) => codec?.delivered(id),
        // Frames that have already come are still read; the pipe then closes and calls close
        // itself. Without a pipe there is nothing to wait for.
        closed: (reason) => (codec ? codec.end(reason) : close(reason)),
      },
    });
    link = made;
    const { environment } = linkOptions;
    const pipe = createCodecPipe({
      ...{ worker, hostSide, profile, decodeFrames, environment },
      listener: {
        // The link's answer goes back to the pipe, which closes unless it is true.
        encode: (frame) => made.send(frame),
        message: (message) => listener.message?.(message),
        sent: (id) => listener.sent?.(id),
        closed: close,
      },
    });
    codec = pipe;
    return join(made, pipe, hostSide, ending);
  } catch (error) {
    // The worker is terminated here as well, since a pipe that was never made can't do it.
    close(reasonOf(error));
    worker?.terminate?.();
    throw error;
  }
}

function join(
  link: PeerLink,
  codec: CodecPipe,
  hostSide: boolean,
  { close }: { close(reason: string): void },
): CompressedLink {
  // Hosts offer and accept, guests answer. A call from the wrong side closes the whole link, and
  // the async methods turn the error into a rejected promise.
  const on = (side: boolean) => {
    if (hostSide === side) return;
    close('Direct session seat mismatch');
    throw new Error('Direct session seat mismatch');
  };
  return {
    async offer(room) {
      on(true);
      return link.offer(room);
    },
    async answer(offer, byHand) {
      on(false);
      return link.answer(offer, byHand);
    },
    async accept(answer) {
      on(true);
      return link.accept(answer);
    },
    send(message) {
      const { state } = link.status();
      // While the last words of the other side are read, nobody hears an answer.
      const isEnding = state === 'closed' && codec.status().state !== 'closed';
      // While ending, the message is dropped but true is answered, so the caller doesn't take it
      // for a failure. Before the link is open the answer is false, and nothing closes.
      return isEnding || (state === 'open' && codec.send(message));
    },
    route: () => link.route(),
    status: () => ({ link: link.status(), codec: codec.status() }),
    close: (reason = 'RTC closed') => close(reason),
  };
}
