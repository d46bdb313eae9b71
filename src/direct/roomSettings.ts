import type { EraChoice, FactionId, MovementCommand } from '../records/battleTypes';
import { definitions, type ThemeId } from '../rules/battlefield/mapThemes';

type Persona = (typeof PERSONAS)[number];

/** What the host of a room chooses for its battles. */
export interface RoomSettings {
  /** The most guns and launchers of each side. */
  artillery: number;
  rocket: number;
  /** Share of the scout sectors that is manned. */
  scouts: number;
  /** Supply waves of each side, −1 for no limit. */
  modernWaves: number;
  mapId: ThemeId;
  /** Whoever commands a side without players. */
  persona: Persona;
  eras: 'current';
  ownEra: EraChoice;
  enemyEra: EraChoice;
  /** Formations that each player begins with, and first targets that he chooses. */
  count: number;
  /** The right side's, when nobody sits there. */
  enemyFaction: FactionId;
  strategy: MovementCommand;
}

/** In the room's own order: players who leave their faction to chance get one by its place here. */
export const ROOM_FACTIONS: readonly { readonly id: FactionId; readonly name: string }[] = [
  { id: 'china', name: '中国' },
  { id: 'soviet', name: '苏联 / 俄罗斯' },
  { id: 'usa', name: '美国' },
  { id: 'india', name: '印度' },
  { id: 'europe', name: '欧洲' },
  { id: 'middle_east', name: '中东' },
];

export const MAPS: readonly { readonly id: ThemeId; readonly name: string }[] = definitions.map(
  ({ id, label }) => ({ id, name: label }),
);

const PERSONAS = ['甜美香', '呆怵笨', '英俊壮', '小可爱', '乖乖的', '一根筋', '恶狠狠', '疯了'] as const;

export const DEFAULTS: Readonly<RoomSettings> = Object.freeze({
  artillery: 6,
  rocket: 1,
  scouts: 0.3,
  modernWaves: 5,
  mapId: 'oasis',
  persona: '呆怵笨',
  eras: 'current',
  ownEra: 'cross',
  enemyEra: 'cross',
  count: 1,
  enemyFaction: 'usa',
  strategy: 'advance',
});

/** What of a player's choices before a battle is also a setting of his room. */
const CHOICES = [
  'artillery',
  'rocket',
  'scouts',
  'modernWaves',
  'mapId',
  'persona',
  'ownEra',
  'enemyEra',
  'count',
  'enemyFaction',
  'strategy',
] as const satisfies readonly (keyof RoomSettings)[];

/** The settings that a player has chosen, as he left them: chance and old names included. */
export function chosenSettings(preferences: Readonly<Record<string, unknown>>): Record<string, unknown> {
  const chosen = CHOICES.filter((name) => preferences[name] !== undefined);
  return Object.fromEntries(chosen.map((name) => [name, preferences[name]]));
}

interface Check {
  fault: string;
  /** The only values that each field may have. */
  allowed: { readonly [Field in keyof RoomSettings]?: readonly unknown[] };
}

const ERA_CHOICES: readonly EraChoice[] = ['cross', '1970', '2030'];

/** The first check that fails gives the reason. */
const CHECKS: readonly Check[] = [
  {
    fault: 'Invalid force choices',
    allowed: {
      artillery: [0, 6, 12, 18],
      rocket: [0, 1, 2, 3],
      scouts: [0, 0.3, 0.6, 1],
      modernWaves: [2, 5, 8, -1],
    },
  },
  { fault: 'Invalid map or AI identity', allowed: { mapId: MAPS.map(({ id }) => id), persona: PERSONAS } },
  { fault: 'Era-range controls are not implemented', allowed: { eras: ['current'] } },
  { fault: 'Invalid era selection', allowed: { ownEra: ERA_CHOICES, enemyEra: ERA_CHOICES } },
  {
    fault: 'Invalid initial deployment',
    allowed: { count: [1, 2, 3, 4, 5], enemyFaction: ROOM_FACTIONS.map(({ id }) => id) },
  },
  { fault: 'Invalid initial strategy', allowed: { strategy: ['defend', 'advance', 'rush'] } },
];

/** Completes and checks the settings of a room, wherever they come from. */
export function normalizeSettings(value: unknown): RoomSettings {
  const known =
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    Object.keys(value).every((field) => Object.hasOwn(DEFAULTS, field));
  if (!known) throw new Error('Invalid room settings');
  const settings: Record<string, unknown> = { ...DEFAULTS, ...value };
  settings.persona = roomPersona(settings.persona);
  for (const { fault, allowed } of CHECKS) {
    for (const [field, values] of Object.entries(allowed)) {
      if (!values.includes(settings[field])) throw new Error(fault);
    }
  }
  return settings as unknown as RoomSettings;
}

/** Rooms keep the wildest opponent under a name of their own. */
export function roomPersona<Name>(name: Name): Name | Persona {
  return name === '疯子' ? '疯了' : name;
}

/** Names one battle of one room. */
export function matchKey({ id, seed }: { id: string; seed: number }): string {
  return `${id}:${seed}`;
}
