import type { TextStorage } from './deviceStorage';
export type ShadowMode = 'none' | 'ground' | 'realtime';
export type ModelDetail = 'basic' | 'low' | 'realistic';
export type ModelMaterial = 'efficient' | 'plastic' | 'glass' | 'metal';
export type WreckMode = 'off' | 'simple' | 'realistic';

/** What the player wants to see drawn. One record per page, changed in place and read at every use. */
export interface RenderOptions {
  effects: boolean;
  smoke: boolean;
  blackSmoke: boolean;
  bullets: boolean;
  shells: boolean;
  rockets: boolean;
  artillery: boolean;
  fire: boolean;
  sparks: boolean;
  shadows: ShadowMode;
  detail: ModelDetail;
  material: ModelMaterial;
  fogColor: string;
  antialias: number;
  /** A name of the style table; any other text counts as "none". */
  renderStyle: string;
  groundMist: boolean;
  thickFog: boolean;
  highResolution: boolean;
  smoothMotion: boolean;
  highQualityShadows: boolean;
  wrecks: WreckMode;
}

declare global {
  /** The page's own record. The rules of the guns look up here how they are drawn. */
  var OrvaneRiVoRenderOptions: RenderOptions | undefined;
}

const NONE: Partial<RenderOptions> = {};

/** What the player wants to see now, for whoever draws without knowing the page. Nothing is chosen where no page is. */
export function renderOptions(): Partial<RenderOptions> {
  return globalThis.OrvaneRiVoRenderOptions ?? NONE;
}

/** The device, as far as it decides what is drawn. A desktop has none of these. */
export interface DeviceTier {
  enabled?: boolean;
  veryOld?: boolean;
  constrainedFull?: boolean;
  qualityDefault?: boolean;
}

const KEY = 'orv-render-quality';
const SET_ASIDE_KEY = 'orv-render-quality-before-device-v2';
const PRESET = 'v140-device-budget';

const SAVED_SWITCHES = [
  'highResolution',
  'smoothMotion',
  'highQualityShadows',
  'groundMist',
  'thickFog',
] as const;

export function createRenderOptions(
  device: DeviceTier,
  settings: { detail: string; material: string },
  storage: TextStorage,
): RenderOptions {
  const options = startingOptions(device, settings);
  const preset = restoreOptions(options, device, storage);
  // What was saved before phones had a budget of their own would be too much for a small one.
  if (device.constrainedFull && preset !== PRESET) {
    Object.assign(options, { highResolution: false, highQualityShadows: false, antialias: 0 });
  }
  weakDefaults(options, device);
  return options;
}

export function saveRenderOptions(options: RenderOptions, device: DeviceTier, storage: TextStorage): void {
  const record = {
    highResolution: options.highResolution,
    smoothMotion: options.smoothMotion,
    highQualityShadows: options.highQualityShadows,
    antialias: options.antialias,
    renderStyle: options.renderStyle,
    groundMist: options.groundMist,
    thickFog: options.thickFog,
    wrecks: options.wrecks,
    deviceTier: tierOf(device),
    presetVersion: PRESET,
  };
  try {
    storage.setItem(KEY, JSON.stringify(record));
  } catch {
    // A full or refused storage: the choice holds for as long as the page is open.
  }
}

/** What a very old phone can bear, whatever was saved or chosen. */
export function weakDefaults(options: RenderOptions, device: DeviceTier): void {
  if (!device.veryOld) return;
  Object.assign(options, {
    smoke: false,
    blackSmoke: false,
    bullets: false,
    sparks: false,
    highResolution: false,
    smoothMotion: true,
    highQualityShadows: false,
    antialias: 0,
    renderStyle: 'none',
    groundMist: false,
    thickFog: false,
    shadows: 'none',
    detail: 'basic',
  } satisfies Partial<RenderOptions>);
}

function startingOptions(device: DeviceTier, settings: { detail: string; material: string }): RenderOptions {
  const weak = Boolean(device.veryOld || device.constrainedFull);
  return {
    effects: true,
    smoke: true,
    blackSmoke: true,
    bullets: true,
    shells: true,
    rockets: true,
    artillery: true,
    fire: true,
    sparks: true,
    shadows: weak ? 'none' : 'realtime',
    detail: weak ? 'basic' : oneOf(['basic', 'low', 'realistic'], settings.detail, 'low'),
    material: oneOf(['efficient', 'plastic', 'glass', 'metal'], settings.material, 'efficient'),
    fogColor: '#889ba5',
    antialias: 0,
    renderStyle: 'none',
    groundMist: false,
    thickFog: false,
    highResolution: Boolean(device.qualityDefault),
    smoothMotion: true,
    highQualityShadows: false,
    wrecks: 'simple',
  };
}

/** Takes over what was saved on a device of this kind, and answers the preset it was saved under. */
function restoreOptions(options: RenderOptions, device: DeviceTier, storage: TextStorage): unknown {
  try {
    let saved: Record<string, unknown> = JSON.parse(storage.getItem(KEY) ?? 'null') ?? {};
    if (device.enabled && !isOfTier(saved, tierOf(device))) {
      storage.setItem(SET_ASIDE_KEY, JSON.stringify(saved));
      saved = {};
    }
    for (const name of SAVED_SWITCHES) {
      const value = saved[name];
      if (typeof value === 'boolean') options[name] = value;
    }
    if ([0, 2, 4, 8].includes(saved.antialias as number)) options.antialias = Number(saved.antialias);
    if (typeof saved.renderStyle === 'string') options.renderStyle = saved.renderStyle;
    options.wrecks = oneOf(['off', 'simple', 'realistic'], saved.wrecks, options.wrecks);
    // The mist was a style once.
    if (options.renderStyle === 'mist') Object.assign(options, { renderStyle: 'none', groundMist: true });
    return saved.presetVersion;
  } catch {
    return undefined;
  }
}

function tierOf(device: DeviceTier): 'very-old' | 'full' {
  return device.veryOld ? 'very-old' : 'full';
}

function isOfTier(saved: Record<string, unknown>, tier: 'very-old' | 'full'): boolean {
  return saved.deviceTier === tier || (tier === 'full' && saved.deviceTier === 'normal');
}

function oneOf<Choice extends string>(choices: readonly Choice[], value: unknown, otherwise: Choice): Choice {
  return choices.find((choice) => choice === value) ?? otherwise;
}
