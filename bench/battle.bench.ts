import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { OrvaneRiVoOpponent } from '../src/ai/opponent/opponentModule';
import { OrvaneRiVoDesignModel as M } from '../src/battle/battleModel';
import { reinforce } from '../src/battle/reinforcement/waveClocks';
import { opponentApi } from '../src/battle/serviceTables';
import type { BattleState } from '../src/battle/state/battleTypes';
import { livingActors } from '../src/battle/state/forces';
import { type MatchSetup, openedMatch } from '../src/battle/testing/playedMatch';
import { summarise } from './measure';
import { PlanningRecord } from './planningRecord';
import { openedWar } from './war';

const STEP = 0.05;
/** Regiments on either side, and the living actors that this makes. */
const SIZES = [
  { regiments: 2, living: 300 },
  { regiments: 5, living: 600 },
  { regiments: 8, living: 1000 },
  { regiments: 12, living: 1500 },
  { regiments: 16, living: 2000 },
];
/** Each step counts with the median of its times in so many runs of the same battle. */
const RUNS = 3;
/** Losses change the size of a battle; beyond this share of it they are no longer counted for that size. */
const TOLERANCE = 0.15;

/** An army smaller than this gets another wave in the long battle. */
const LAST_STAND = 60;

const MATCHES: MatchSetup[] = [
  { seed: 1, own: 'china', enemy: 'usa', formations: 5 },
  { seed: 5, own: 'europe', enemy: 'soviet', formations: 5, modern: true },
];

/** Whole battles without a screen: what a step costs, how fast a match runs, and what a long battle keeps. */
export function bench(): void {
  // First, while nothing else is on the heap.
  measureMemory();
  for (const setup of MATCHES) measureMatch(setup);
  warmUp();
  for (const modern of [false, true]) {
    for (const { regiments, living } of SIZES) measureWar(regiments, living, modern);
  }
}

/** The engine compiles the battle anew with each of the first battles that it meets; then its pace is steady. */
function warmUp(): void {
  for (let battle = 0; battle < 8; battle++) {
    const s = openedWar(SIZES[0].regiments, battle % 2 === 1, battle);
    while (s.phase === 'running' && s.elapsed < 30) M.stepDelegated(s, STEP);
  }
}

interface TimedStep {
  fighting: boolean;
  counts: boolean;
  times: number[];
  planning: number[];
}

function measureWar(regiments: number, living: number, modern: boolean): void {
  const steps: TimedStep[] = [];
  const record = new PlanningRecord();
  for (let run = 0; run < RUNS; run++) {
    record.run(() => {
      const s = openedWar(regiments, modern, 1);
      for (let i = 0; s.phase === 'running' && s.elapsed < (modern ? 32 : 55); i++) {
        const start = performance.now();
        M.stepDelegated(s, STEP);
        const time = performance.now() - start;
        steps[i] ??= describeStep(s, living);
        steps[i].times.push(time);
        steps[i].planning.push(record.spent());
      }
    });
  }
  const era = modern ? '2030' : '1970';
  // In its first second a battle sends everybody off.
  const counted = steps.slice(1 / STEP).filter((step) => step.counts);
  tell(
    `${living} actors of ${era}, marching`,
    counted.filter((step) => !step.fighting),
  );
  tell(
    `${living} actors of ${era}, fighting`,
    counted.filter((step) => step.fighting),
  );
}

function describeStep(s: BattleState, living: number): TimedStep {
  const present = livingActors(s).length;
  const inFlight = s.projectiles.filter((p) => !p.impacted).length;
  return {
    fighting: inFlight > present / 50,
    counts: Math.abs(present - living) <= living * TOLERANCE,
    times: [],
    planning: [],
  };
}

function tell(name: string, steps: readonly TimedStep[]): void {
  if (steps.length === 0) return;
  const times = steps.map((step) => middle(step.times));
  const planning = steps.map((step) => middle(step.planning));
  summarise(name, times, toldPlanning(planning, sum(times)));
}

function toldPlanning(planning: readonly number[], total: number): string {
  const most = planning.reduce((longest, time) => Math.max(longest, time), 0);
  return `planning ${((100 * sum(planning)) / total).toFixed(1)} %, at most ${most.toFixed(1)} ms`;
}

function measureMatch(setup: MatchSetup): void {
  const record = new PlanningRecord();
  const planning: number[] = [];
  record.run(() => {
    const s = openedMatch(setup);
    const start = performance.now();
    while (s.phase === 'running') {
      M.stepDelegated(s, STEP);
      planning.push(record.spent());
    }
    const seconds = (performance.now() - start) / 1000;
    const pace = Math.round(s.elapsed / seconds);
    console.log(
      `${setup.own} against ${setup.enemy}: ${Math.round(s.elapsed)} s of battle in ${seconds.toFixed(1)} s, ` +
        `${pace} times as fast as its clock   ${toldPlanning(planning, 1000 * seconds)}`,
    );
  });
}

/** Half an hour in which nobody may win: barracks are made whole, and an army that is nearly gone gets a wave. */
function measureMemory(): void {
  const s = openedMatch({ seed: 4, own: 'soviet', enemy: 'europe', formations: 5 });
  s.deploymentLimits.modernWaves = -1;
  const kept = [0, 10, 30].map((minute) => {
    while (s.elapsed < 60 * minute) {
      M.stepDelegated(s, 0.1);
      for (const base of s.bases) Object.assign(base, { health: base.maxHealth, captureProgress: 0 });
      if (s.units.length < LAST_STAND) reinforce(s);
      if (s.enemies.length < LAST_STAND) OrvaneRiVoOpponent.reinforce(s, opponentApi());
      if (s.phase !== 'running') throw new Error(`The long battle ended after ${Math.round(s.elapsed)} s`);
    }
    return `minute ${minute} ${collectedHeap().toFixed(1)} MB with ${livingActors(s).length} actors`;
  });
  console.log(`heap after collection: ${kept.join(', ')}`);
}

function collectedHeap(): number {
  setFlagsFromString('--expose-gc');
  runInNewContext('gc')();
  return process.memoryUsage().heapUsed / 2 ** 20;
}

function middle(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[values.length >> 1];
}

function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0);
}
