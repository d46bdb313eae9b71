/*
 * Turns an assessed situation into one scored proposal for each enabled strategy. The proposals
 * come back in table order, not sorted by score, because strategicPlan uses that order to find an
 * officer's role before it adds bonuses and picks the best. The propose functions keep no state
 * and read only the brief and the situation. Of them only escort may have nothing to offer.
 */
import type { Formation, MovementCommand, Point } from '../../records/battleTypes';
import { offset } from '../../rules/bearings';
import { COMMANDER } from '../../rules/commander';
import { distance } from '../../rules/distances';
import type { PlanBrief } from './planRequest';
import type { Situation } from './situation';

/** Seconds in which raiders strike, and then as many in which they withdraw. */
const RAID_PHASE = 18;
/** A formation this close to its goal needs no escort any more. */
const ARRIVED = 110;

/**
 * The planner overwrites score, goal, command and tactic in place. The goal can be the very object
 * of an enemy, laboratory or signal, so replace it and never change its coordinates.
 */
export interface Proposal {
  strategy: number;
  score: number;
  command: MovementCommand;
  tactic: string;
  goal: Point;
}

type Propose = (brief: PlanBrief, situation: Situation) => Omit<Proposal, 'strategy'> | null;

/** The order decides which strategy is an officer's own role. */
const STRATEGIES: readonly [strategy: number, propose: Propose][] = [
  [6, escort],
  [1, attackAndRelieve],
  [2, defend],
  [3, followMarks],
  [4, preserve],
  [5, raid],
];

/** What each of the officer's strategies would do now. */
export function proposals(brief: PlanBrief, situation: Situation): Proposal[] {
  const proposed: Proposal[] = [];
  for (const [strategy, propose] of STRATEGIES) {
    const proposal = brief.enabled[strategy - 1] ? propose(brief, situation) : null;
    // A missing escort shortens the list and so shifts the roles: officer 1 has escort as his role
    // when there is someone to escort, else strategy 1 if that is enabled.
    if (proposal) proposed.push({ strategy, ...proposal });
  }
  return proposed;
}

/**
 * The score of 240 exceeds what any other strategy reaches even with its bonuses. The distance to
 * the side grows with the number, so that escorts on one side don't share a place: number 2 walks
 * 170 + 60 = 230 to the side.
 */
function escort(brief: PlanBrief, { direction }: Situation): ReturnType<Propose> {
  const { number, alliedCenter } = brief;
  const escorted = number === COMMANDER ? undefined : formationToEscort(brief);
  const place = escorted && (alliedCenter ? alliedCenter(escorted) : escorted.goal);
  if (!escorted || !place) return null;
  return {
    score: 240,
    command: escorted.hold ? 'defend' : 'advance',
    tactic: 'screen',
    goal: offset(place, direction, -125, sideOf(number) * (170 + 30 * number)),
  };
}

/** The commander, else a formation on a player's order, else one of another officer. */
function formationToEscort({ allies, number, alliedCenter }: PlanBrief): Formation | undefined {
  return (
    allies.find((ally) => ally.officerId === COMMANDER && ally.goal && !ally.mergeInto) ??
    allies.find((ally) => {
      // Without alliedCenter nobody can tell whether the formation has arrived, so it is passed
      // over.
      if (ally.officerId || !ally.explicit || !ally.goal || !isAdvancing(ally) || !alliedCenter) return false;
      return distance(alliedCenter(ally), ally.goal) > ARRIVED;
    }) ??
    allies.find(
      (ally) =>
        ally.officerId && ally.officerId !== number && ally.officerStrategy !== 6 && isAdvancing(ally),
    )
  );
}

function isAdvancing({ goal, hold, incoming, mergeInto, orderTask }: Formation): boolean {
  return (
    Boolean(goal) && !hold && !incoming && !mergeInto && (orderTask === 'advance' || orderTask === 'rush')
  );
}

function attackAndRelieve(_: PlanBrief, { threatened, health, target }: Situation): ReturnType<Propose> {
  if (threatened) return { score: 80, command: 'advance', tactic: 'screen', goal: threatened };
  return { score: health > 0.75 ? 40 : 30, command: 'rush', tactic: 'breakthrough', goal: target };
}

function defend(_: PlanBrief, { pressure, defense }: Situation): ReturnType<Propose> {
  // Six near enemies against ten members give exactly 0.6 and still score 35; a seventh raises it
  // to 75.
  return { score: pressure > 0.6 ? 75 : 35, command: 'defend', tactic: 'hold', goal: defense };
}

function followMarks(_: PlanBrief, situation: Situation): ReturnType<Propose> {
  const { marked, arrow, objective, routePoint, target } = situation;
  // An arrow that has been walked still counts for the score, but its routePoint is null by then,
  // so the goal moves on to the mark.
  return {
    score: marked || arrow ? 60 : objective ? 50 : 32,
    command: 'rush',
    tactic: 'rear',
    goal: routePoint ?? marked ?? objective ?? target,
  };
}

function preserve(_: PlanBrief, { health, pressure, fallback }: Situation): ReturnType<Propose> {
  // The 100 beats relieving a threatened place at 80, but not when that is the officer's role and
  // gets 30 more.
  const endangered = health < 0.55 || pressure > 1.25;
  return { score: endangered ? 100 : 5, command: 'advance', tactic: 'retreat', goal: fallback };
}

/** Strikes and withdraws in turn, officers with odd and with even numbers at opposite times. */
function raid(brief: PlanBrief, { victim, near, direction, target }: Situation): ReturnType<Propose> {
  const { number, now, center } = brief;
  const score = victim ? 55 : 25;
  const side = -sideOf(number);
  // With enemies near, number 1 withdraws from 0 to 18 seconds and strikes from 18 to 36, number 2
  // the other way round. With none near, the raiders strike at any time.
  if (near > 0 && (Math.floor(now / RAID_PHASE) + number) % 2 === 1) {
    return {
      score,
      command: 'advance',
      tactic: 'retreat',
      goal: offset(center, direction, -220, side * 120),
    };
  }
  return { score, command: 'rush', tactic: 'pincer', goal: offset(target, direction, -120, side * 230) };
}

function sideOf(number: number): 1 | -1 {
  return number % 2 === 1 ? 1 : -1;
}
