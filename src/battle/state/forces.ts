import type { Actor, BattleState, Era, FactionId, Formation, Losses, Point } from '../../records/battleTypes';
import { middleOf } from '../../rules/distances';
import { isOwnedBy } from '../../rules/ownership';
import { copy } from '../../rules/plainCopy';
import { BASES, FACTIONS } from './battleTables';
import { musterOf } from './rollCall';

/** The left side's living forces. */
export interface ForceStats {
  vehicles: number;
  infantry: number;
  scoutGroups: number;
  scoutPeople: number;
  airbornePeople: number;
  artillery: number;
  rockets: number;
  wounded: number;
  evading: number;
  losses: Losses;
  friendlyLosses: Losses;
}

/** Everybody alive on the field, always in the same order, with the engineers who are at work last. */
export function livingActors(s: BattleState): Actor[] {
  return livingBetween(s, NOBODY, NOBODY);
}

const NOBODY: readonly Actor[] = [];

/** The same with others before and behind them. Putting such long lists together is dear, so it is done once. */
export function livingBetween<T extends { alive?: boolean }>(
  s: BattleState,
  before: readonly T[],
  behind: readonly T[],
): (Actor | T)[] {
  const { units, enemies, scouts, supportUnits, autonomous, flights, airborneTeams } = s;
  const working = engineersAtWork(s);
  const everybody: (Actor | T)[] = [];
  return dropDead(
    everybody.concat(
      before,
      units,
      enemies,
      scouts,
      supportUnits,
      autonomous,
      flights,
      airborneTeams,
      working,
      behind,
    ),
  );
}

/** The living engineers on their way to their building sites, and those who build. */
export function engineersAtWork(s: BattleState): Actor[] {
  const working: Actor[] = [];
  for (const { status, engineer } of s.research) {
    if ((status === 'travelling' || status === 'building') && engineer.alive !== false)
      working.push(engineer);
  }
  return working;
}

/** Takes the dead out of a list that nobody else holds, and answers it. */
export function dropDead<T extends { alive?: boolean }>(actors: T[]): T[] {
  let count = 0;
  for (const a of actors) if (a.alive !== false) actors[count++] = a;
  actors.length = count;
  return actors;
}

/** The settled members; while a whole formation is still on its way to join, everybody in it. */
export function formationMembers(s: BattleState, f: Formation): Actor[] {
  const muster = musterOf(s.units, f.id);
  if (muster) return (muster.settled.length > 0 ? muster.settled : muster.joining).slice();
  const settled: Actor[] = [];
  const joining: Actor[] = [];
  for (const u of s.units) {
    if (u.formationId !== f.id || u.alive === false) continue;
    if (u.reinforcementJoining) joining.push(u);
    else settled.push(u);
  }
  return settled.length > 0 ? settled : joining;
}

/** Everybody alive in a formation, also who is still on his way to join. */
export function livingMembers(s: BattleState, f: Formation): Actor[] {
  return s.units.filter((u) => u.formationId === f.id && u.alive !== false);
}

/** Where a formation is; one without members counts as being at its own barracks. */
export function centroid(s: BattleState, f: Formation): Point {
  const middle = middleOf(formationMembers(s, f));
  if (middle) return middle;
  const [home] = s.commandBases ?? BASES;
  return { x: home.x, y: home.y };
}

export function activeFormations(s: BattleState, era: Era = s.activeEra): Formation[] {
  return s.formations.filter((f) => f.era === era && !f.incoming);
}

/** Those that wait for the player's own word: his officers lead the others. */
export function commandedFormations(s: BattleState, era?: Era): Formation[] {
  return activeFormations(s, era).filter((f) => !f.officerId);
}

/** On another player's screen only his own guns and launchers are his to command. */
export function ownedSupport(s: BattleState): Actor[] {
  const player = s.network?.player;
  if (!player) return s.supportUnits;
  return s.supportUnits.filter((u) => isOwnedBy(u, player));
}

export function opposingFaction(id: string | null): FactionId | null {
  if (!FACTIONS.some((faction) => faction.id === id)) return null;
  return id === 'usa' ? 'china' : 'usa';
}

/** Switches the strongpoints of the test ground. */
export function setContacts(s: BattleState, enabled: boolean): void {
  for (const contact of s.contacts) {
    contact.active = enabled;
    contact.known = enabled;
    if (enabled) contact.health = 1500;
  }
}

export function stats(s: BattleState, era: Era | null = null): ForceStats {
  const own = (a: Actor) => a.team === 0 && a.alive !== false && (!era || a.era === era);
  const count = (actors: readonly Actor[], type: Actor['type']) =>
    actors.reduce((total, a) => (a.type === type && own(a) ? total + 1 : total), 0);
  const people = (actors: readonly Actor[], aboard: 'members' | 'passengers') =>
    actors.reduce((total, a) => (own(a) ? total + (a[aboard] ?? 0) : total), 0);
  const living = livingActors(s).filter(own);
  return {
    vehicles: count(s.units, 'vehicle'),
    infantry: count(s.units, 'infantry'),
    scoutGroups: s.scouts.filter(own).length,
    scoutPeople: people(s.scouts, 'members'),
    airbornePeople: people(s.flights, 'passengers') + people(s.airborneTeams, 'members'),
    artillery: count(s.supportUnits, 'artillery'),
    rockets: count(s.supportUnits, 'rocket'),
    wounded: living.filter((a) => a.hp < a.maxHp).length,
    evading: living.filter((a) => a.reaction).length,
    losses: copy(s.losses),
    friendlyLosses: copy(s.friendlyLosses),
  };
}
