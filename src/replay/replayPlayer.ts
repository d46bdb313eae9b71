import type { BattleState } from '../records/battleTypes';
import type { RecordedCamera } from '../view/camera/cameraTypes';
import { applyFrame } from './applyFrame';
import type { Archive } from './archive';
import { clone } from './copyRule';
import type { RecordingChunk, RecordingFrame, RecordingMeta, RecordingPart } from './recordingTypes';
import { type ActorBlend, blendActors, blendCamera, moveActors, type PlacedFrame } from './replayBlend';
import { type EventStretch, happenedBy, joinEvents, lastEvents, projectilesInFlight } from './replayEvents';
import { checkChunk } from './validateBattleFile';

/**
 * Shows a recording in a battle record at any time of the battle. Between two samples actors and camera
 * move on smoothly. Seeks may overlap: only the newest one writes.
 */
export class Player {
  /** Battle time. */
  readonly duration: number;
  time = 0;
  /** For the one who moves the time on. */
  playing = false;
  closed = false;
  /** The recorded view at `time`. */
  camera: RecordedCamera | null = null;
  private readonly cache = new Map<number, Promise<RecordingChunk>>();
  private token = 0;
  private frame: RecordingFrame | null = null;
  private blend: ActorBlend[] | null = null;
  private stretch: EventStretch | null = null;

  constructor(
    readonly archive: Pick<Archive, 'store'>,
    readonly meta: RecordingMeta,
    public state: BattleState | null,
  ) {
    this.duration = meta.parts[meta.parts.length - 1]?.end ?? 0;
  }

  /** Answers nothing when a newer seek or the end of the replay came in between. */
  async seek(seconds: number): Promise<BattleState | undefined> {
    if (this.closed) return undefined;
    const token = ++this.token;
    const t = Math.min(Math.max(seconds, 0), this.duration);
    const index = partAt(this.meta.parts, t);
    for (const cached of this.cache.keys()) if (Math.abs(cached - index) > 1) this.cache.delete(cached);
    const chunk = await this.load(index);
    if (!chunk || token !== this.token) return undefined;

    const [before, after] = [this.load(index - 1), this.load(index + 1)];
    // Read ahead: only a seek that needs the next chunk fails with it.
    after.catch(() => {});
    const place = frameAt(chunk.frames, t);
    const previous = await before;
    const isLast = place === chunk.frames.length - 1;
    const nextChunk = isLast ? await after : chunk;
    if (token !== this.token || !this.state) return undefined;

    const shown = { chunk, frame: chunk.frames[place] };
    const next = nextChunk && { chunk: nextChunk, frame: nextChunk.frames[isLast ? 0 : place + 1] };
    this.show(this.state, shown, next, t);
    // What happens between the last frame of a chunk and the next one's first is written in the next one.
    this.stretch = joinEvents([previous, chunk, isLast ? nextChunk : null], this.stretch);
    showEvents(this.state, this.stretch, shown.frame, t);
    return this.state;
  }

  /** Null outside the recording. Several who ask for the same chunk share one reading. */
  async load(index: number): Promise<RecordingChunk | null> {
    const part = this.meta.parts[index];
    if (!part) return null;
    const cached = this.cache.get(index);
    if (cached) return cached;
    const reading = this.archive.store.readChunk(this.meta.id, part.index, 'playback').then((chunk) => {
      checkChunk(chunk);
      return chunk;
    });
    this.cache.set(index, reading);
    return reading;
  }

  close(): void {
    this.closed = true;
    this.playing = false;
    this.token++;
    this.cache.clear();
    this.frame = null;
    this.blend = null;
    this.stretch = null;
    this.state = null;
    this.camera = null;
  }

  private show(s: BattleState, shown: PlacedFrame, next: PlacedFrame | null, t: number): void {
    const { chunk, frame } = shown;
    if (frame !== this.frame) {
      applyFrame(s, chunk, frame);
      this.frame = frame;
      this.blend = null;
    }
    this.time = t;
    s.elapsed = t;
    this.camera = clone(frame.camera);
    if (!next || next.frame.t <= frame.t) return;
    const alpha = Math.min(Math.max((t - frame.t) / (next.frame.t - frame.t), 0), 1);
    if (frame.camera && next.frame.camera) this.camera = blendCamera(frame.camera, next.frame.camera, alpha);
    this.blend ??= blendActors(s, next);
    moveActors(this.blend, alpha);
  }
}

function showEvents(s: BattleState, stretch: EventStretch, { projectiles }: RecordingFrame, t: number): void {
  const happened = happenedBy(stretch, t);
  const events = lastEvents(stretch, happened);
  s.events = events as unknown as BattleState['events'];
  s.eventSequence = events[events.length - 1]?.id ?? 0;
  const flying = projectilesInFlight(stretch, happened, projectiles, t);
  s.projectiles = flying as unknown as BattleState['projectiles'];
}

/** The last part that has begun by then, or the first one. Where two parts meet, the later one knows more. */
function partAt(parts: readonly RecordingPart[], t: number): number {
  const next = parts.findIndex(({ start }) => start > t);
  return next === -1 ? parts.length - 1 : Math.max(next - 1, 0);
}

/** The last frame at or before the time, or the first one. */
function frameAt(frames: readonly RecordingFrame[], t: number): number {
  let index = 0;
  while (index + 1 < frames.length && frames[index + 1].t <= t) index++;
  return index;
}
