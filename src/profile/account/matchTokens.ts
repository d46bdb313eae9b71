import type { MatchSettlement, SettlementAwards } from '../../page/handles/accountHandles';
import { fieldsOf, isDateStamp, ownEntry, setOwnEntry } from '../../rules/outsideRecord';
import type { CareerPolicy } from '../career/careerScoring';
import { recordCareer } from '../career/careerScoring';
import type { AccountRecord, CurrentMatch } from './accountRecord';
import { latestDays, MATCH_KEY_LENGTH, MATCHES } from './accountRecord';

type ScoredAccount = AccountRecord & { rules: CareerPolicy };

/**
 * Opens a match and answers its token, by which it is settled once. An unfinished competitive match counts as
 * an escape now; any other is dropped.
 */
export function beginMatch(
  account: ScoredAccount,
  identity?: string | null,
  competitive = false,
  mode = competitive ? 'direct' : 'solo',
): string | false {
  if (identity != null) {
    if (typeof identity !== 'string' || identity.length > MATCH_KEY_LENGTH) return false;
    if (ownEntry(account.settledMatches, identity) !== undefined) return false;
    const open = ownEntry(account.activeMatches, identity);
    if (open !== undefined) return open;
  }
  const number = account.nextMatch + 1;
  if (!Number.isSafeInteger(number) || !closeCurrentMatch(account)) return false;
  const token = `${account.terminalId}:${number}`;
  const key = identity ?? token;
  account.nextMatch = number;
  addMatch(account.activeMatches, key, token);
  account.currentMatch = { key, token, competitive: competitive === true, mode };
  return token;
}

/** Keeps what an escape from the current match would be charged by; takes the state of the battle. */
export function rememberProgress(account: AccountRecord, token: string, battle: unknown): boolean {
  const match = account.currentMatch;
  if (!token || match?.token !== token || !match.competitive) return false;
  const { elapsed, losses, enemyLosses, playerName } = fieldsOf(battle);
  match.progress = {
    elapsed: Number.isFinite(elapsed) ? Math.max(0, elapsed as number) : 0,
    // Copies: the battle goes on counting in its own tallies.
    ownLosses: structuredClone(losses),
    enemyLosses: structuredClone(enemyLosses),
    playerName,
  };
  return true;
}

/** Scores a match; its token is used up by it. */
export function settle(
  account: ScoredAccount,
  token: string,
  settlement: MatchSettlement,
  date: Date = new Date(),
): SettlementAwards | false {
  const key = Object.keys(account.activeMatches).find((match) => account.activeMatches[match] === token);
  if (key === undefined || !isSettlement(settlement) || !isDateStamp(date.getTime())) return false;
  const mode = modeOf(account.currentMatch);
  if (account.currentMatch?.token === token) account.currentMatch = null;
  delete account.activeMatches[key];
  addMatch(account.settledMatches, key, token);
  if (settlement.abandoned && mode === 'solo') {
    return { reward: 0, completed: 0, protected: 0, fast: 0, experience: 0, merit: 0 };
  }
  const gain = recordCareer(account.career, settlement, mode, account.rules, date.getTime());
  if (!Number.isSafeInteger(account.balance + gain.reward)) return false;
  account.balance += gain.reward;
  account.totals.earned += gain.reward;
  account.totals.completed += 1;
  const day = localDay(date);
  account.daily = latestDays({ ...account.daily, [day]: (account.daily[day] ?? 0) + gain.reward });
  return { ...gain, completed: 1, protected: 0, fast: 0 };
}

/** False when the escape from an unfinished match can't be charged. */
function closeCurrentMatch(account: ScoredAccount): boolean {
  const match = account.currentMatch;
  if (!match || ownEntry(account.activeMatches, match.key) !== match.token) return true;
  if (!match.competitive) {
    delete account.activeMatches[match.key];
    return true;
  }
  return settle(account, match.token, escapeFrom(match)) !== false;
}

/** An unfinished match as it is charged: as it was when the account last heard of it. */
export function escapeFrom({ progress }: CurrentMatch): MatchSettlement {
  const noLosses = { infantry: 0, vehicles: 0 };
  return {
    outcome: 'defeat',
    abandoned: true,
    elapsed: progress?.elapsed ?? 0,
    ownLosses: progress?.ownLosses ?? noLosses,
    enemyLosses: progress?.enemyLosses ?? noLosses,
    playerName: progress?.playerName,
  };
}

function isSettlement(settlement: MatchSettlement): boolean {
  const { outcome, elapsed } = fieldsOf(settlement);
  if (outcome !== 'victory' && outcome !== 'defeat' && outcome !== 'draw') return false;
  return Number.isFinite(elapsed) && (elapsed as number) >= 0;
}

/** How the match on counts; without one, as a battle against the computer. */
export function modeOf(match: CurrentMatch | null): string {
  return match?.mode || (match?.competitive ? 'direct' : 'solo');
}

function addMatch(matches: Record<string, string>, key: string, token: string): void {
  setOwnEntry(matches, key, token);
  const keys = Object.keys(matches);
  if (keys.length > MATCHES && keys[0] !== undefined) delete matches[keys[0]];
}

function localDay(date: Date): string {
  const year = String(date.getFullYear()).padStart(4, '0');
  const month = String(date.getMonth() + 1).padStart(2, '0');
  return `${year}-${month}-${String(date.getDate()).padStart(2, '0')}`;
}
