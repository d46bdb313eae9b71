import type { BattleModel } from '../battle/battleModel';
import type { BattleEvent } from '../records/battleEvents';
import type { BattleState } from '../records/battleTypes';
import type { RecordedCamera } from '../view/camera/cameraTypes';
import { type ActiveRecording, beginAnew, isOpen, newRecording } from './activeRecording';
import { tally } from './combatTally';
import { clone } from './copyRule';
import { hold } from './heldRecordings';
import { type Press, pressHere } from './pressChunk';
import { recordedBattle } from './recordedBattle';
import { exportRecording, importRecording, listRecordings } from './recordingFiles';
import { sessionId } from './recordingIds';
import { type BattleFile, MAX_EVENTS, MAX_RECORDING, playable, type RecordingMeta } from './recordingTypes';
import { forgetUnseen, openChunk, recordEvent, sampleBattle, summarise } from './sampleBattle';
import { chooseStore } from './stores/chooseStore';
import type { RecordingStore } from './stores/recordingStore';

/** Battle seconds from one sample to the next. */
const SAMPLE_PERIOD = 0.5;
/** The battle's clock is a sum of small steps: ten of them may miss half a second by a hair. */
const HAIR = 1e-6;
/** A sample comes that late only when nobody takes any. */
const OVERDUE = 1;
const CHUNK_FRAMES = 8;
/** A store that is so many chunks behind will not catch up. */
const MAX_PENDING = 3;

export interface ArchiveOptions {
  store?: RecordingStore;
  /** The camera that the frames keep for a battle. */
  camera?: (s: BattleState) => RecordedCamera | null;
  session?: string;
  /** Makes of a full chunk what the store keeps. A page has it done in another thread. */
  press?: Press;
  /** Hears the message of every recording that fails. */
  onError?: (message: string) => void;
}

/**
 * Records every battle of the page, without a clock of its own: it hears all events and is called after the
 * steps. Calls during a battle return at once. A failure stops that one recording and leaves what is stored.
 */
export class Archive {
  readonly store: RecordingStore;
  readonly session: string;
  /** The battles that are still being recorded. One of which nothing was seen yet may be a mere trial of a save. */
  readonly active = new Set<BattleState>();
  private readonly records = new WeakMap<BattleState, ActiveRecording>();
  private readonly writes = new Set<Promise<void>>();
  /** Memory of chunks that are stored, for the next ones. */
  private readonly spareCells: Float64Array<ArrayBuffer>[] = [];
  private readonly camera: (s: BattleState) => RecordedCamera | null;
  private readonly press: Press;
  private readonly onError: (message: string) => void;

  constructor(
    readonly model: BattleModel,
    {
      store = chooseStore(),
      camera = () => null,
      session = sessionId(),
      press = pressHere,
      onError = () => {},
    }: ArchiveOptions = {},
  ) {
    this.store = store;
    this.session = session;
    this.camera = camera;
    this.press = press;
    this.onError = onError;
    this.prune().catch((error: Error) => onError(error.message));
    this.follow(model);
  }

  private follow(model: BattleModel): void {
    model.observeEvents((s, event) => {
      try {
        this.event(s, event);
      } catch (error) {
        this.fail(this.recordOf(s), error);
      }
    });
    const dispose = model.dispose;
    model.dispose = (s) => {
      try {
        this.finish(s);
      } catch (error) {
        console.error('回看保存未完成', error);
      }
      dispose(s);
    };
  }

  event(record: BattleState, event: BattleEvent): void {
    const s = recordedBattle(record);
    const recording = s && this.ensure(s);
    if (!recording || !isOpen(recording) || s.isReplay) return;
    recordEvent(s, recording.chunk, event);
    if (recording.chunk.events > MAX_EVENTS) {
      // Somebody fast-forwards the battle, and takes no samples. It is only long, not too much to record.
      if (s.elapsed > recording.nextSample + OVERDUE) forgetUnseen(recording.chunk);
      else {
        this.fail(recording, new Error('战局事件过密，已停止记录以保护游戏性能'));
        return;
      }
    }
    tally(recording.meta, s, event);
  }

  /** Call it after every step; a sample is only taken when one is due, or at once when it is forced. */
  sample(record: BattleState, force = false): void {
    const s = recordedBattle(record);
    const recording = s && this.ensure(s);
    if (!recording || !isOpen(recording) || s.isReplay) return;
    if (!force && (s.elapsed === recording.lastSample || s.elapsed < recording.nextSample - HAIR)) return;
    try {
      this.takeSample(recording, s);
    } catch (error) {
      this.fail(recording, error);
    }
  }

  private takeSample(recording: ActiveRecording, s: BattleState): void {
    if (!this.active.has(s)) recording.release = hold(recording.meta.id);
    this.active.add(s);
    if (recording.pending >= MAX_PENDING) throw new Error('战局记录写入过慢，已停止记录以保护游戏性能');
    recording.nextSample = s.elapsed + SAMPLE_PERIOD;
    recording.lastSample = s.elapsed;
    const { chunk, meta } = recording;
    sampleBattle(s, chunk, this.camera(s));
    meta.duration = s.elapsed;
    meta.status = s.result?.outcome ?? '进行中';
    if (chunk.frames >= CHUNK_FRAMES) this.flush(s, recording);
  }

