/*
 * Builds what a viewer is shown of the battle, as seen from his side. For team 1 paired values
 * change places and copies are turned, so that his own side stands where team 0 has its own. What
 * he may know is decided by his team, by being a spectator and by what his side has discovered.
 * The display for a side depends on the viewer alone, while ownDisplay adds what belongs to one
 * player and takes his last display to reuse what is unchanged.
 */
import { knownTo } from '../../battle/fire/combatTargets';
import { turnSide } from '../../battle/players/turnSide';
import type { SeenLab } from '../../network/wire/battlePackets';
import type {
  BattleState,
  DeathVision,
  Lab,
  PerEra,
  PerTeam,
  RosterMember,
  TargetBeam,
} from '../../records/battleTypes';
import { clean, cleanAgain } from './publicCopy';
import { ownFormations } from './seatOwnership';
import type { OwnDisplay, SideDisplay, Viewer } from './seatViews';
import type { Session } from './session';

export function sideDisplay(session: Session, viewer: Viewer): SideDisplay {
  const { s } = session;
  const turned = viewer.team === 1;
  const finale = s.finale ? clean(s.finale) : null;
  // Own values come first: for team 1, techUnlocked[1] is told under 0 and techUnlocked[0] under
  // 1. Laboratories are told whole only to spectators; others get what seenLab lets through.
  return {
    faction: turned ? s.enemyFaction : s.faction,
    enemyFaction: turned ? s.faction : s.enemyFaction,
    losses: clean(turned ? s.enemyLosses : s.losses),
    enemyLosses: clean(turned ? s.losses : s.enemyLosses),
    batchId: turned ? s.enemyBatchId : s.batchId,
    enemyBatchId: turned ? s.batchId : s.enemyBatchId,
    research: s.research.map((lab) => seenLab(lab, viewer, viewer.spectator)),
    networkRoster: roster(session, viewer),
    deathVision: deathVision(s, viewer),
    modernBatches: perSide(s.modernBatches, turned),
    reinforcementClocks: perSide(s.reinforcementClocks ?? [0, 0], turned),
    friendlyLosses: clean(s.friendlyLosses),
    techUnlocked: { 0: s.techUnlocked[viewer.team], 1: s.techUnlocked[turned ? 0 : 1] },
    flights: s.flights.filter((a) => maySee(s, a, viewer)).map((a) => sideCopy(a, viewer)),
    finale: finale && turned ? turnSide(finale) : finale,
  };
}

/** Little of it changes from frame to frame; that stays the same as in his last one. */
export function ownDisplay(session: Session, player: string, last?: OwnDisplay): OwnDisplay {
  // A player without fires or recon support of his own is shown those of the battle state.
  const { s, ownFire, ownRecon, desiredCounts } = session;
  return {
    formations: cleanAgain(ownFormations(session, player), last?.formations),
    fires: cleanAgain(ownFire.get(player) ?? s.fires, last?.fires),
    reconSupport: cleanAgain(ownRecon.get(player) ?? s.reconSupport, last?.reconSupport),
    formationCounts: formationCounts(desiredCounts.get(player)),
  };
}

function formationCounts(wanted: PerEra<number> | undefined): PerEra<number> {
  // An era without a wish counts as 1: a wish of 3 for '2030' alone gives 1 and 3, and no wishes
  // at all give 1 and 1.
  return { '1970': 1, '2030': 1, ...wanted };
}

/** Whether a viewer knows of it. After the end there are no secrets. */
export function maySee(
  s: BattleState,
  thing: { team?: number; known?: boolean; enemyKnown?: boolean },
  { team, spectator }: Viewer,
): boolean {
  // A thing without a team matches no side, so before the end a player sees it only if knownTo
  // agrees.
  return spectator || thing.team === team || s.result !== null || knownTo(thing, team);
}

/** A copy for a viewer, from his side. */
export function sideCopy<Thing extends object>(thing: Thing, { team }: Viewer): Thing {
  // The copy is made first, so turnSide is handed the copy and not the battle's own record.
  const copy = clean(thing);
  return team === 1 ? turnSide(copy) : copy;
}

/** Machines mark their targets with rays, whose two ends say where both stand. */
export function seenBeams({ targetBeams }: BattleState, sees: (id: string) => boolean): TargetBeam[] {
  return clean(targetBeams?.filter(({ sourceId, targetId }) => sees(sourceId) && sees(targetId)) ?? []);
}

/** Of a foreign laboratory that nobody has seen only the site is told: whole, and with nobody at work. */
export function seenLab(lab: Lab, viewer: Viewer, whole: boolean): SeenLab {
  // There are three outcomes: the full laboratory for its own side or when whole is set, a known
  // foreign one that may lose its engineer, and the bare site for the rest.
  const isOpen = whole || lab.team === viewer.team;
  if (isOpen || knownTo(lab, viewer.team)) {
    const seen = sideCopy(lab, viewer);
    if (lab.team === viewer.team) seen.known = true;
    // Who looks at the site doesn't see yet who is on his way there.
    const isAwaited = lab.status === 'travelling' && !knownTo(lab.engineer, viewer.team);
    if (isAwaited && !isOpen) return { ...seen, ...NOBODY_AT_WORK };
    // The route is emptied for every viewer who gets an engineer, his own side included.
    if (seen.engineer) Object.assign(seen.engineer, { path: [], pathIndex: 0 });
    return seen;
  }
  // Health is told as the maximum, so damage stays hidden: a laboratory at 300 of 500 shows 500.
  // Research and build are told as 0, however far they are.
  const { id, x, y, team, maxHealth } = lab;
  const site: SeenLab = {
    id,
    x,
    y,
    team,
    known: false,
    enemyKnown: false,
    health: maxHealth,
    maxHealth,
    research: 0,
    build: 0,
    ...NOBODY_AT_WORK,
  };
  return viewer.team === 1 ? turnSide(site) : site;
}

/**
 * Stands below the function that spreads it, which works because it is read only when that
 * function is called, after the module has loaded.
 */
const NOBODY_AT_WORK = { status: 'waiting', engineer: null } as const;

export function deathVision(s: BattleState, viewer: Viewer): DeathVision[] {
  // A sight that expires at 12 is gone once 12 has elapsed. The end of the battle opens nothing
  // here: a player still gets only those of his own team.
  const lasting = s.deathVision?.filter(({ team, expiresAt }) => {
    return expiresAt > s.elapsed && (viewer.spectator || team === viewer.team);
  });
  return (lasting ?? []).map((sight) => sideCopy(sight, viewer));
}

export function roster({ roster: members, context }: Session, viewer: Viewer): RosterMember[] {
  const online = context.players();
  return members.map((member) => {
    // The connection is written into a fresh object, so the session's roster keeps its own
    // records. The online list is read once for all members.
    return sideCopy({ ...member, connected: online.includes(member.player) }, viewer);
  });
}

function perSide<Value>(values: PerTeam<Value>, turned: boolean): PerTeam<Value> {
  // Gives a new pair each time: 3 and 5 become 5 and 3 for team 1. The values inside are passed on
  // as they are.
  return turned ? [values[1], values[0]] : [values[0], values[1]];
}
