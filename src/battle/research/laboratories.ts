/*
 * Runs the life of the research sites as a state machine on the status of each laboratory. An
 * engineer travels to the site and builds, and the finished laboratory gathers research until
 * damage knocks it out. A knock-out sends the engineer out again from the barracks, lets him wait
 * while enemies block them, or ends the site for good. The update moves these stages on with time,
 * while damage comes in between updates through its own entry point. Other modules follow the
 * course through the emitted events.
 */
import type { BattleState, Lab, Team } from '../../records/battleTypes';
import { LABORATORY } from '../../rules/combat/weaponTable';
import { due } from '../../rules/dueTime';
import { emit } from '../events/eventLog';
import { move } from '../motion/actorMotion';
import { endJourney } from '../motion/journey';
import { routeTo } from '../motion/routeRequests';
import { staffBlocked } from '../recon/scoutPatrols';
import { actor } from '../state/actorFactory';
import { BASES, LAB_BUILD_SECONDS, LAB_HEALTH, RESEARCH_SECONDS } from '../state/battleTables';
import { supplyEra } from './supplyEra';

/** So near to the site an engineer can work on it. */
const WORKING_DISTANCE = 60;

/** Engineers walk, build and are replaced; finished laboratories do research and repair themselves. */
export function updateLaboratories(s: BattleState, dt: number): void {
  // A destroyed laboratory has no case here, so that status is final.
  for (const lab of s.research) {
    switch (lab.status) {
      case 'engineer_waiting':
        if (!staffBlocked(s, lab.team)) sendEngineerAgain(s, lab);
        break;
      case 'engineer_lost':
        // Both conditions must hold: an engineer whose time has come still waits until the
        // barracks are free.
        if (due(s.elapsed, lab.engineerRespawnAt) && !staffBlocked(s, lab.team)) replaceEngineer(s, lab);
        break;
      case 'travelling':
        travel(s, lab, dt);
        break;
      case 'building':
        build(s, lab, dt);
        break;
      case 'researching':
        lab.research = Math.min(RESEARCH_SECONDS, lab.research + dt);
        lab.health = Math.min(LAB_HEALTH, lab.health + LABORATORY.regeneration * dt);
    }
  }
}

/** A laboratory that is knocked out keeps its research and is rebuilt, unless the research was complete. */
export function damageResearch(s: BattleState, id: string, damage = 25): boolean {
  if (!Number.isFinite(damage) || damage <= 0) return false;
  const lab = s.research.find((site) => site.id === id);
  // An unknown id gives undefined, which differs from both statuses, so it is refused here too and
  // the lines below can rely on a laboratory.
  if (lab?.status !== 'building' && lab?.status !== 'researching') return false;
  lab.health = Math.max(0, lab.health - damage);
  emit(s, 'research_interrupted', { labId: id });
  if (lab.health === 0) knockOut(s, lab);
  return true;
}

/** Seconds of research of a team's most advanced laboratory. */
export function teamProgress(s: BattleState, team: Team): number {
  let most = 0;
  for (const lab of s.research) {
    // A laboratory that is being rebuilt keeps its research but counts as 0 here until it is at
    // work again.
    if (lab.team === team && lab.status === 'researching') most = Math.max(most, lab.research);
  }
  return most;
}

function travel(s: BattleState, lab: Lab, dt: number): void {
  const { engineer } = lab;
  move(s, engineer, dt);
  // An engineer who is reacting to something doesn't start work, even if he is close enough.
  if (engineer.reaction || distanceToSite(lab) >= WORKING_DISTANCE) return;
  endJourney(s, engineer);
  engineer.currentSpeed = 0;
  lab.status = 'building';
  emit(s, 'engineer_arrived', { labId: lab.id });
}

function build(s: BattleState, lab: Lab, dt: number): void {
  move(s, lab.engineer, dt);
  // Building pauses without losing progress while the engineer reacts or is more than 60 away.
  if (lab.engineer.reaction || distanceToSite(lab) > WORKING_DISTANCE) return;
  lab.build = Math.min(LAB_BUILD_SECONDS, lab.build + dt);
  // Many small steps may add up to a hair less than the full time; the tolerance keeps that from
  // costing another step, and the next line restores the exact value that readiness checks compare
  // with.
  if (lab.build < LAB_BUILD_SECONDS - 1e-8) return;
  lab.build = LAB_BUILD_SECONDS;
  lab.status = 'researching';
  lab.owner = lab.team;
  lab.health = LAB_HEALTH;
  emit(s, 'research_occupied', { labId: lab.id });
}

function distanceToSite({ x, y, engineer }: Lab): number {
  return Math.hypot(engineer.x - x, engineer.y - y);
}

function knockOut(s: BattleState, lab: Lab): void {
  s.researchLost ??= [false, false];
  s.researchLost[lab.team] = true;
  lab.owner = null;
  lab.build = 0;
  // Complete research is tested first, so such a site is lost even when an engineer could set out.
  // With less, the research stays and building starts from 0.
  if (lab.research >= RESEARCH_SECONDS) lab.status = 'destroyed';
  else if (staffBlocked(s, lab.team)) lab.status = 'engineer_waiting';
  else sendEngineerAgain(s, lab);
  emit(s, 'research_destroyed', { labId: lab.id });
}

/** The engineer sets out from the barracks once more. */
function sendEngineerAgain(s: BattleState, lab: Lab): void {
  const { x, y } = BASES[lab.team];
  lab.engineer.x = x;
  lab.engineer.y = y;
  lab.engineer.leftBarracks = false;
  sendEngineer(s, lab);
}

function replaceEngineer(s: BattleState, lab: Lab): void {
  const { id, team } = lab;
  const { x, y } = BASES[team];
  // The running number gives the new engineer an id that differs from that of the fallen one.
  lab.engineer = actor(s, {
    id: `eng_${id}_${s.actorSequence++}`,
    type: 'engineer',
    team,
    era: supplyEra(s, team),
    faction: team === 1 ? s.enemyFaction : s.faction,
    x,
    y,
  });
  sendEngineer(s, lab);
}

function sendEngineer(s: BattleState, lab: Lab): void {
  lab.status = 'travelling';
  routeTo(s, lab.engineer, { x: lab.x, y: lab.y });
}
