import { OrvaneRiVoOpponent } from '../../src/ai/opponent/opponentModule';
import { OrvaneRiVoDesignModel as M } from '../../src/battle/battleModel';
import type { Checkpoint } from '../../src/battle/state/checkpoint';
import { forgetMarchSlots } from '../../src/battle/stations/marchSlots';
import { retryAt } from '../../src/battle/tactics/marchArrival';
import { battleFaults } from '../../src/battle/testing/battleFaults';
import { firstDifference } from '../../src/battle/testing/firstDifference';
import type { Actor, BattleState } from '../../src/records/battleTypes';
import { definitions } from '../../src/rules/battlefield/mapThemes';
import { Dice } from './dice';
import { NeglectWatch } from './neglect';
import { orderAtRandom } from './randomOrders';
import { openShared, orderAsPeer } from './sharedOrders';
import { enterMode, type SoakMode } from './soakModes';
import { type Stander, Watch } from './standers';

const STEP = 0.05;
/** Seconds between two looks at the record, and between two saves. */
const CHECK = 20;
const SAVE = 60;
/** Seconds for which a restored battle is played on beside its original. */
const SIDE_BY_SIDE = 15;

export interface SoakReport {
  seed: number;
  mode: SoakMode;
  seconds: number;
  saves: number;
  end: string;
  /** What is wrong with the match: nothing. */
  faults: string[];
  standers: Stander[];
  /** The share of their time that everybody together stood. */
  stood: number;
}

type Order = (s: BattleState, dice: Dice) => void;

/** Plays one match, whose players do whatever comes into their minds. The same seed plays the same match. */
export function playSoakMatch(seed: number, mode: SoakMode, limit: number): SoakReport {
  const dice = new Dice(seed);
  const order: Order = mode.shared ? orderAsPeer : orderAtRandom;
  const watch = new Watch();
  const neglect = new NeglectWatch();
  const report: SoakReport = {
    seed,
    mode,
    seconds: 0,
    saves: 0,
    end: '',
    faults: [],
    standers: watch.standers,
    stood: 0,
  };
  const s = mode.shared ? openShared(seed, dice) : openSolo(seed, dice);
  const look = () => {
    watch.look(s);
    report.faults.push(...neglect.look(s));
  };
  try {
    enterMode(s, mode);
    let nextOrder = 5;
    let present = fighters(s);
    for (let second = 1; s.phase === 'running' && s.elapsed < limit && report.faults.length === 0; second++) {
      if (s.elapsed >= nextOrder) {
        order(s, dice);
        nextOrder = s.elapsed + dice.between(1, 25);
      }
      playSecond(s);
      look();
      if (second % CHECK === 0) {
        report.faults.push(...battleFaults(s), ...lostOf(s, present));
        present = fighters(s);
      }
      if (second % SAVE === 0 && s.phase === 'running') {
        report.saves++;
        report.faults.push(...driftAfterSave(s, dice, order, look));
      }
    }
  } catch (error) {
    report.faults.push(`threw ${error instanceof Error ? error.stack : error}`);
  }
  report.seconds = Math.round(s.elapsed);
  report.end = s.result ? `${s.phase} by ${s.result.reason}` : 'undecided';
  // An army of 1970 has lost against one of 2030 within two minutes.
  const [own, enemy] = s.eraChoices ?? [];
  if (own !== enemy) report.end += ` (${own} against ${enemy})`;
  report.stood = watch.share;
  M.dispose(s);
  return report;
}

/** A match against the computer. Some players leave it to their officers, and order about all the same. */
function openSolo(seed: number, dice: Dice): BattleState {
  const s = M.create(seed);
  s.mapId = dice.pick(definitions).id;
  s.opponentPersona = dice.pick(OrvaneRiVoOpponent.PERSONAS);
  s.aiProfile = OrvaneRiVoOpponent.profileFor(s.opponentPersona);
  s.eraChoices = dice.pick([
    ['cross', 'cross'],
    ['2030', '2030'],
    ['1970', '2030'],
  ]);
  s.setupEnemyFaction = dice.pick(M.FACTIONS).id;
  s.deploymentLimits = { artillery: 18, rocket: 3, scouts: 1, modernWaves: 5 };
  s.initialStrategy = dice.pick(['advance', 'rush', 'defend']);
  const formations = 1 + Math.floor(dice.next() * 5);
  M.start(s, formations, dice.pick(M.FACTIONS).id);
  for (let i = 0; i < formations; i++) {
    M.mapClick(s, dice.between(600, 2600), (M.HEIGHT * (i + 0.5)) / formations);
  }
  if (dice.chance(0.25)) M.delegate(s);
  return s;
}

function playSecond(s: BattleState): void {
  if (s.networkRoster) M.network.tickEnemy(s);
  const step = s.delegated ? M.stepDelegated : M.step;
  for (let i = 0; i < 1 / STEP && s.phase === 'running'; i++) step(s, STEP);
}

function fighters({ units, enemies, supportUnits }: BattleState): Actor[] {
  return [...units, ...enemies, ...supportUnits];
}

/** Nobody leaves a battle alive. */
function lostOf(s: BattleState, before: readonly Actor[]): string[] {
  const present = new Set(fighters(s));
  return before.filter((a) => a.alive && !present.has(a)).map((a) => `${a.id} is alive and on no list`);
}

/** Saves the battle, plays it on together with what was saved, and tells where the two differ then. */
function driftAfterSave(s: BattleState, dice: Dice, order: Order, look: () => void): string[] {
  // Nobody has chosen anything when a battle is restored.
  M.cancelInput(s);
  s.selectedFormation = null;
  // Who marches where and who has just been sent after his column isn't saved either.
  for (const f of [...s.formations, ...(s.networkEnemyFormations ?? [])]) forgetMarchSlots(f);
  for (const u of fighters(s)) retryAt.delete(u);
  const saved = Math.round(s.elapsed);
  const restored = M.restoreCheckpoint(structuredClone(M.checkpoint(s)) as Checkpoint);
  const same = dice.copy();
  for (let second = 0; second < SIDE_BY_SIDE; second++) {
    if (second % 5 === 0) {
      order(s, dice);
      order(restored, same);
    }
    playSecond(s);
    look();
    playSecond(restored);
  }
  const difference =
    firstDifference(s, restored) ??
    firstDifference(s.actorIndex, restored.actorIndex) ??
    firstDifference(s.queued, restored.queued);
  M.dispose(restored);
  return difference ? [`drifted apart after the save at ${saved} s: ${difference}`] : [];
}