  /** Why nothing of the battle is recorded. A recording that broke off later tells it itself. */
  failureOf(record: BattleState): string | undefined {
    const meta = this.recordOf(record)?.meta;
    return meta && !playable(meta) ? meta.error : undefined;
  }

  /** Somebody watches a replay in the battle's place. */
  suspend(record: BattleState): void {
    const s = recordedBattle(record);
    const recording = s && this.records.get(s);
    if (!recording || recording.finished) return;
    this.sample(s, true);
    recording.suspended = true;
    recording.meta.status = '暂停封存';
    this.flush(s, recording);
    this.chain(recording, () => this.storeMeta(recording));
  }

  resume(record: BattleState): void {
    const recording = this.recordOf(record);
    if (!recording || recording.finished) return;
    recording.suspended = false;
    recording.meta.status = '进行中';
  }

  finish(record: BattleState): void {
    const s = recordedBattle(record);
    const recording = s && this.records.get(s);
    if (!recording || recording.finished) return;
    this.sample(s, true);
    recording.finished = true;
    recording.meta.status = s.result?.outcome ?? '已结束';
    this.flush(s, recording);
    this.chain(recording, async () => {
      try {
        await this.storeMeta(recording);
      } finally {
        this.active.delete(s);
        recording.release();
      }
      await this.prune();
    });
  }

  /**
   * The recordings that can be watched, the newest first, with what is recorded of running battles so far.
   */
  async list(): Promise<RecordingMeta[]> {
    for (const s of this.active) {
      const recording = this.records.get(s);
      if (recording && isOpen(recording)) this.flush(s, recording);
    }
    await this.settle();
    await this.prune();
    return listRecordings(this.store, this.activeIds());
  }

  export(meta: RecordingMeta): Promise<BattleFile> {
    return exportRecording(this.store, meta);
  }

  async import(file: unknown): Promise<RecordingMeta> {
    const meta = await importRecording(this.store, file, this.session);
    await this.prune();
    return meta;
  }

  /** "*" deletes everything that isn't being recorded. */
  async remove(id: string): Promise<void> {
    await this.settle();
    await this.prune(id);
  }

  prune(remove?: string): Promise<void> {
    return this.store.prune(this.activeIds(), remove);
  }

  activeIds(): string[] {
    return [...this.active].flatMap((s) => this.records.get(s)?.meta.id ?? []);
  }

  private recordOf(record: BattleState): ActiveRecording | undefined {
    const s = recordedBattle(record);
    return s ? this.records.get(s) : undefined;
  }

  /** The battle's recording; a battle that runs gets one. */
  private ensure(s: BattleState): ActiveRecording | undefined {
    const known = this.records.get(s);
    if (known || s.isReplay || s.phase !== 'running') return known;
    const recording = newRecording(s, this.session);
    this.records.set(s, recording);
    return recording;
  }

  /** Hands the present chunk to the store and begins the next one. */
  private flush(s: BattleState, recording: ActiveRecording): void {
    const { meta } = recording;
    const { end, start, tape } = recording.chunk;
    if (start === null || end === null || end <= 0) return;
    summarise(meta, s, this.model);
    recording.chunk = openChunk(this.spareCells.pop());
    recording.pending++;
    this.chain(recording, async () => {
      try {
        if (recording.failed) return;
        const pressed = await this.press(tape);
        this.spareCells.push(pressed.cells);
        if (await this.store.isLost(meta)) beginAnew(recording);
        const index = recording.nextPart++;
        const sizes = await this.store.writeEncoded(meta.id, index, pressed, MAX_RECORDING - recording.bytes);
        recording.bytes += sizes.sourceBytes;
        meta.sourceBytes = recording.bytes;
        meta.storedBytes = (meta.storedBytes ?? 0) + sizes.storedBytes;
        meta.parts.push({ index, start, end });
        await this.store.renew(clone(meta));
      } finally {
        recording.pending--;
      }
    });
  }

  /** Whatever a recording stores reaches the store in order. */
  private chain(recording: ActiveRecording, step: () => Promise<void>): void {
    recording.queue = recording.queue.then(step).catch((error) => this.fail(recording, error));
    this.track(recording.queue);
  }

  private track(write: Promise<void>): void {
    this.writes.add(write);
    write.finally(() => this.writes.delete(write));
  }

  private async settle(): Promise<void> {
    await Promise.all(this.writes);
  }

  private async storeMeta({ meta }: ActiveRecording): Promise<void> {
    if (playable(meta)) await this.store.renew(clone(meta));
  }

  private fail(recording: ActiveRecording | undefined, error: unknown): void {
    if (recording?.failed) return;
    const { message } = error as Error;
    if (recording) {
      recording.failed = true;
      recording.chunk = openChunk();
      Object.assign(recording.meta, { incomplete: true, error: message });
      this.track(this.storeMeta(recording).catch(() => {}));
    }
    this.onError(message);
  }
}
