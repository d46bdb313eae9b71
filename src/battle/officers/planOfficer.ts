import { cancelTactic } from '../../ai/strategy/contactTactics';
import { strategicPlan } from '../../ai/strategy/strategicPlan';
import type {
  BattleState,
  DefenseResponse,
  Formation,
  Officer,
  OfficerIntent,
  OfficerOrder,
  OfficerPlan,
  Point,
} from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { cleanOfficers } from '../../rules/loadout/cleanLoadout';
import { HOLD_REACH } from '../orders/orderFormation';
import { BASES } from '../state/battleTables';
import { centroid, formationMembers } from '../state/forces';
import { openGround } from '../stations/stationPlacement';
import { restorePersonal } from '../tactics/contactOrders';
import { commanderSupport } from './commanderSupport';
import { officerDefenseResponse } from './defenseResponse';
import { officerOrder } from './issueOfficerOrder';
import { type Overview, overviewFor } from './officerOverview';
import { signalOrder } from './signalOrder';

/** Seconds until an officer looks again whether the player's marks still hold. */
const SIGNAL_PERIOD = 0.6;
/** A goal that has moved on less than this is no reason for a new order. */
export const GOAL_TOLERANCE = 120;
const SIGNAL_TOLERANCE = 30;

/** Lets the officer of a formation think, when it is time or when he is forced to. */
export function updateOfficer(s: BattleState, f: Formation, force = false): void {
  if (!f.officerId || f.number || f.mergeInto || f.officerAI) return;
  if (!force && !due(s.elapsed, f.officerNextAt)) return;
  const profile = profileFor(s, f.networkOwner);
  const officers = cleanOfficers(profile?.officers);
  const officer = officers[f.officerId - 1];
  if (!officer) return;
  noteTraining(s, f, officer);
  if (formationMembers(s, f).length === 0) return;

  const overview = overviewFor(s, f, profile?.signals ?? []);
  const marked = signalOrder(s, f, overview, officers);
  if (marked) {
    followMarks(s, f, marked, force);
    return;
  }
  const plan = choosePlan(s, f, officer, overview);
  const response = plan && officerDefenseResponse(s, f, plan, overview, officers);
  if (plan && response) respond(s, f, plan, response);
  else if (f.officerDefenseResponse) resume(s, f, f.officerDefenseResponse.resume);
  else if (plan) followPlan(s, f, plan, force);
  else standBy(s, f);
}

/** What the other officers read of a plan. */
export function intentOf(s: BattleState, { focus, command, strategy, maneuver }: OfficerPlan): OfficerIntent {
  return { goal: focus, command, strategy, at: s.elapsed, maneuver: maneuver ?? null };
}

/** Players train their officers in the middle of a battle; a better one thinks again sooner. */
function noteTraining(s: BattleState, f: Formation, { level, strategies }: Officer): void {
  f.officerLevel = level;
  f.officerStars = strategies.filter(Boolean).length;
  f.officerNextAt = s.elapsed + 7 - 0.75 * level;
}

function followMarks(s: BattleState, f: Formation, plan: OfficerPlan, force: boolean): void {
  f.officerDefenseResponse = undefined;
  f.officerIntent = intentOf(s, plan);
  f.officerNextAt = s.elapsed + SIGNAL_PERIOD;
  // Holding beside the goal fulfils the order. Each new one calls the soldiers off: at a marked laboratory
  // they would never get to blow it up.
  const tolerance = f.nearTarget ? HOLD_REACH : SIGNAL_TOLERANCE;
  const unchanged = f.orderTask === plan.command && f.officerStrategy === plan.strategy;
  if (force || !unchanged || !isNear(f.goal, plan.goal, tolerance)) officerOrder(s, f, plan);
}

function choosePlan(
  s: BattleState,
  f: Formation,
  { id, level, strategies }: Officer,
  { allies, enemies, labs, signals }: Overview,
): OfficerPlan | null {
  const plan = strategicPlan({
    center: centroid(s, f),
    members: formationMembers(s, f),
    enemies,
    labs,
    allies,
    signals,
    bases: s.commandBases ?? BASES,
    level,
    enabled: strategies,
    number: id,
    now: s.elapsed,
    cooperation: 5,
    routeStage: f.officerRouteStage ?? 0,
    previous: f.officerIntent,
    alliedCenter: (ally) => centroid(s, ally),
  });
  return plan && { ...plan, goal: openGround(plan.goal) };
}

/** Leaves the plan for a duty, and remembers what to take up again afterwards. */
function respond(s: BattleState, f: Formation, plan: OfficerPlan, response: DefenseResponse): void {
  const earlier = f.officerDefenseResponse;
  const resumed = earlier?.resume ?? { ...orderOf(plan), intent: intentOf(s, plan) };
  f.officerDefenseResponse = { ...response, resume: resumed };
  if (!earlier) f.officerIntent = resumed.intent;
  const command = response.kind === 'front' ? 'defend' : 'advance';
  const goal = openGround(response.goal);
  const unchanged = earlier && isSameDuty(earlier, response) && f.orderTask === command;
  if (!unchanged || !isNear(f.goal, goal, GOAL_TOLERANCE)) {
    officerOrder(s, f, { ...orderOf(resumed), goal, command });
  }
  callSupport(s, f);
}

function isSameDuty(a: DefenseResponse, b: DefenseResponse): boolean {
  return (
    a.kind === b.kind &&
    a.lineId === b.lineId &&
    a.assetId === b.assetId &&
    a.assetType === b.assetType &&
    a.targetId === b.targetId
  );
}

function resume(s: BattleState, f: Formation, plan: OfficerOrder & { intent?: OfficerIntent | null }): void {
  f.officerDefenseResponse = undefined;
  f.officerIntent = plan.intent ?? null;
  officerOrder(s, f, plan);
}

function followPlan(s: BattleState, f: Formation, plan: OfficerPlan, force: boolean): void {
  f.officerIntent = intentOf(s, plan);
  callSupport(s, f);
  f.officerRouteStage = plan.routeStage;
  const unchanged = f.officerStrategy === plan.strategy && f.orderTask === plan.command;
  if (force || !unchanged || !isNear(f.goal, plan.goal, GOAL_TOLERANCE)) {
    officerOrder(s, f, plan);
    return;
  }
  const command = f.hold ? 'defend' : f.orderTask;
  const changed = f.officerTactics?.[command].id !== plan.tactics[command].id;
  f.officerTactics = plan.tactics;
  if (!changed) return;
  cancelTactic(f);
  restorePersonal(s, f);
}

/** An officer who may do nothing holds where his formation stands. */
function standBy(s: BattleState, f: Formation): void {
  if (f.officerStrategy === 0) return;
  const tactics = { defend: { id: 'hold' }, advance: { id: 'hold' }, rush: { id: 'breakthrough' } };
  officerOrder(s, f, { goal: centroid(s, f), command: 'defend', strategy: 0, routeStage: 0, tactics });
}

/**
 * The battle's own guns and aircraft are the left side's. For the commanders of other players, and of a player on
 * the right side, calls whoever runs their battle, with what they have.
 */
function callSupport(s: BattleState, f: Formation): void {
  if (f.officerId !== COMMANDER || s.networkFactionState || s.commandTeam === 1) return;
  commanderSupport(s, f, 0, s.fires, s.reconSupport);
}

function orderOf({ goal, command, strategy, routeStage, tactics }: OfficerOrder): OfficerOrder {
  return { goal: { ...goal }, command, strategy, routeStage, tactics };
}

function isNear(a: Point | null, b: Point, distance: number): boolean {
  return a !== null && squaredDistance(a, b) < distance * distance;
}
