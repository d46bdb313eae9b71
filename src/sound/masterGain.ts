import { clamp } from '../rules/clamp';
import { sound } from '../rules/settings/gameSettings';
import type { AudioEngine } from './audioEngine';
import { automate, isPageHidden } from './soundOutput';

/** The volume of a player who never moved the slider. */
export const USUAL_VOLUME = 0.3;
/** The master gain at that volume. */
const MASTER_BASE = sound.masterGain;
/** While another window has the focus. */
const UNFOCUSED_GAIN = sound.unfocusedGain;

/** ms from the beginning of a fade-out until nobody hears the voices any more. */
const FADED_OUT = 220;

export function masterLevel({ camera, masterVolume }: AudioEngine): number {
  return (MASTER_BASE * phoneBoost(camera.zoom) * masterVolume) / USUAL_VOLUME;
}

/** The speaker of a phone is small, and needs a little less of it while the view is wide. */
function phoneBoost(zoom: number): number {
  if (!globalThis.OrvaneRiVoMobile?.enabled) return 1;
  const close = clamp(((Number.isFinite(zoom) ? zoom : 1) - 2.6) / 1.4, 0, 1);
  return 3 * (0.8 + 0.2 * close);
}

/** Brings the master to its level, unless nothing is to be heard. */
export function followMasterLevel(engine: AudioEngine, seconds: number): void {
  const { context, master, faded, paused } = engine;
  if (!context || !master || faded || paused || isPageHidden()) return;
  automate(context, master.gain, masterLevel(engine), seconds);
}

export function focusLevel({ focused }: AudioEngine): number {
  return focused === false ? UNFOCUSED_GAIN : 1;
}

export function followFocus(engine: AudioEngine): void {
  const { context, focusGain } = engine;
  if (context && focusGain) automate(context, focusGain.gain, focusLevel(engine), 0.22);
}

/** Silence, and then an end of all that played. */
export function fadeOut(engine: AudioEngine): void {
  if (engine.faded) return;
  engine.faded = true;
  engine.note('fade-out');
  fadeMaster(engine, 0, 0.18);
  endVoicesWhenFaded(engine);
}

/** The battle jumps to another moment: what still sounds is over, and then the new moment is heard. */
export function leaveMoment(engine: AudioEngine): void {
  fadeOut(engine);
  engine.momentLeft = true;
  if (engine.fadeTimer === undefined) endVoicesWhenFaded(engine);
}

function endVoicesWhenFaded(engine: AudioEngine): void {
  engine.fadeTimer = setTimeout(() => {
    engine.fadeTimer = undefined;
    if (engine.faded) engine.clearVoices();
    if (!engine.momentLeft) return;
    engine.momentLeft = false;
    if (engine.context && !engine.paused && !engine.sleeping) engine.wakeUp();
  }, FADED_OUT);
}

export function fadeIn(engine: AudioEngine): void {
  const { faded, master, enabled, paused } = engine;
  if (!faded || !master || !enabled || paused || isPageHidden()) return;
  if (engine.momentLeft) engine.retireVoices();
  engine.momentLeft = false;
  cancelFadeTimer(engine);
  engine.faded = false;
  engine.note('fade-in');
  fadeMaster(engine, masterLevel(engine), 0.22);
}

export function cancelFadeTimer(engine: AudioEngine): void {
  clearTimeout(engine.fadeTimer);
  engine.fadeTimer = undefined;
}

function fadeMaster({ context, master }: AudioEngine, value: number, duration: number): void {
  if (context && master) automate(context, master.gain, value, duration);
}
