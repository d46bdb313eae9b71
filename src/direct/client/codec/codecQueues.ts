import { textOf } from '../../../network/wire/wireText';
import { FRAME_HEADER } from '../link/chunks';
import { plainCodecFrame } from './codecFrame';

export type JobKind = 'encode' | 'decode';

/** One message on its way through the pipe. */
export interface CodecJob {
  readonly id: number;
  readonly kind: JobKind;
  /** Bytes of the message, and of what came in. */
  readonly size: number;
  readonly wireSize: number;
  readonly binary: boolean;
  readonly compressed: boolean;
  /** What its sender wants to hear again. */
  readonly sourceId: unknown;
  /** ms. */
  readonly expires: number;
  /** The worker gets it to keep. */
  data: Uint8Array<ArrayBuffer> | null;
  /** Number of the request, once the worker has it. */
  request: number;
  /** The result has been handed on. */
  output: boolean;
}

/** Who has which job. Jobs of one kind never overtake each other. */
export interface CodecQueues {
  add(job: CodecJob): void;
  /** Hands out all jobs whose turn it is. */
  dispatch(): void;
  /** The job that the worker has to answer next. */
  atWorker(): CodecJob | undefined;
  /** Whether it was this job's turn to be done. */
  finish(job: CodecJob): boolean;
  clear(): void;
}

interface Side {
  hostSide: boolean;
  decodeFrames: boolean;
  isReady(): boolean;
  /** To the worker. */
  post(job: CodecJob): void;
  /** On this page, as soon as the current call has returned. */
  runInline(job: CodecJob): void;
}

/** Shorter messages aren't worth the way to the worker. */
const SHORT = 1024;
const MOST_DECODING = 4;

export function createCodecQueues(side: Side): CodecQueues {
  const { hostSide, decodeFrames } = side;
  const queues: Record<JobKind, CodecJob[]> = { encode: [], decode: [] };
  // What players wait for most: a host for their commands, a guest for his own to leave.
  const primary = hostSide ? 'decode' : 'encode';
  const secondary = hostSide ? 'encode' : 'decode';
  let exclusive: CodecJob | null = null;
  let inline: CodecJob | null = null;
  let decoding: CodecJob[] = [];

  const isInline = ({ kind, size, compressed }: CodecJob) => {
    if (kind === 'decode' && !hostSide && decodeFrames) return false;
    return (kind === primary || size < SHORT) && !compressed;
  };
  const start = (queue: CodecJob[], job: CodecJob) => {
    queue.shift();
    if (isInline(job)) {
      inline = job;
      side.runInline(job);
      return;
    }
    if (!hostSide && job.kind === 'decode') decoding.push(job);
    else exclusive = job;
    side.post(job);
  };
  const dispatch = () => {
    if (!side.isReady() || inline) return;
    const [first] = queues[primary];
    if (first && isInline(first) && exclusive?.kind !== primary) {
      start(queues[primary], first);
      return;
    }
    while (side.isReady() && !inline && !exclusive && decoding.length < MOST_DECODING) {
      const queue = queues[primary].length > 0 ? queues[primary] : queues[secondary];
      const [job] = queue;
      const mustWait = decoding.length > 0 && (job?.kind !== 'decode' || isInline(job));
      if (!job || mustWait) return;
      start(queue, job);
    }
  };
  return {
    add: (job) => void queues[job.kind].push(job),
    dispatch,
    atWorker: () => exclusive ?? decoding[0],
    finish(job) {
      if (job === exclusive) exclusive = null;
      else if (job === inline) inline = null;
      else if (job === decoding[0]) decoding.shift();
      else return false;
      return true;
    },
    clear() {
      queues.encode = [];
      queues.decode = [];
      decoding = [];
      exclusive = inline = null;
    },
  };
}

/** Does a job that needs no compression. Throws at what is no text. */
export function inlineResult({ kind, data, binary }: CodecJob): Uint8Array<ArrayBuffer> {
  if (!data) throw new Error('Direct codec data is gone');
  const message = kind === 'encode' ? data : data.slice(FRAME_HEADER);
  if (!binary) textOf(message);
  return kind === 'encode' ? plainCodecFrame(message, binary) : message;
}
