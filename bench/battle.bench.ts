import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { OrvaneRiVoOpponent } from '../src/ai/opponent/opponentModule';
import { OrvaneRiVoDesignModel as M } from '../src/battle/battleModel';
import { planningClock } from '../src/battle/motion/planningClock';
import { reinforce } from '../src/battle/reinforcement/waveClocks';
import { opponentApi } from '../src/battle/serviceTables';
import { livingActors } from '../src/battle/state/forces';
import { type MatchSetup, openedMatch } from '../src/battle/testing/playedMatch';
import type { BattleState } from '../src/records/battleTypes';
import { safePlan } from '../src/rules/navigation/safeRoutes';
import { summarise } from './measure';
import { type Profile, profiled, timeIn } from './profile';
import { openedWar } from './war';
import { LATE, PHASES, type Phase, type Times } from './warPhases';

const STEP = 0.05;
/**
 * How many routes a step plans depends on the clock. With a fixed time for each, every run fights the same battle.
 * (An eighth, because its sums are exact.)
 */
const ROUTE_TIME = 0.125;

/** Regiments on either side, and the living actors that this makes. */
const SIZES = [
  { regiments: 2, living: 300 },
  { regiments: 5, living: 600 },
  { regiments: 8, living: 1000 },
  { regiments: 12, living: 1500 },
  { regiments: 16, living: 2000 },
];
const ERAS = [
  { name: '1970', modern: false, advance: 1000 },
  { name: '2030', modern: true, advance: 650 },
];
/** Each step counts with the middle one of its times in so many runs of the same war. */
const RUNS = 3;
/** An army smaller than this gets another wave in the long battle. */
const LAST_STAND = 60;

const MATCHES: MatchSetup[] = [
  { seed: 1, own: 'china', enemy: 'usa', formations: 5 },
  { seed: 5, own: 'europe', enemy: 'soviet', formations: 5, modern: true },
];

/** Whole battles without a screen: what a step costs, how fast a match runs, and what a long battle keeps. */
export async function bench(): Promise<void> {
  const { now } = planningClock;
  let looks = 0;
  planningClock.now = () => ROUTE_TIME * looks++;
  // First, while nothing else is on the heap.
  measureMemory();
  for (const setup of MATCHES) measureMatch(setup);
  await measureWars();
  planningClock.now = now;
}

type War = (typeof ERAS)[number] & (typeof SIZES)[number];

/** The largest battles that players fight have to stay quick for long. */
function phasesOf({ modern, living }: War): readonly Phase[] {
  return modern && living === 1500 ? [...PHASES, LATE] : PHASES;
}

/**
 * Fights all wars by turns, so that other work on the machine strikes another step of a war in every run. So does
 * the engine's own, which the matches have in.
 */
async function measureWars(): Promise<void> {
  const wars: War[] = ERAS.flatMap((era) => SIZES.map((size) => ({ ...era, ...size })));
  const watched: WatchedPhase[][] = [];
  for (const war of wars) watched.push(await watchWar(war));
  const runs = [watched.map((phases) => phases.map(({ times }) => times))];
  while (runs.length < RUNS) {
    runs.push(
      wars.map((war) => {
        const s = opened(war);
        return phasesOf(war).map(({ play }) => play(s, war.living));
      }),
    );
  }
  wars.forEach((war, place) => {
    phasesOf(war).forEach((phase, i) => {
      const times = middleTimes(runs.map((run) => run[place][i]));
      const name = `${war.living} actors of ${war.name}, ${phase.name}`;
      summarise(name, times, toldPlanning(watched[place][i].profile));
    });
  });
}

interface WatchedPhase {
  times: Times;
  profile: Profile;
}

async function watchWar(war: War): Promise<WatchedPhase[]> {
  const s = opened(war);
  const phases: WatchedPhase[] = [];
  for (const { play } of phasesOf(war)) {
    let times: Times = [];
    const profile = await profiled(() => {
      times = play(s, war.living);
    });
    phases.push({ times, profile });
  }
  return phases;
}

function opened({ regiments, modern, advance }: War): BattleState {
  return openedWar(regiments, modern, 1, advance);
}

function middleTimes(runs: readonly Times[]): number[] {
  const steps = runs[0].map((_, step) => runs.flatMap((times) => times[step] ?? []));
  return steps
    .filter((times) => times.length > 0)
    .map((times) => times.sort((a, b) => a - b)[times.length >> 1]);
}

/** Nobody plans a route before there is danger: until then every way is straight. */
function toldPlanning(profile: Profile): string {
  const share = timeIn(profile, safePlan.name) / timeIn(profile, M.stepDelegated.name);
  return `planning routes ${(100 * share).toFixed(1)} %`;
}

function measureMatch(setup: MatchSetup): void {
  const s = openedMatch(setup);
  const times: number[] = [];
  const start = performance.now();
  for (let last = start; s.phase === 'running'; ) {
    M.stepDelegated(s, STEP);
    const now = performance.now();
    if (s.elapsed > 1) times.push(now - last);
    last = now;
  }
  const seconds = (performance.now() - start) / 1000;
  const pace = Math.round(s.elapsed / seconds);
  summarise(
    `${setup.own} against ${setup.enemy}`,
    times,
    `${Math.round(s.elapsed)} s in ${seconds.toFixed(1)} s: ${pace} times as fast as its clock`,
  );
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
      if (s.enemies.length < LAST_STAND) OrvaneRiVoOpponent.reinforce(s, opponentApi);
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
