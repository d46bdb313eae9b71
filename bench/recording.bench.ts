import { OrvaneRiVoDesignModel as M } from '../src/battle/battleModel';
import { openedMatch } from '../src/battle/testing/playedMatch';
import { Archive } from '../src/replay/archive';
import { type Press, pressHere } from '../src/replay/pressChunk';
import { MAX_RECORDING } from '../src/replay/recordingTypes';
import { type ChunkSizes, RecordingStore } from '../src/replay/stores/recordingStore';

const STEP = 0.05;
const HOUR = 3600;
const MB = 2 ** 20;

/** A whole battle: what its recording takes of the battle's thread, and how large one of an hour gets. */
export async function bench(): Promise<void> {
  const store = new ScaleStore();
  const press = new TimedPress();
  const archive = new Archive({ ...M }, { store, press: press.press, onError: console.error });
  const watch = new Stopwatch();
  const event = archive.event.bind(archive);
  archive.event = (s, entry) => watch.time('events', () => event(s, entry));

  const s = openedMatch({ seed: 4, own: 'china', enemy: 'usa', formations: 5 });
  while (s.phase === 'running' && s.elapsed < HOUR) {
    watch.time('battle', () => M.stepDelegated(s, STEP));
    watch.time('samples', () => archive.sample(s));
    // The real battle leaves the other thread four seconds for a chunk.
    await press.done();
  }
  archive.finish(s);
  await archive.list();
  press.close();

  const { battle, events, samples } = watch.spent;
  const own = battle - events;
  const share = (ms: number) => `${((100 * ms) / own).toFixed(2)} %`;
  console.log(`${Math.round(s.elapsed)} s of battle, ${((own * STEP) / s.elapsed).toFixed(3)} ms a step`);
  console.log(`samples ${share(samples)}, events ${share(events)}, handing over ${share(press.handover)}`);
  console.log(`all that the battle's thread pays: ${share(samples + events + press.handover)} (goal: 2 %)`);
  const perHour = (bytes: number) => `${Math.round((bytes * HOUR) / s.elapsed / MB)} MB`;
  console.log(
    `an hour: ${perHour(store.source)} of text (limit ${MAX_RECORDING / MB} MB), ${perHour(store.stored)} stored`,
  );
}

class Stopwatch {
  readonly spent = { battle: 0, events: 0, samples: 0 };

  time(what: keyof Stopwatch['spent'], work: () => void): void {
    const start = performance.now();
    work();
    this.spent[what] += performance.now() - start;
  }
}

/** Copies each chunk as for another thread, and then presses it here while the clock stands. */
class TimedPress {
  handover = 0;
  private last: Promise<unknown> = Promise.resolve();
  private readonly channel = new MessageChannel();

  constructor() {
    this.channel.port2.onmessage = () => {};
  }

  readonly press: Press = (chunk) => {
    const start = performance.now();
    this.channel.port1.postMessage(chunk);
    this.handover += performance.now() - start;
    const pressed = pressHere(chunk);
    this.last = pressed;
    return pressed;
  };

  async done(): Promise<void> {
    await this.last;
  }

  close(): void {
    this.channel.port1.close();
  }
}

/** Weighs the chunks and forgets them. */
class ScaleStore extends RecordingStore {
  source = 0;
  stored = 0;

  override async writeEncoded(...chunk: Parameters<RecordingStore['writeEncoded']>): Promise<ChunkSizes> {
    const sizes = await super.writeEncoded(...chunk);
    this.source += sizes.sourceBytes;
    this.stored += sizes.storedBytes;
    return sizes;
  }
  async put() {}
  async list() {
    return [];
  }
  async chunk() {
    return null;
  }
  async putChunk() {}
  async prune() {}
}
