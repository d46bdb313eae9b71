/*
 * Closes a battle and turns its final state into the result record. Captures, stalemates,
 * surrenders and departures pass through evaluateMatch, which sets the phase, clears the input
 * mode, stores the result and emits match_finished. Surrender and departure first bring the state
 * into a form that evaluateMatch accepts, then adjust the stored result. Index 0 is the own side,
 * index 1 the enemy.
 */
import type {
  BattleResult,
  BattleState,
  EndReason,
  Outcome,
  ScoreTable,
  Team,
} from '../../records/battleTypes';
import { copy } from '../../rules/plainCopy';
import { emit } from '../events/eventLog';
import { isAtWork } from '../research/supplyEra';
import { battleScore } from './battleScore';

const NICKNAME = 'Orvane厉害哦';
export const NAME_LENGTH = 12;

/** Ends the match when a barracks has fallen, or by score when nobody can win any more. */
export function evaluateMatch(s: BattleState, reason?: EndReason): void {
  if (!s.matchEnabled || s.phase !== 'running' || (s.finale && !s.finale.complete)) return;
  if (reason !== 'stalemate' && !s.bases.some((base) => base.capturedBy != null)) return;
  const score = battleScore(s);
  const outcome = reason === 'stalemate' ? outcomeByScore(score) : outcomeByCapture(s);
  // The outcome doubles as the phase, so a second call stops at the 'running' check and emits
  // nothing.
  s.phase = outcome;
  s.inputMode = { kind: 'none' };
  s.result = matchResult(s, outcome, reason ?? s.finale?.reason ?? 'barracks_capture', score);
  emit(s, 'match_finished', s.result);
}

export function surrender(s: BattleState): boolean {
  if (s.phase !== 'running' || s.finale) return false;
  s.bases[0].capturedBy = 1;
  s.matchEnabled = true;
  evaluateMatch(s);
  // Without a finale evaluateMatch has filed this as 'barracks_capture'; the reason can be
  // replaced only once the result exists.
  if (s.result) s.result.reason = 'surrender';
  return true;
}

/** Ends a battle that a side has left. A call that comes late, after the battle was closed, is refused. */
export function finishDeparture(s: BattleState, won: boolean, disconnected = false): boolean {
  if (s.result || s.phase === 'closed') return false;
  // evaluateMatch ignores a battle that is not running or whose finale is incomplete, so both are
  // reset before the call.
  s.phase = 'running';
  s.matchEnabled = true;
  s.finale = null;
  const [loser, winner]: [Team, Team] = won ? [1, 0] : [0, 1];
  s.bases[loser].capturedBy = winner;
  evaluateMatch(s, 'departure');
  return noteDeparture(s, won, disconnected);
}

export function displayName(value: unknown): string {
  const name = typeof value === 'string' ? value.trim() : '';
  // Spreading cuts by code points, so no surrogate pair is split: 15 letters shrink to 12. Blank
  // or non-string input gets the nickname.
  return [...name].slice(0, NAME_LENGTH).join('') || NICKNAME;
}

function noteDeparture({ result }: BattleState, won: boolean, disconnected: boolean): boolean {
  if (!result) return false;
  result.abandoned = !won;
  result.opponentLeft = won && !disconnected;
  result.disconnected = won && disconnected;
  return true;
}

function outcomeByScore({ totals: [own, enemy] }: ScoreTable): Outcome {
  if (own === enemy) return 'draw';
  return own > enemy ? 'victory' : 'defeat';
}

function outcomeByCapture({ bases: [own, enemy] }: BattleState): Outcome {
  // Relies on at least one barracks having fallen, which evaluateMatch has checked; two fallen
  // ones make a draw.
  if (own.capturedBy == null) return 'victory';
  return enemy.capturedBy == null ? 'defeat' : 'draw';
}

function matchResult(s: BattleState, outcome: Outcome, reason: EndReason, score: ScoreTable): BattleResult {
  // For ordersPerMinute the time counts as at least one second, which avoids a division by zero:
  // 30 orders in 90 seconds give 20, 5 orders at second 0 give 300.
  return {
    outcome,
    reason,
    score,
    elapsed: s.elapsed,
    protectedResearch: [keptResearch(s, 0), keptResearch(s, 1)],
    ownLosses: copy(s.losses),
    enemyLosses: copy(s.enemyLosses),
    firstCombatAt: s.firstCombatAt,
    orders: s.sequence,
    ordersPerMinute: s.sequence / Math.max(s.elapsed / 60, 1 / 60),
    difficulty: s.difficulty,
    persona: s.opponentPersona ?? null,
    aiProfile: s.aiProfile ? { ...s.aiProfile } : null,
    playerName: displayName(s.playerName),
    opponent: {
      type: s.aiEnabled === false ? 'player' : 'ai',
      name: displayName(s.opponentName || s.opponentPersona || '内部人'),
      difficulty: s.difficulty,
    },
  };
}

/** All three laboratories at work at the end, and none ever lost. */
function keptResearch(s: BattleState, team: Team): boolean {
  if (s.researchLost?.[team]) return false;
  const labs = s.research.filter((lab) => lab.team === team);
  return labs.length === 3 && labs.every(isAtWork);
}
