import type { Actor, BattleState, BattleSupport, EnemyGroup, Formation } from '../../records/battleTypes';
import { isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import type { CoordinationTickApi } from '../battleServices';
import { type FightingFront, fightingFront, type SupportPlaces, takePosition } from './supportPositions';

/** A formation of the player, or a group of the computer. */
type Supported = Formation | EnemyGroup;

interface Squad {
  /** A vehicle, or a soldier in a formation without any. Only he is sent somewhere; the others follow. */
  leader: Actor;
  members: Actor[];
  /** Whether it is fighting itself. */
  busy: boolean;
}

/** Seconds for which a shot counts as a fight. */
const FIGHT = 10;

/** Seconds that a squad must have been free, and without an order, before it helps. */
const IDLE = 6;

/** This close counts as there. */
const ARRIVED = 45;

/** Twice a second, squads that have nothing to do move up to help their formation in its fight. */
export function supportFormations(s: BattleState, api: CoordinationTickApi): void {
  if (!due(s.elapsed, s.nextCoordinationAt)) return;
  s.nextCoordinationAt = s.elapsed + 0.5;
  for (const [f, members] of membersByFormation(s)) {
    const leaders = leadersOf(members);
    const front = mayHelp(f) ? frontOf(s, members) : null;
    if (!front) {
      for (const leader of leaders) standDown(s, f, leader, api);
      continue;
    }
    const places: SupportPlaces = { front_defense: 0, left_flank: 0, right_flank: 0 };
    for (const squad of squadsOf(s, leaders, members)) coordinate(s, f, squad, front, places, api);
  }
}

/** An order comes before helping: for a while the unit is left alone. */
export function cancelSupport(u: Actor, now: number): void {
  u.battleSupport = null;
  u.supportIdleSince = null;
  u.supportOrderAt = now;
}

function coordinate(
  s: BattleState,
  f: Supported,
  squad: Squad,
  front: FightingFront,
  places: SupportPlaces,
  api: CoordinationTickApi,
): void {
  const { leader } = squad;
  if (leader.battleSupport) places[leader.battleSupport.mode]++;
  if (isForbidden(s, f, leader)) {
    standDown(s, f, leader, api);
    return;
  }
  if (squad.busy) {
    leader.supportIdleSince = null;
    if (leader.battleSupport?.mode === 'front_defense' && !leader.reaction) holdLine(leader);
    return;
  }
  if (!leader.battleSupport) {
    leader.supportIdleSince ??= s.elapsed;
    if (s.elapsed - leader.supportIdleSince < IDLE || leader.reaction) return;
    leader.battleSupport = beginJob(s, squad, front, places, api);
  }
  if (!leader.reaction) advance(s, leader, leader.battleSupport, api);
}

function standDown(s: BattleState, f: Supported, leader: Actor, api: CoordinationTickApi): void {
  leader.supportIdleSince = null;
  if (leader.battleSupport) endJob(s, f, leader, leader.battleSupport, api);
}

function membersByFormation(s: BattleState): Map<Supported, Actor[]> {
  const formations = [new Map<string, Supported>(), new Map<string, Supported>()] as const;
  for (const f of s.formations) formations[0].set(f.id, f);
  for (const f of s.networkEnemyFormations ?? s.enemyGroups) formations[1].set(f.id, f);
  const members = new Map<Supported, Actor[]>();
  for (const side of [s.units, s.enemies]) {
    // Comrades stand next to each other in the lists, so that few of them have to be looked up.
    let comrade: Actor | null = null;
    let list: Actor[] | undefined;
    for (const u of side) {
      if (u.alive === false || !u.formationId) continue;
      if (u.formationId !== comrade?.formationId || u.team !== comrade.team) {
        comrade = u;
        const f = formations[u.team].get(u.formationId);
        list = f && members.get(f);
        if (f && !list) {
          list = [];
          members.set(f, list);
        }
      }
      list?.push(u);
    }
  }
  return members;
}

/** The vehicles of a formation, or its soldiers when it has none. */
function leadersOf(members: readonly Actor[]): Actor[] {
  const vehicles = members.filter((u) => u.type === 'vehicle');
  return vehicles.length > 0 ? vehicles : members.filter((u) => u.type === 'infantry');
}

function frontOf(s: BattleState, members: readonly Actor[]): FightingFront | null {
  return fightingFront(
    members.filter((u) => isFighting(s, u)),
    members[0].team,
  );
}

function squadsOf(s: BattleState, leaders: readonly Actor[], members: readonly Actor[]): Squad[] {
  const squads = new Map<string, Squad>();
  for (const leader of leaders) {
    squads.set(leader.id, { leader, members: [leader], busy: isFighting(s, leader) });
  }
  for (const u of members) {
    const squad = u.type !== 'vehicle' && u.escortId ? squads.get(u.escortId) : undefined;
    if (!squad) continue;
    squad.members.push(u);
    squad.busy ||= isFighting(s, u);
  }
  return [...squads.values()];
}

function isFighting(s: BattleState, { lastCombatAt }: Actor): boolean {
  return lastCombatAt !== undefined && s.elapsed - lastCombatAt <= FIGHT;
}

function mayHelp(f: Supported): boolean {
  return !(f.personalControl || f.incoming || f.evading || f.shape === '避战' || marches(f) || regroups(f));
}

function isForbidden(s: BattleState, f: Supported, leader: Actor): boolean {
  if (hasOwnTask(leader) || obeysMarchOrder(f, leader)) return true;
  return leader.supportOrderAt !== undefined && s.elapsed - leader.supportOrderAt < IDLE;
}

/** On its way to where it was ordered. */
function marches(f: Supported): boolean {
  return Boolean(f.explicit && !f.hold);
}

/** No order gives a formation this task, but a battle taken over from another host may bring it. */
function regroups({ task }: { task?: string }): boolean {
  return task === 'regroup';
}

function hasOwnTask(u: Actor): boolean {
  return Boolean(u.reinforcementJoining || u.demolition || u.armorAssault);
}

/** Still on the way of an order that leads through danger. */
function obeysMarchOrder(f: Supported, leader: Actor): boolean {
  if (!leader.explicitHazardOrder || f.hold || f.stage?.startsWith('defend')) return false;
  return f.goal != null && !isWithin(leader, f.goal, 85);
}

function endJob(
  s: BattleState,
  f: Supported,
  leader: Actor,
  job: BattleSupport,
  api: CoordinationTickApi,
): void {
  leader.battleSupport = null;
  if (f.personalControl || leader.reaction || hasOwnTask(leader)) return;
  // Reserve armour of a defence line may have been at the front when the job began.
  api.routeTo(s, leader, (marches(f) && leader.formationStation) || leader.jointHome || job.resume);
}

function holdLine(leader: Actor): void {
  leader.path = [];
  leader.pathIndex = 0;
  leader.needsPath = false;
  leader.stage = 'defend_hold';
}

function beginJob(
  s: BattleState,
  { leader, members }: Squad,
  front: FightingFront,
  places: SupportPlaces,
  api: CoordinationTickApi,
): BattleSupport {
  const { mode, wing, goal } = takePosition(front, leader, places);
  const resume = leader.goal ?? leader;
  const via = api.nearest(wing, leader);
  const end = api.nearest(goal, leader);
  const job: BattleSupport = {
    mode,
    resume: { x: resume.x, y: resume.y },
    via: { x: via.x, y: via.y },
    goal: { x: end.x, y: end.y },
    stage: mode === 'front_defense' ? 'approach' : 'wing',
    heading: front.heading,
    nextRouteAt: 0,
  };
  for (const u of members) {
    u.patrolJob = null;
    // A frog in the air lands first.
    if (!u.jumpHeight) u.machinePatrol = null;
  }
  api.emit(s, 'squad_support', {
    unitId: leader.id,
    formationId: leader.formationId ?? '',
    team: leader.team,
    mode,
    position: { ...job.goal },
  });
  return job;
}

/** Takes the leader past his wing point to his place, where he digs in. */
function advance(s: BattleState, leader: Actor, job: BattleSupport, api: CoordinationTickApi): void {
  if (job.stage === 'wing' && isWithin(leader, job.via, ARRIVED)) job.stage = 'approach';
  const point = job.stage === 'wing' ? job.via : job.goal;
  leader.defenseHeading = job.heading;
  if (due(s.elapsed, job.nextRouteAt)) {
    job.nextRouteAt = s.elapsed + 2;
    if (!leader.goal || leader.blocked || !isWithin(leader.goal, point, 20)) api.routeTo(s, leader, point);
  }
  if (job.stage === 'approach' && isWithin(leader, job.goal, ARRIVED)) {
    leader.stage = 'defend_hold';
    leader.coverKind = 'fieldwork';
  }
}
