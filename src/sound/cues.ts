/*
 * Plays the two signals that are not events of the battle: the drum at the start and a short chirp
 * for map markers. The drum goes through the engine's voices, while a chirp is a bare oscillator
 * wired straight to the master and kept in `cueNodes` until it ends.
 */
import type { AudioEngine } from './audioEngine';
import { bufferOf, isPageHidden, type Tone } from './soundOutput';
import { makeWarDrum, RATE } from './synthesis';

const CHIRP = { peak: 0.12 * 1.7 * 1.3, attack: 0.012, glide: 0.16, silent: 0.18, end: 0.2 };
/** Hz at the beginning and at the end. */
const WARNING = [440, 300];
const CALL = [780, 980];

/** The war drum. It is heard although the battle still waits for its goals. */
export async function startCue(engine: AudioEngine): Promise<void> {
  if (engine.sleeping || isPageHidden()) return;
  // Going to sleep raises the epoch, so a drum requested before that is dropped after the wait,
  // even if the engine is awake again by then.
  const epoch = engine.cueEpoch;
  await engine.unlock();
  const { context: output } = engine;
  if (engine.cueEpoch !== epoch || engine.sleeping || !engine.enabled || isPageHidden() || !output) return;
  const { paused } = engine;
  // The pause is lifted just for this call and put back in `finally`, even if playing throws.
  engine.paused = false;
  try {
    engine.resume();
    engine.bank.startCue ??= bufferOf(output, makeWarDrum(), RATE);
    engine.play('startCue');
  } finally {
    engine.paused = paused;
  }
}

export function isCuePlaying({ voices }: AudioEngine): boolean {
  return voices.some(({ kind, ended }) => kind === 'startCue' && !ended);
}

/** A short tone for a signal on the map: it falls for a danger and rises for all others. */
export function markerCue(engine: AudioEngine, kind: string): void {
  const { context: output, master, sleeping, enabled, paused, faded } = engine;
  if (sleeping || !enabled || paused || faded || isPageHidden()) return;
  if (!output || !master || output.state !== 'running') return;
  const now = output.currentTime;
  const [from, to] = kind === 'danger' ? WARNING : CALL;
  const tone = output.createOscillator();
  const shape = output.createGain();
  tone.frequency.setValueAtTime(from, now);
  tone.frequency.linearRampToValueAtTime(to, now + CHIRP.glide);
  shape.gain.setValueAtTime(0, now);
  shape.gain.linearRampToValueAtTime(CHIRP.peak, now + CHIRP.attack);
  // An exponential ramp cannot reach zero, so it ends at 0.0001. The tone stops 0.02 s later,
  // which avoids a click.
  shape.gain.exponentialRampToValueAtTime(0.0001, now + CHIRP.silent);
  tone.connect(shape);
  shape.connect(master);
  engine.cueNodes.add(tone);
  tone.onended = () => {
    engine.cueNodes.delete(tone);
    tone.disconnect();
    shape.disconnect();
  };
  tone.start(now);
  tone.stop(now + CHIRP.end);
}

export function endChirps({ cueNodes }: { cueNodes: Set<Tone> }): void {
  for (const tone of cueNodes) tone.stop();
  cueNodes.clear();
}
