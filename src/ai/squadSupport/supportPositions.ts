import type { Actor, BattleSupport, Point, Team } from '../../records/battleTypes';
import { bearing, offset } from '../../rules/bearings';
import { middleOf } from '../../rules/distances';

/** Where a formation is fighting. */
export interface FightingFront {
  center: Point;
  threat: Point;
  /** From the centre to the threat. */
  heading: number;
}

/** How many squads already help in each way; the next one takes the place after them. */
export type SupportPlaces = Record<BattleSupport['mode'], number>;

export interface SupportPosition {
  mode: BattleSupport['mode'];
  goal: Point;
  /** Where the way leads past; a squad in the rear goes straight to its goal. */
  wing: Point;
}

/** The front between those who fight and what they fight; null when nobody does. */
export function fightingFront(fighting: readonly Actor[], team: Team): FightingFront | null {
  const center = middleOf(fighting);
  if (!center) return null;
  const contacts: Point[] = [];
  for (const { lastCombatContact } of fighting) if (lastCombatContact) contacts.push(lastCombatContact);
  const threat = middleOf(contacts) ?? { x: center.x + (team === 0 ? 100 : -100), y: center.y };
  return { center, threat, heading: bearing(center, threat) };
}

/** Squads behind the front close up into a line behind it, the others swing round to its flanks. */
export function takePosition(front: FightingFront, squad: Point, places: SupportPlaces): SupportPosition {
  const { center, threat, heading } = front;
  const dx = Math.cos(heading);
  const dy = Math.sin(heading);
  const x = squad.x - center.x;
  const y = squad.y - center.y;
  const along = x * dx + y * dy;
  const lateral = -x * dy + y * dx;
  if (along < -40 && Math.abs(lateral) <= Math.max(100, -0.75 * along)) {
    const place = places.front_defense++;
    const goal = offset(center, heading, -(80 + 40 * Math.floor(place / 5)), ((place % 5) - 2) * 42);
    return { mode: 'front_defense', goal, wing: goal };
  }
  const mode = lateral < 0 ? 'left_flank' : 'right_flank';
  const place = places[mode]++;
  const aside = (lateral < 0 ? -1 : 1) * (170 + 48 * Math.floor(place / 3));
  return {
    mode,
    goal: offset(threat, heading, -(130 + 45 * (place % 3)), aside),
    wing: offset(center, heading, -110, aside),
  };
}
