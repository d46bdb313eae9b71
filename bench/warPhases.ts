import { OrvaneRiVoOpponent } from '../src/ai/opponent/opponentModule';
import { OrvaneRiVoDesignModel as M } from '../src/battle/battleModel';
import { reinforce } from '../src/battle/reinforcement/waveClocks';
import { opponentApi } from '../src/battle/serviceTables';
import { ROCKET_RADIUS } from '../src/battle/state/battleTables';
import { livingActors } from '../src/battle/state/forces';
import { supportFor } from '../src/battle/state/livingSupport';
import { requestRocketFire } from '../src/battle/support/rocketLauncher';
import { replenishSupport } from '../src/battle/support/supportSupply';
import type { BattleState } from '../src/records/battleTypes';

const STEP = 0.05;
/** Seconds for which armies fight before launchers turn on them, and then go on with that. */
const FIGHT = 8;
/** Losses and waves change the size of a battle; beyond this share of it they are no longer counted for that size. */
const TOLERANCE = 0.15;
const WAVE = 120;

/** Milliseconds of each step; none of a step that doesn't count. */
export type Times = (number | null)[];

/** What a war consists of, each phase with what its steps took. */
export interface Phase {
  name: string;
  play: (s: BattleState, living: number) => Times;
}

export const PHASES: readonly Phase[] = [
  { name: 'marching', play: march },
  { name: 'fighting', play: fight },
  {
    name: 'in rocket fire',
    play(s, living) {
      fireRockets(s);
      return fight(s, living);
    },
  },
];

/** By then guns and launchers have dug over the field, and whoever moves has to look for his way. */
export const LATE: Phase = {
  name: 'after a minute',
  play(s, living) {
    while (s.phase === 'running' && s.elapsed < 60) fight(s, living);
    return fight(s, living);
  },
};

/** Until the armies meet; then guns and launchers set out. A battle's first second, which sends all off, doesn't count. */
function march(s: BattleState): Times {
  const times: Times = [];
  while (!haveMet(s)) {
    const time = timedStep(s);
    times.push(s.elapsed > 1 ? time : null);
  }
  for (const team of [0, 1] as const) replenishSupport(s, team);
  return times;
}

function haveMet(s: BattleState): boolean {
  return s.projectiles.filter((p) => !p.impacted).length > livingActors(s).length / 50;
}

/** The launchers of both sides fire at the middle of the enemy's army. */
function fireRockets(s: BattleState): void {
  for (const team of [0, 1] as const) {
    const enemies = team === 0 ? s.enemies : s.units;
    const middle = { x: mean(enemies.map(({ x }) => x)), y: mean(enemies.map(({ y }) => y)) };
    for (const u of supportFor(s, team)) {
      if (u.type === 'rocket') requestRocketFire(s, u, { ...middle, radius: ROCKET_RADIUS });
    }
  }
}

/** Waves make up for the losses. */
function fight(s: BattleState, living: number): Times {
  const times: Times = [];
  for (const end = s.elapsed + FIGHT; s.phase === 'running' && s.elapsed < end; ) {
    const time = timedStep(s);
    const present = livingActors(s).length;
    times.push(Math.abs(present - living) <= living * TOLERANCE ? time : null);
    if (present + WAVE / 2 > living) continue;
    if (s.units.length < s.enemies.length) reinforce(s);
    else OrvaneRiVoOpponent.reinforce(s, opponentApi);
  }
  return times;
}

function timedStep(s: BattleState): number {
  const start = performance.now();
  M.stepDelegated(s, STEP);
  return performance.now() - start;
}

function mean(values: readonly number[]): number {
  return values.reduce((sum, value) => sum + value, 0) / values.length;
}
