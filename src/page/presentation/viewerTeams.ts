import { PERSONAS } from '../../ai/opponent/personas';
import type { BattleModel } from '../../battle/battleModel';
import type { BattleEvent } from '../../records/battleEvents';
import type { Actor, Base, BattleState, FactionId, Formation, Team } from '../../records/battleTypes';
import { isReconnaissance } from '../../rules/combat/reconnaissance';
import { raisedFor } from '../../rules/ownership';
import { worldTeam } from '../../rules/worldTeam';

// A battle on display numbers its teams from the viewer's side: 0 is always his own. The world's numbers never
// change: world team 0 has its barracks in the west, world team 1 in the east.

/** A player beside the battle clock, or the computer. */
export interface RosterEntry {
  faction: FactionId | null;
  player?: string;
  team?: Team;
  name?: string;
  displayFaction?: FactionId;
  connected?: boolean;
  joinedLate?: boolean;
}

export type RosterSide = RosterEntry[];

/** A regiment that shines up because it was chosen, until a page time in ms. */
export interface FormationFlash {
  id: string;
  duration: number;
  until: number;
}

/** The two barracks, the viewer's own first. */
export function viewerBases(state: BattleState, model: BattleModel): [Base, Base] {
  return [localBase(state, model, 0), localBase(state, model, 1)];
}

/** Who plays on the west and on the east side of the map. */
export function teams(
  state: BattleState,
  own: FactionId | null,
  enemy: FactionId | null,
): [RosterSide, RosterSide] {
  const roster = state.networkRoster;
  const viewer = worldTeam(state);
  if (!roster) {
    const [left, right] = state.isReplay && viewer === 1 ? [enemy, own] : [own, enemy];
    return [[{ faction: left }], [{ faction: right }]];
  }
  const side = (world: Team): RosterSide => {
    const team = world ^ viewer;
    const members = roster.filter((member) => member.team === team);
    if (members.length > 0) return members.filter((member) => member.connected !== false);
    return [{ faction: team === 0 ? own : enemy, name: computerName(state) }];
  };
  return [side(0), side(1)];
}

export function computerName(state: BattleState): string {
  const persona = PERSONAS.find((name) => name === state.opponentPersona);
  if (persona) return persona;
  const levels: number[] = state.aiProfile ? Object.values(state.aiProfile) : [3];
  const mean = levels.reduce((sum, level) => sum + level, 0) / levels.length;
  return PERSONAS[Math.min(4, Math.max(0, Math.round(mean) - 1))];
}

/** Waves that the viewer may still call. */
export function supplyRemaining(state: BattleState): string {
  const limit = state.deploymentLimits?.modernWaves ?? -1;
  if (limit < 0) return '无限';
  const used = state.eraChoices?.[0] === '1970' ? state.batchId : state.modernBatches?.[0];
  return String(Math.max(0, limit - (used ?? 0)));
}

/** The formations that still have a living member. */
export function liveFormations(state: BattleState): Formation[] {
  const living = new Set<string | null | undefined>();
  for (const actor of state.units) if (actor.alive !== false) living.add(actor.formationId);
  for (const actor of state.autonomous) if (actor.alive !== false) living.add(actor.formationId);
  return state.formations.filter((formation) => living.has(formation.id));
}

/** Whether an actor shines up with its regiment. Guns, scouts and engineers march along, but don't. */
export function formationHighlighted(
  actor: Actor,
  flash: FormationFlash | null | undefined,
  player: string | null | undefined,
  now: number,
): boolean {
  return (
    flash != null &&
    flash.id === actor.formationId &&
    now < flash.until &&
    actor.team === 0 &&
    actor.alive !== false &&
    (!player || raisedFor(actor) === player) &&
    actor.type !== 'artillery' &&
    actor.type !== 'rocket' &&
    actor.type !== 'engineer' &&
    !isReconnaissance(actor)
  );
}

/** Where a reinforcement arrived, when it is the viewer's; other players' are not followed. */
export function reinforcementBase(
  state: BattleState,
  model: BattleModel,
  event: BattleEvent<'reinforcement_arrived'>,
): Base | null {
  if (state.network && !state.formations.some((formation) => formation.id === event.formationId)) return null;
  return viewerBases(state, model)[0];
}

function localBase(state: BattleState, model: BattleModel, team: Team): Base {
  const base = state.bases.find((candidate) => candidate.team === team);
  // A first frame may bring no barracks yet; their places are known all the same.
  return base ?? ({ ...model.BASES[team ^ worldTeam(state)], team } as Base);
}
