import type { FactionId } from '../records/battleTypes';
import { register } from '../rules/settings/settingsRegistry';

/** How loud a kind is, and where it is heard. Without a flag it belongs to its place on the battlefield. */
export interface KindMix {
  gain: number;
  /** Over the whole battlefield, and in the wide view. */
  global?: true;
  /** Always, from the middle. */
  ambient?: true;
  /** Only from those whom the view shows in close-up. */
  subject?: true;
  /** Wherever it is, and above everything else. */
  jet?: true;
}

/** Before the louder mix below. */
const KINDS = {
  machineSniper: { gain: 0.3, global: true },
  crawlerGun: { gain: 0.25, global: true },
  ciws: { gain: 0.3 },
  stickyLaunch: { gain: 0.12, global: true },
  microLaunch: { gain: 0.2, global: true },
  shieldMetal: { gain: 0.23 },
  artillery2030: { gain: 0.65, global: true },
  rocketJet2030: { gain: 0.3, global: true },
  rifle: { gain: 0.035 },
  autocannon: { gain: 0.33 },
  heavyGun: { gain: 0.25 },
  labCannon: { gain: 0.39 },
  labCiws: { gain: 0.3 },
  labMetal: { gain: 0.23 },
  labEarth: { gain: 0.1 },
  labReload: { gain: 0.2 },
  startCue: { gain: 0.66, ambient: true },
  vehicleGun: { gain: 0.28 },
  cannon: { gain: 0.85, global: true },
  artillery: { gain: 0.9, global: true },
  rocket: { gain: 0.3, global: true },
  rocketFlyby: { gain: 0.28, global: true },
  explosion: { gain: 0.93 * 1.8, global: true },
  earthBlast: { gain: 0.38 * 1.8, global: true },
  artilleryBlast: { gain: 0.72 * 1.8, global: true },
  barrage: { gain: 0.78 * 1.8, global: true },
  destruction: { gain: 0.72 * 1.8, global: true },
  demolition: { gain: 0.72 * 1.8, global: true },
  impact: { gain: 0.25 },
  metal: { gain: 0.27 },
  stone: { gain: 0.23 },
  mud: { gain: 0.21 },
  water: { gain: 0.27 },
  reload: { gain: 0.31, subject: true },
  engine: { gain: 0.17 },
  ricochet: { gain: 0.58 },
  jet1970: { gain: 1, jet: true },
  jet2030: { gain: 1, jet: true },
  detailMotor: { gain: 0.28, subject: true },
  detailTracks: { gain: 0.34, subject: true },
  detailRotor: { gain: 0.23, subject: true },
  detailSteps: { gain: 0.22, subject: true },
  detailBreath: { gain: 0.12, subject: true },
  detailAction: { gain: 0.28, subject: true },
  detailHeavyAction: { gain: 0.38, subject: true },
  detailBolt: { gain: 0.2, subject: true },
  detailCasing: { gain: 0.18, subject: true },
  detailHeavyCasing: { gain: 0.3, subject: true },
  detailPlant: { gain: 0.22, subject: true },
  detailRelease: { gain: 0.2, subject: true },
} satisfies Record<string, KindMix>;

type MixedKind = keyof typeof KINDS;
const FACTION_CANNON = 'cannon2030_';

/** The cannons of 2030 sound different in each faction, and share the loudness of `cannon`. */
export type SoundKind = MixedKind | `${typeof FACTION_CANNON}${FactionId}`;

const SHELL_BLASTS = ['explosion', 'earthBlast', 'artilleryBlast', 'barrage'] as const;
export const BLASTS = [...SHELL_BLASTS, 'destruction', 'demolition'] as const;
export type BlastKind = (typeof BLASTS)[number];

/** Live: a designer's values are in it, and tools may change it while the game runs. */
export const MIX: Record<MixedKind, KindMix> = register('audio', louderMix());

/** Blasts were loud enough: everything else was raised towards them. */
function louderMix(): Record<MixedKind, KindMix> {
  const mix: Record<MixedKind, KindMix> = structuredClone(KINDS);
  for (const [kind, row] of Object.entries(mix)) {
    if (!isOneOf(BLASTS, kind)) row.gain *= 1.7;
    if (!isOneOf(SHELL_BLASTS, kind)) row.gain *= 1.3;
  }
  mix.engine.gain /= 2;
  return mix;
}

function isOneOf(kinds: readonly string[], kind: string): boolean {
  return kinds.includes(kind);
}

export function isKind(kind: string): kind is SoundKind {
  return Object.hasOwn(MIX, kind) || kind.startsWith(FACTION_CANNON);
}

export function mixOf(kind: string): KindMix {
  if (Object.hasOwn(MIX, kind)) return MIX[kind as MixedKind];
  return kind.startsWith(FACTION_CANNON) ? MIX.cannon : MIX.impact;
}
