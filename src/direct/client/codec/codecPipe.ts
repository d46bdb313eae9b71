/*
 * Turns outgoing messages into frames and incoming frames back into messages, in order within each
 * direction. submit checks a message, books it as a job and queues it; the queues give it to the
 * worker or to a microtask on the page, and complete checks the result and hands it to the
 * listener. Nothing is handed out until the worker has answered init with a matching ready. An
 * incoming job ends once the listener has its message, an outgoing one only when delivered is
 * called with its job number. A fault caught on the way closes the pipe for good.
 */
import { recordOf } from '../../../rules/outsideRecord';
import { reasonOf } from '../../../rules/reasonOf';
import { MAX_STATE } from '../../directRules';
import { closeOnce } from '../closeOnce';
import { type Environment, pageEnvironment } from '../environment';
import type { LinkMessage } from '../link/sendQueue';
import { createTimers } from '../namedTimers';
import { CODEC_FORMAT, checkCodecPacket, codecLimit, readCodecFrame } from './codecFrame';
import { type CodecMetrics, countJob, newMetrics } from './codecMetrics';
import { type CodecJob, createCodecQueues, inlineResult, type JobKind } from './codecQueues';
import type { CodecAnswer, CodecRequest } from './codecWorker';

/** Frames the messages of one link and reads them again; the long ones in a thread of their own. */
export interface CodecPipe {
  /** False: the pipe is closed. */
  send(message: LinkMessage): boolean;
  receive(frame: LinkMessage): boolean;
  /** The link has sent the frame with this id. */
  delivered(id: unknown): void;
  /** Closes once all that has come is read: the last of it says how a battle has ended. */
  end(reason: string): void;
  status(): CodecStatus;
  close(reason?: string): void;
}

export interface CodecStatus {
  state: 'starting' | 'ready' | 'closed';
  /**
   * Includes frames already handed to the link but not yet reported as delivered.
   */
  pendingPackets: number;
  sendBytes: number;
  /**
   * Counts messages at their full size, not the compressed bytes that came in.
   */
  receiveBytes: number;
  timers: number;
  metrics: CodecMetrics;
}

/** A message as it came, or the packet that the worker has made of it. */
export interface DecodedMessage {
  /**
   * The receiving pipe's own job number, not an id chosen by the sender.
   */
  id: number;
  binary: boolean;
  data?: Uint8Array<ArrayBuffer>;
  value?: { type: string } & Record<string, unknown>;
  size?: number;
}

export interface CodecListener {
  /** Takes a frame for the link; anything but true ends the pipe. */
  encode(frame: LinkMessage): boolean;
  message?(message: DecodedMessage): void;
  /**
   * Gets the id that was given to send, not the job number on the frame.
   */
  sent?(id: unknown): void;
  closed?(reason: string): void;
}

export interface CodecOptions {
  /** The pipe owns it. */
  worker: Worker;
  hostSide: boolean;
  decodeFrames?: boolean;
  /**
   * Turns on the measuring of ms; bytes are counted either way.
   */
  profile?: boolean;
  environment?: Environment;
  listener: CodecListener;
}

type Output = { data: Uint8Array<ArrayBuffer> } | { value: DecodedMessage['value']; size: number };

/**
 * Holds for each direction on its own.
 */
const MOST_JOBS = 64;
/** ms for the worker to get ready, and for every job. */
const CODEC_ANSWER_MS = 10_000;
const SLOW = 'Direct codec slow peer; snapshot required';

