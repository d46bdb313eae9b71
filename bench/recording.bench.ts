/*
 * Plays one battle while an Archive records it, and works out from a CPU profile how much the
 * recording adds to the battle's own time. A sample follows each step, tapes pass through
 * OtherThread, and ScaleStore adds up the bytes of the chunks. The profile is searched by function
 * name, so fight, sampleNow, hearEvent and handOver must be called exactly what the strings given
 * to timeIn say.
 */
import { OrvaneRiVoDesignModel as M } from '../src/battle/battleModel';
import { openedMatch } from '../src/battle/testing/playedMatch';
import { Archive } from '../src/replay/archive';
import { type Press, pressHere } from '../src/replay/pressChunk';
import { MAX_RECORDING } from '../src/replay/recordingTypes';
import { type ChunkSizes, RecordingStore } from '../src/replay/stores/recordingStore';
import type { Tape } from '../src/replay/tape';
import { profiled, timeIn } from './profile';

const STEP = 0.05;
const HOUR = 3600;
const MB = 2 ** 20;

/** A whole battle: what its recording takes of the battle's thread, and how large one of an hour gets. */
export async function bench(): Promise<void> {
  const store = new ScaleStore();
  const other = new OtherThread();
  const handOver: Press = (tape) => other.press(tape);
  const archive = new Archive({ ...M }, { store, press: handOver, onError: console.error });
  const event = archive.event.bind(archive);
  // The named function gives the profile something to find; the bound original still does the
  // work.
  archive.event = function hearEvent(s, entry) {
    event(s, entry);
  };
  const fight = () => M.stepDelegated(s, STEP);
  const sampleNow = () => archive.sample(s);

  const s = openedMatch({ seed: 4, own: 'china', enemy: 'usa', formations: 5 });
  const profile = await profiled(async () => {
    while (s.phase === 'running' && s.elapsed < HOUR) {
      fight();
      sampleNow();
      // The real battle leaves the other thread four seconds for a chunk.
      await other.rest();
    }
  });
  archive.finish(s);
  await archive.list();
  other.close();

  const [samples, events, handing] = ['sampleNow', 'hearEvent', 'handOver'].map((name) =>
    timeIn(profile, name),
  );
  // The count for fight includes all that it calls, so the events are taken out to leave the
  // battle alone. With 1,000 hits in fight and 10 of them in hearEvent, the events' share is 10 /
  // 990 = 1.01 %.
  const battle = timeIn(profile, 'fight') - events;
  const share = (time: number) => `${((100 * time) / battle).toFixed(2)} %`;
  console.log(`${Math.round(s.elapsed)} s of battle`);
  console.log(`samples ${share(samples)}, events ${share(events)}, handing over ${share(handing)}`);
  console.log(`all that the battle's thread pays: ${share(samples + events + handing)} (goal: 2 %)`);
  // Scales to a full hour when the battle ends sooner: 10 MB after 1,800 s make 20 MB.
  const perHour = (bytes: number) => `${Math.round((bytes * HOUR) / s.elapsed / MB)} MB`;
  console.log(
    `an hour: ${perHour(store.source)} of text (limit ${MAX_RECORDING / MB} MB), ${perHour(store.stored)} stored`,
  );
}

/** Takes tapes over as another thread would, but presses them here while the battle stands. */
class OtherThread {
  private readonly channel = new MessageChannel();
  private last: Promise<unknown> = Promise.resolve();

  /**
   * Only the posting runs inside handOver. The pressing starts once the message has arrived,
   * outside the four named functions, so none of them is charged for it. Each call replaces the
   * handler of port2, so one tape must arrive before the next is handed over.
   */
  press(tape: Tape): ReturnType<Press> {
    const { cells, end, shapes, words } = tape;
    const { port1, port2 } = this.channel;
    const pressed = new Promise<Tape>((resolve) => {
      port2.onmessage = ({ data }) => resolve(data);
    }).then(pressHere);
    // The buffer of the cells is transferred, not copied, and the sender's `cells` is empty
    // afterwards. The other fields are cloned.
    port1.postMessage({ cells, end, shapes, words }, [cells.buffer]);
    this.last = pressed;
    return pressed;
  }

  async rest(): Promise<void> {
    await this.last;
  }

  /**
   * Closing one port closes the channel. Left open, the listening port would keep Node from
   * exiting.
   */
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
