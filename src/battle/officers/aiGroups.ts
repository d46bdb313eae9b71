import { capabilities } from '../../ai/strategy/capabilities';
import { strategicPlan } from '../../ai/strategy/strategicPlan';
import type {
  Actor,
  BattleState,
  EnemyGroup,
  Formation,
  OfficerPlan,
  Point,
} from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { squaredDistance } from '../../rules/distances';
import { layout } from '../../rules/formations/formationLayout';
import { copy } from '../../rules/plainCopy';
import { routeTo } from '../motion/routeRequests';
import { supplyAvailable, supplyEra } from '../research/supplyEra';
import { BASES } from '../state/battleTables';
import { commandView, sync } from '../state/commandView';
import { centroid, formationMembers } from '../state/forces';
import { isHurried } from '../state/orderInForce';
import { count, isSpent, nobody } from '../state/sideStrength';
import { assignFormation } from '../stations/formationStations';
import { openGround } from '../stations/stationPlacement';
import { officerOrder } from './issueOfficerOrder';
import { knownLabs } from './officerOverview';
import { GOAL_TOLERANCE, intentOf } from './planOfficer';

/** The battle as the computer commands it: the right side's actors, and its groups as the formations. */
export function aiView(s: BattleState): BattleState {
  s.aiControls ??= copy(s.eraControls);
  return commandView(s, 1, groupsOf(s), s.aiControls);
}

/** Decides what one of the computer's groups does next. */
export function planGroup(
  s: BattleState,
  group: EnemyGroup,
  difficulty: number,
  spotted: readonly Actor[],
): void {
  const view = aiView(s);
  const index = s.enemyGroups.indexOf(group);
  const f = view.formations[index];
  if (formationMembers(view, f).length === 0) return;
  if (!f.officerAI) formUp(view, f, index);
  const plan = choosePlan(view, f, difficulty, spotted);
  if (plan) {
    f.officerIntent = intentOf(view, plan);
    if (isNewOrder(f, plan)) officerOrder(view, f, plan);
    else callArrivals(view, f);
  }
  sync(s, view);
  // With nobody to command it, the right side of a multiplayer battle consists of these groups.
  if (s.networkRoster && !s.networkRoster.some(({ team }) => team === 1)) {
    s.networkEnemyFormations = view.formations;
  }
}

/** Groups without a plan have no goal yet, and nobody looks at a formation that has none. */
function groupsOf(s: BattleState): Formation[] {
  return s.enemyGroups as Formation[];
}

/** Turns a group into a formation that the computer leads, field by field. */
function formUp(view: BattleState, f: Formation, index: number): void {
  const goal = centroid(view, f);
  f.officerAI = true;
  f.number = index + 1;
  f.main = index === 0;
  f.era = supplyEra(view, 1);
  f.baseGroups = [index];
  f.formationVersion = 0;
  f.stationSlots = [];
  // It took the field facing the player. Read as if it faced east, it would turn inside out on its march.
  f.stationOrigin = { ...goal, heading: Math.PI };
  f.task = 'advance';
  f.orderTask = 'advance';
  f.shape = '保持';
  f.orderShape = '保持';
  f.stage = 'advance';
  f.stageTime = view.elapsed;
  f.hold = false;
  f.explicit = false;
  f.goal = goal;
  f.defenseAnchor = null;
  f.lastContact = null;
}

function choosePlan(
  view: BattleState,
  f: Formation,
  difficulty: number,
  spotted: readonly Actor[],
): OfficerPlan | null {
  const { level, strategies, cooperation } = capabilities(difficulty);
  const attacks = isLastPush(view);
  f.officerLevel = level;
  f.officerCooperation = cooperation;
  const number = f.number ?? 1;
  const plan = strategicPlan({
    center: centroid(view, f),
    members: formationMembers(view, f),
    enemies: spotted,
    labs: knownLabs(view, 1),
    allies: view.formations,
    bases: view.commandBases ?? BASES,
    level,
    enabled: [1, 2, 3, 4, 5].map((strategy) => (attacks ? strategy === 1 : strategy <= strategies)),
    number,
    now: view.elapsed,
    cooperation,
    previous: f.officerIntent,
  });
  if (!plan) return null;
  const chosen = difficulty <= 1 && !attacks ? beginnersPlan(number) : plan;
  return { ...chosen, goal: openGround(chosen.goal) };
}

/** Nobody else would finish off a player who gets no more waves and has nothing left but his guns. */
function isLastPush(view: BattleState): boolean {
  if (supplyAvailable(view, 0) || supplyAvailable(view, 1)) return false;
  const player = nobody();
  for (const a of view.enemies) if (a.alive) count(player, a);
  return isSpent(player);
}

/** On the lowest level the groups stand in five bands: three defend their half, two come across. */
function beginnersPlan(number: number): OfficerPlan {
  const defends = number <= 3;
  const goal: Point = { x: WIDTH / 2 + (defends ? 220 : -220), y: (HEIGHT * (number - 0.5)) / 5 };
  return {
    goal,
    focus: goal,
    command: defends ? 'defend' : number === 4 ? 'advance' : 'rush',
    strategy: defends ? 2 : 1,
    routeStage: 0,
    tactics: { defend: { id: 'hold' }, advance: { id: 'hold' }, rush: { id: 'breakthrough' } },
  };
}

/**
 * Calls those who came with a wave to a group that keeps to its plan. They line up as they arrived, about the
 * middle of its stations, where the others make room for them.
 */
function callArrivals(view: BattleState, f: Formation): void {
  const arrivals = formationMembers(view, f).filter((u) => !u.formationStation);
  if (arrivals.length === 0) return;
  const places = layout({ shape: '保持', stationOrigin: { heading: Math.PI } }, arrivals, false);
  f.heldOffsets = { ...f.heldOffsets, ...Object.fromEntries(places) };
  assignFormation(view, f, f.stationOrigin, true);
  // The soldiers of a group that holds its ground aren't sent anywhere by that.
  for (const u of arrivals) routeTo(view, u, u.formationStation, isHurried(f));
}

function isNewOrder(f: Formation, { goal, command, strategy, tactics }: OfficerPlan): boolean {
  if (f.orderTask !== command || f.officerStrategy !== strategy) return true;
  if (!f.goal || squaredDistance(f.goal, goal) >= GOAL_TOLERANCE ** 2) return true;
  return f.officerTactics?.[command].id !== tactics[command].id;
}
