import type { AudioEngine } from './audioEngine';
import type { SoundPlace } from './mixingLaw';
import type { SoundKind } from './soundKinds';
import type { PlayOptions, Voice } from './voices';

/** How far from the listener a special weapon was fired. */
export type WeaponClass = 'near' | 'far';

export interface WaitingSound {
  kind: SoundKind;
  position: SoundPlace | null;
  options: PlayOptions;
  specialClass: WeaponClass;
}

const NEAR = 1000;
const PER_CLASS = 2;
const IN_ALL = 4;
const LONGEST_QUEUE = 64;

/** The weapons of machines fire by the dozen: only a few are heard at a time, the others wait for their turn. */
export function playSpecial(
  engine: AudioEngine,
  kind: SoundKind,
  position: SoundPlace | null,
  options: PlayOptions = {},
): Voice | null {
  const specialClass = classOf(engine, position);
  if (mayStart(engine, specialClass)) return engine.play(kind, position, { ...options, specialClass });
  engine.specialQueue.push({ kind, position, options, specialClass });
  if (engine.specialQueue.length > LONGEST_QUEUE) engine.specialQueue.shift();
  return null;
}

/** Runs when one of them has ended. */
export function drainSpecialWeapons(engine: AudioEngine): void {
  const { specialQueue: queue } = engine;
  while (queue.length > 0) {
    const next = (['near', 'far'] as const)
      .filter((specialClass) => mayStart(engine, specialClass))
      .map((specialClass) => queue.findIndex((waiting) => waiting.specialClass === specialClass))
      .find((index) => index >= 0);
    if (next === undefined) return;
    const [{ kind, position, options, specialClass }] = queue.splice(next, 1);
    engine.play(kind, position, { ...options, specialClass });
  }
}

function mayStart({ specialActive: { near, far } }: AudioEngine, specialClass: WeaponClass): boolean {
  return near + far < IN_ALL && (specialClass === 'near' ? near : far) < PER_CLASS;
}

function classOf({ listener, camera }: AudioEngine, position: SoundPlace | null): WeaponClass {
  const ear = listener ?? camera;
  const { x = 0, y = 0 } = position ?? {};
  return Math.hypot(x - ear.x, y - ear.y) <= NEAR ? 'near' : 'far';
}
