import type { AiProfile, BattleState } from '../../records/battleTypes';

export interface AiSettings {
  /** Seconds between two plans of one group. */
  interval: number;
  // No plan reads the other four: they tell hosts and tools what an opponent is like.
  retreat: number;
  perception: number;
  spacing: number;
  standoff: number;
}

type Difficulty = Pick<AiSettings, 'interval' | 'retreat'>;

/** The opponents that a player can choose, mildest first. Saves and rooms store these names. */
export const PERSONAS = ['小可爱', '乖乖的', '一根筋', '恶狠狠', '疯子'] as const;

/** Rooms store the last one under an older name, which nobody is offered any more. */
const LEVELS: ReadonlyMap<string | undefined, number> = new Map([
  ...PERSONAS.map((name, i): [string, number] => [name, i + 1]),
  ['疯了', 5],
]);

const USUAL_LEVEL = 3;

/** For opponents without a character, by the difficulty of the battle. */
export const SETTINGS: Readonly<Record<string, Difficulty>> = {
  easy: { interval: 8, retreat: 0.22 },
  normal: { interval: 4, retreat: 0.3 },
  hard: { interval: 2.5, retreat: 0.38 },
};

export function personaProfile(name: string | undefined): AiProfile | null {
  const level = LEVELS.get(name);
  return level === undefined ? null : makeProfile(() => level);
}

/** A character by chance, for an opponent who is no persona. It is rolled before there is a battle. */
// biome-ignore lint/plugin: the battle and its own generator don't exist yet.
export function rollProfile(random: () => number = Math.random): AiProfile {
  return makeProfile(() => 1 + Math.min(4, Math.floor(random() * 5)));
}

export function settingsFor(s: BattleState): AiSettings {
  const profile = personaProfile(s.opponentPersona) ?? s.aiProfile;
  if (!profile) return { ...difficultyOf(s), perception: 600, spacing: 58, standoff: 125 };
  return {
    interval: 10 - 1.5 * profile.decision,
    retreat: 0.16 + 0.05 * profile.defense,
    perception: 400 + 70 * profile.strategy,
    spacing: 75 - 5 * profile.operation,
    standoff: 180 - 14 * profile.attack,
  };
}

/** How well the computer plans and aims, from 1 to 5. */
export function aiLevel(s: BattleState): number {
  const level = LEVELS.get(s.opponentPersona);
  if (level !== undefined) return level;
  if (!s.aiProfile) return USUAL_LEVEL;
  return Math.min(5, Math.max(1, Math.round(s.aiProfile.decision)));
}

/** The order of the fields is shown to the player. */
function makeProfile(value: () => number): AiProfile {
  return { strategy: value(), attack: value(), defense: value(), operation: value(), decision: value() };
}

function difficultyOf({ difficulty }: BattleState): Difficulty {
  return Object.hasOwn(SETTINGS, difficulty) ? SETTINGS[difficulty] : SETTINGS.normal;
}
