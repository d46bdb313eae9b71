import type { AudioEngine } from './audioEngine';
import { loadSounds } from './clipBanks';
import { cancelFadeTimer, focusLevel, masterLevel } from './masterGain';
import { type GainStage, isPageHidden, openOutput, type SoundOutput } from './soundOutput';

/** ms between two looks at the battle. */
const PUMP_INTERVAL = 50;

/**
 * Lets the output play, which browsers allow only after a gesture. Whoever asks too early is neither granted nor
 * refused anything: therefore every call asks again, and all wait for the first that is granted.
 */
export async function unlock(engine: AudioEngine): Promise<void> {
  if (!engine.enabled || engine.sleeping || isPageHidden()) return;
  const epoch = engine.cueEpoch;
  const isOutdated = () => engine.sleeping || engine.cueEpoch !== epoch || isPageHidden();
  if (engine.sleepRequest) await engine.sleepRequest;
  if (isOutdated()) return;
  if (!engine.context || engine.context.state === 'closed') createContext(engine);
  const output = engine.context;
  if (!output) return;
  if (output.state !== 'running') await askToPlay(engine, output);
  if (isOutdated()) {
    if (engine.sleeping) askToRest(engine);
    return;
  }
  if (!engine.enabled || engine.paused || output.state !== 'running') return;
  engine.resume();
  startPump(engine);
}

function askToPlay(engine: AudioEngine, output: SoundOutput): Promise<void> {
  const granted = output.resume().catch((error) => engine.fail(error));
  engine.resumeRequest ??= granted.finally(() => {
    engine.resumeRequest = undefined;
  });
  return engine.resumeRequest;
}

function askToRest(engine: AudioEngine): void {
  const { context: output } = engine;
  if (!output || output.state === 'closed') return;
  const request = output
    .suspend()
    .catch((error) => engine.fail(error))
    .finally(() => {
      if (engine.sleepRequest === request) engine.sleepRequest = undefined;
    });
  engine.sleepRequest = request;
}

function createContext(engine: AudioEngine): void {
  const output = openOutput();
  if (!output) return;
  engine.clearVoices();
  cancelFadeTimer(engine);
  engine.momentLeft = false;
  const audible = engine.enabled && !engine.paused && !isPageHidden();
  engine.faded = !audible;
  const master = output.createGain();
  master.gain.value = audible ? masterLevel(engine) : 0;
  const focusGain = output.createGain();
  focusGain.gain.value = focusLevel(engine);
  master.connect(focusGain);
  focusGain.connect(output.destination);
  keepAwake(output, master);
  Object.assign(engine, { context: output, master, focusGain });

  const { recorded, invalidClips, ...sounds } = loadSounds(output);
  Object.assign(engine, sounds);
  Object.assign(engine.stats, { recorded, invalidClips, backend: 'native-raw' });
  output.onstatechange = () => engine.note('context');
  engine.note('created');
  startPump(engine);
}

/** Browsers forget the values of stages that nothing flows through: a ramp there would never end. */
function keepAwake(output: SoundOutput, stage: GainStage): void {
  const silence = output.createBufferSource();
  silence.buffer = output.createBuffer(1, output.sampleRate, output.sampleRate);
  silence.loop = true;
  silence.connect(stage);
  silence.start();
}

function startPump(engine: AudioEngine): void {
  const { audioTimer, sleeping, paused, enabled } = engine;
  if (audioTimer !== undefined || sleeping || paused || !enabled || isPageHidden()) return;
  engine.audioTimer = setInterval(() => {
    try {
      engine.pump();
    } catch (error) {
      engine.fail(error);
    }
  }, PUMP_INTERVAL);
}

/** Silence at once, for a battle that nobody watches. */
export function sleep(engine: AudioEngine): void {
  engine.sleeping = true;
  engine.paused = true;
  engine.cueEpoch++;
  clearInterval(engine.audioTimer);
  engine.audioTimer = undefined;
  cancelFadeTimer(engine);
  engine.faded = true;
  const { context, master } = engine;
  if (context && master) {
    master.gain.cancelScheduledValues(0);
    master.gain.setValueAtTime(0, context.currentTime);
  }
  engine.clearVoices();
  // The output's clock stands still until the next battle, whose first sound they would keep away.
  engine.recentStarts = [];
  engine.endChirps();
  engine.forgetEvents();
  askToRest(engine);
}