export function createCodecPipe(options: CodecOptions): CodecPipe {
  const { worker, hostSide, listener, environment = pageEnvironment } = options;
  if (typeof worker?.postMessage !== 'function' || typeof hostSide !== 'boolean')
    throw new Error('Owned codec worker required');
  const { clock } = environment;
  // A host gets plain messages even if he asks for packets.
  const decodeFrames = options.decodeFrames === true && !hostSide;
  const profile = options.profile === true;
  const timers = createTimers(clock);
  const startBy = clock.now() + CODEC_ANSWER_MS;
  /** By id, and so by the time at which they expire. */
  const pending = new Map<number, CodecJob>();
  const load: Record<JobKind, { count: number; bytes: number }> = {
    encode: { count: 0, bytes: 0 },
    decode: { count: 0, bytes: 0 },
  };
  const metrics = newMetrics();
  let state: CodecStatus['state'] = 'starting';
  let lastJob = 0;
  let lastRequest = 0;
  let ending: string | null = null;

  // The handlers go before the worker is terminated, and queues, jobs and load are emptied, so a
  // late delivery or microtask finds a closed pipe and does nothing.
  const { close } = closeOnce(
    () => {
      state = 'closed';
      timers.stopAll();
      worker.onmessage = worker.onerror = worker.onmessageerror = null;
      worker.terminate();
      queues.clear();
      pending.clear();
      for (const kind of ['encode', 'decode'] as const) load[kind] = { count: 0, bytes: 0 };
    },
    (reason) => listener.closed?.(reason),
  );
  // Also answers false when the work has closed the pipe without throwing. So send is false if
  // posting its job to the worker fails further down.
  const guard = (work: () => void, fault?: string) => {
    try {
      work();
    } catch (error) {
      close(fault ?? reasonOf(error));
    }
    return state !== 'closed';
  };
  const post = (message: CodecRequest, transfer: ArrayBuffer[] = []) =>
    guard(() => worker.postMessage(message, transfer), 'Direct codec worker unavailable');

  const queues = createCodecQueues({
    hostSide,
    decodeFrames,
    isReady: () => state === 'ready',
    // The buffer is transferred, which leaves it unusable here, so the job lets go of it. Request
    // numbers are given at posting, not at queuing, because inline jobs never get one.
    post(job) {
      const { kind, binary, data } = job;
      if (!data) return;
      job.request = ++lastRequest;
      job.data = null;
      post({ type: kind, request: job.request, binary, data: data.buffer }, [data.buffer]);
    },
    runInline(job) {
      // The pipe may close before the microtask runs, so the state is checked again. complete
      // stays outside this guard to keep its own, more exact reasons.
      queueMicrotask(() => {
        if (state === 'closed') return;
        let data: Uint8Array<ArrayBuffer> | null = null;
        guard(() => {
          data = inlineResult(job);
        }, 'Direct codec worker unavailable');
        if (data) complete(job, { data });
      });
    },
  });

  // One timer serves all deadlines. Jobs get the same 10,000 ms and the map keeps their order, so
  // the first one left expires first. With a pipe made at 0 and a message sent at 3000, the timer
  // stands at 10,000 while starting and moves to 13,000 once the worker is ready.
  const watch = () => {
    timers.stop('deadline');
    if (state === 'closed') return;
    const [first] = pending.values();
    const limits = [...(state === 'starting' ? [startBy] : []), ...(first ? [first.expires] : [])];
    if (limits.length > 0) timers.start('deadline', Math.min(...limits) - clock.now(), () => close(SLOW));
  };

  const submit = (kind: JobKind, message: LinkMessage): boolean => {
    if (state === 'closed') return false;
    return guard(() => {
      const { data, binary, id } = message;
      // A host's messages may be as long as MAX_STATE whether he sends or the guest receives them;
      // the other direction is held to MAX_COMMAND.
      const limit = codecLimit(hostSide, kind === 'encode');
      const frame = kind === 'decode' ? readCodecFrame(data, binary, limit) : null;
      const size = frame ? frame.size : checkCodecPacket(message, limit);
      const fromHost = hostSide === (kind === 'encode');
      if (binary && !fromHost) throw new Error('Binary direct command forbidden');
      const { count, bytes } = load[kind];
      // For a compressed frame, size is what its header announces, so the backlog is bounded by
      // what the frames will grow to. The check comes before anything is booked.
      if (count >= MOST_JOBS || bytes + size > MAX_STATE)
        throw new Error('Direct codec backlog; snapshot required');
      load[kind] = { count: count + 1, bytes: bytes + size };
      // The data is copied because its whole buffer may be transferred to the worker: the caller
      // keeps his bytes, and a view into a larger buffer doesn't send its surroundings along.
      const job: CodecJob = {
        id: ++lastJob,
        kind,
        size,
        wireSize: data.length,
        binary,
        compressed: frame?.compressed === true,
        sourceId: id,
        expires: clock.now() + CODEC_ANSWER_MS,
        data: new Uint8Array(data),
        request: 0,
        output: false,
      };
      pending.set(job.id, job);
      queues.add(job);
      watch();
      queues.dispatch();
    });
  };

  const complete = (job: CodecJob, output: Output, duration?: number) => {
    guard(() => {
      const isEncoding = job.kind === 'encode';
      const size = isEncoding ? frameSize(job, output) : outputSize(job, output);
      // For an outgoing job this is the size written in the finished frame's header, which must
      // still be that of the message.
      if (size !== job.size) throw new Error('Direct codec output mismatch');
      if (!queues.finish(job)) throw new Error('Direct codec completion mismatch');
      countJob(metrics, job, 'data' in output ? output.data.length : 0, profile && duration);
      // Set before the listener is called, so that a delivery reported from within encode is
      // accepted.
      job.output = true;
      const { id, binary } = job;
      if (!isEncoding) {
        listener.message?.({ ...output, id, binary });
        finish(job);
      } else if (!('data' in output) || listener.encode({ data: output.data, binary, id }) !== true) {
        throw new Error('Direct compressed transport refused');
      }
      queues.dispatch();
    });
  };
  const frameSize = ({ binary }: CodecJob, output: Output) =>
    readCodecFrame('data' in output && output.data, binary, codecLimit(hostSide, true)).size;
  const outputSize = ({ binary }: CodecJob, output: Output) =>
    'data' in output
      ? checkCodecPacket({ data: output.data, binary }, codecLimit(hostSide, false))
      : output.size;
  const finish = (job: CodecJob) => {
    // The listener may have closed the pipe while it took the message. The job is gone then, and
    // counting it down again would make the load negative.
    if (!pending.delete(job.id)) return;
    const { count, bytes } = load[job.kind];
    load[job.kind] = { count: count - 1, bytes: bytes - job.size };
    watch();
    if (ending !== null) end(ending);
  };
  // Only unread incoming jobs hold up the closing; undelivered sends don't. finish calls this
  // again after each job until none is left to read.
  const end = (reason: string) => {
    ending = reason;
    if (load.decode.count === 0) close(reason);
  };

  const hear = (answer: CodecAnswer) => {
    if (state === 'starting') {
      const isReady = answer?.type === 'ready' && answer.format === CODEC_FORMAT;
      if (!isReady || (decodeFrames && answer.decodeFrames !== true))
        throw new Error('Direct codec handshake mismatch');
      state = 'ready';
      watch();
      queues.dispatch();
      return;
    }
    // Answers carry no job number, only the request, and must come in the order of posting.
    // Without a waiting job both request numbers could be undefined and equal, so the job itself
    // is tested too.
    const job = queues.atWorker();
    const isAnswer = answer?.type === 'result' && answer.request === job?.request;
    if (!job || !isAnswer || answer.binary !== job.binary) throw new Error('Direct codec response mismatch');
    complete(job, outputOf(job, answer), answer.duration);
  };
  const outputOf = ({ kind, size }: CodecJob, answer: CodecAnswer & { type: 'result' }): Output => {
    if (kind === 'decode' && decodeFrames) {
      const value = recordOf(answer.value);
      if (typeof value?.type !== 'string' || answer.size !== size)
        throw new Error('Direct codec decoded output mismatch');
      return { value: value as DecodedMessage['value'], size };
    }
    if (!(answer.data instanceof ArrayBuffer)) throw new Error('Direct codec response mismatch');
    return { data: new Uint8Array(answer.data) };
  };

  worker.onmessage = ({ data }) => void guard(() => hear(data));
  worker.onerror = worker.onmessageerror = () => close('Direct codec worker failed');
  // The start deadline runs even if nothing is ever sent. If posting init fails, closed is called
  // before the caller has the pipe.
  watch();
  post({ type: 'init', hostSide, decodeFrames, profile });
  return {
    send: (message) => submit('encode', message),
    receive: (frame) => submit('decode', frame),
    delivered(id) {
      if (state === 'closed') return;
      const job = pending.get(id as number);
      if (job?.kind !== 'encode' || !job.output) {
        close('Direct codec delivery mismatch');
        return;
      }
      // The load is freed first, so a listener that sends again from sent finds the room.
      finish(job);
      guard(() => listener.sent?.(job.sourceId), 'Direct codec delivery failed');
    },
    end,
    status: () => ({
      state,
      pendingPackets: pending.size,
      sendBytes: load.encode.bytes,
      receiveBytes: load.decode.bytes,
      timers: timers.count(),
      metrics: { ...metrics },
    }),
    close: (reason = 'Direct codec closed') => close(reason),
  };
}
