import { OrvaneRiVoOpponent } from '../../src/ai/opponent/opponentModule';
import { OrvaneRiVoDesignModel as M } from '../../src/battle/battleModel';
import type { Checkpoint } from '../../src/battle/state/checkpoint';
import { battleFaults } from '../../src/battle/testing/battleFaults';
import { firstDifference } from '../../src/battle/testing/firstDifference';
import type { Actor, BattleState } from '../../src/records/battleTypes';
import { Dice } from './dice';
import { orderAtRandom } from './randomOrders';
import { enterMode, type SoakMode } from './soakModes';
import { type Stander, Watch } from './standers';

const STEP = 0.05;
/** Seconds between two looks at the record, and between two saves. */
const CHECK = 20;
const SAVE = 90;
/** Seconds for which a restored battle is played on beside its original. */
const SIDE_BY_SIDE = 15;

export interface SoakReport {
  seed: number;
  mode: SoakMode;
  seconds: number;
  saves: number;
  end: string;
  faults: string[];
  standers: Stander[];
  /** The share of their time that everybody together stood. */
  stood: number;
}

/** Plays one match, whose players do whatever comes into their minds. The same seed plays the same match. */
export function playSoakMatch(seed: number, mode: SoakMode, limit: number): SoakReport {
  const dice = new Dice(seed);
  const watch = new Watch();
  const faults: string[] = [];
  let saves = 0;
  const s = opened(seed, dice);
  try {
    enterMode(s, mode);
    let nextOrder = 5;
    for (let second = 1; s.phase === 'running' && second <= limit; second++) {
      if (second >= nextOrder) {
        orderAtRandom(s, dice);
        nextOrder = second + dice.between(1, 25);
      }
      const present = second % CHECK === 0 ? fighters(s) : null;
      playOn(s, 1);
      watch.look(s);
      if (present) faults.push(...battleFaults(s), ...lostOf(s, present));
      if (second % SAVE === 0 && s.phase === 'running') {
        saves++;
        const difference = driftAfterSave(s, dice);
        if (difference) faults.push(`drifted apart after the save at ${second} s: ${difference}`);
      }
      if (faults.length > 0) break;
    }
  } catch (error) {
    faults.push(`threw ${error instanceof Error ? error.stack : error}`);
  }
  const { standers, stood, present } = watch;
  const report = { seed, mode, seconds: Math.round(s.elapsed), saves, end: endOf(s), faults, standers };
  M.dispose(s);
  return { ...report, stood: stood / Math.max(1, present) };
}

export function opened(seed: number, dice: Dice): BattleState {
  const s = M.create(seed);
  s.opponentPersona = dice.pick(OrvaneRiVoOpponent.PERSONAS);
  s.aiProfile = OrvaneRiVoOpponent.profileFor(s.opponentPersona);
  s.eraChoices = dice.pick([
    ['cross', 'cross'],
    ['2030', '2030'],
    ['1970', '2030'],
  ]);
  s.setupEnemyFaction = dice.pick(M.FACTIONS).id;
  s.deploymentLimits = { artillery: 18, rocket: 3, scouts: 1, modernWaves: 5 };
  s.initialStrategy = dice.pick(['advance', 'rush', 'defend'] as const);
  const formations = 1 + Math.floor(dice.next() * 5);
  M.start(s, formations, dice.pick(M.FACTIONS).id);
  for (let i = 0; i < formations; i++) {
    M.mapClick(s, dice.between(600, 2600), (M.HEIGHT * (i + 0.5)) / formations);
  }
  // Some players leave their battle to their officers, who order it all by themselves.
  if (dice.chance(0.25)) M.delegate(s);
  return s;
}

export function playOn(s: BattleState, seconds: number): void {
  for (let step = 0; step < Math.round(seconds / STEP) && s.phase === 'running'; step++) {
    if (s.delegated) M.stepDelegated(s, STEP);
    else M.step(s, STEP);
  }
}

function fighters({ units, enemies, supportUnits }: BattleState): Actor[] {
  return [...units, ...enemies, ...supportUnits];
}

/** Nobody leaves a battle alive. */
function lostOf(s: BattleState, before: readonly Actor[]): string[] {
  const present = new Set(fighters(s));
  return before.filter((a) => a.alive && !present.has(a)).map((a) => `${a.id} is alive and on no list`);
}

/** Where a restored battle and its original differ after both were played on in the same way. */
function driftAfterSave(s: BattleState, dice: Dice): string | null {
  // Nobody has chosen anything when a battle is restored.
  M.cancelInput(s);
  s.selectedFormation = null;
  const restored = M.restoreCheckpoint(structuredClone(M.checkpoint(s)) as Checkpoint);
  const same = dice.copy();
  for (let second = 0; second < SIDE_BY_SIDE; second += 5) {
    orderAtRandom(s, dice);
    orderAtRandom(restored, same);
    playOn(s, 5);
    playOn(restored, 5);
  }
  const difference =
    firstDifference(s, restored) ??
    firstDifference(s.actorIndex, restored.actorIndex) ??
    firstDifference(s.queued, restored.queued);
  M.dispose(restored);
  return difference;
}

function endOf({ phase, result }: BattleState): string {
  return result ? `${phase} by ${result.reason}` : 'undecided';
}
