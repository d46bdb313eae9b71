import { register } from './settingsRegistry';

/** What the deployment dialog starts from. */
export const setup = register('setup', {
  faction: 'china',
  /** Formations that the player commands at the start, 1 to 5. */
  count: 1,
  mode: 'internal',
  persona: '呆怵笨',
  strategy: 'advance',
  mapId: 'dunes',
  /** Most artillery pieces and rocket launchers that a side may field. */
  artillery: 6,
  rocket: 1,
  /** Share of the reconnaissance posts that are manned when the battle starts. */
  scouts: 0.3,
  /** Waves of the 2030 era that a side may receive; -1 for no limit. */
  modernWaves: 5,
});

export const performance = register('performance', {
  collision: 'none',
  shadows: 'realtime',
  sightBlocking: false,
  detail: 'low',
  material: 'efficient',
  threeMode: 'normal',
  routeCache: 8192,
});

/** Lengths in world units, times in seconds of battle time. */
export const rules = register('rules', {
  supportSpacing: 100,
  rocketDuration: 15,
  rocketRounds: 50,
  rocketReload: 100,
  researchSeconds: 360,
  artilleryRadius: 95,
  rocketRadius: 390,
  captureRadius: 320,
  captureSeconds: 60,
  airdropDescent: 15,
  airdropSpread: 5,
});

export const sound = register('sound', {
  masterGain: 0.07,
  unfocusedGain: 0.24,
  distantBattleGain: 0.3,
});

const TEXTURED_FACTIONS = ['china', 'usa', 'soviet', 'europe', 'middle_east', 'india'];
const TEXTURED_ERAS = ['1970', '2030'];
const TEXTURED_ROLES = [
  ...['heavy', 'tank', 'ifv', 'antitank_vehicle', 'recon_vehicle', 'artillery', 'rocket'],
  ...['rifle', 'machinegun', 'antitank', 'field_engineer', 'scout', 'engineer'],
  ...['dog', 'combat_drone', 'drone', 'ball', 'frog', 'moto', 'helicopter', 'crawler', 'shield'],
];

type RoleTextures = Record<string, string>;

/** Texture file by faction, era and role; an empty text leaves the model to the painter. */
export const modelTextures: Record<string, Record<string, RoleTextures>> = register(
  'modelTextures',
  keyed(TEXTURED_FACTIONS, () => keyed(TEXTURED_ERAS, () => keyed(TEXTURED_ROLES, () => ''))),
);

function keyed<T>(keys: string[], value: () => T): Record<string, T> {
  return Object.fromEntries(keys.map((key) => [key, value()]));
}
