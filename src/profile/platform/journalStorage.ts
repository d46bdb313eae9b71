import type { TextStorage } from '../../page/deviceStorage';
import { fieldsOf } from '../../rules/outsideRecord';
import { type AccountRecord, cleanAccount } from '../account/accountRecord';
import type { AccountOperation, AccountStorage } from '../account/accountTransaction';
import { escapeFrom, modeOf } from '../account/matchTokens';
import { randomId } from '../account/randomId';
import { careerScores } from '../career/careerRecord';
import type { Receipt } from './journalStore';
import { activeAccount, journalText, putBackJournal, readJournal, writeJournal } from './journalStore';

/**
 * Keeps a platform account in its journal: the record as it is now, and each change that the platform still has to
 * hear of. `onJournalled` is called within the change, which may yet be withdrawn.
 */
export function journalStorage(storage: TextStorage, id: string, onJournalled: () => void): AccountStorage {
  let beforeChange: string | null = null;
  return {
    journal: true,
    getItem() {
      const journal = readJournal(storage, id);
      return journal && JSON.stringify(journal.data);
    },
    setItem(_key, text, operation) {
      // What no player and no match has changed is the platform's to say.
      if (!operation) return;
      if (activeAccount(storage) !== id) throw new Error('账号已切换');
      const journal = readJournal(storage, id);
      if (!journal) throw new Error('平台存档不可用');
      beforeChange = journalText(storage, id);
      const before = cleanAccount(journal.data);
      const data = fieldsOf(JSON.parse(text));
      const after = cleanAccount(data);
      const entry = entryFor(operation, before, after);
      journal.data = data;
      if (entry) {
        journal.ops.push(entry);
        journal.settlements.push(receiptFor(before, after));
      }
      writeJournal(storage, id, journal);
      if (entry) onJournalled();
    },
    withdraw() {
      if (beforeChange !== null) putBackJournal(storage, id, beforeChange);
    },
  };
}

/** What the platform hears of a change; nothing of a match that only begins or goes on. */
function entryFor(
  operation: AccountOperation,
  before: AccountRecord,
  after: AccountRecord,
): AccountOperation | null {
  const { name, args } = operation;
  const match = before.currentMatch;
  switch (name) {
    case 'rememberProgress':
      return null;
    case 'beginMatch':
      if (!match || after.career.escapes === before.career.escapes) return null;
      return { name: 'reward', args: [match.key, escapeFrom(match), modeOf(match)] };
    case 'settle': {
      const [token, settlement] = args;
      if (fieldsOf(settlement).abandoned && !match?.competitive) return null;
      const key = Object.keys(before.activeMatches).find((key) => before.activeMatches[key] === token);
      return { name: 'reward', args: [key, settlement, modeOf(match)] };
    }
    default:
      // Left out is not the same as null to the one who repeats the call.
      return { name, args: args.slice(0, args.findLastIndex((value) => value !== undefined) + 1) };
  }
}

function receiptFor(before: AccountRecord, after: AccountRecord): Receipt {
  const [old, now] = [careerScores(before.career), careerScores(after.career)];
  return {
    id: randomId(),
    gains: { experience: now.experience - old.experience, merit: now.merit - old.merit },
    before: before.balance,
    balance: after.balance,
    reward: after.totals.earned - before.totals.earned,
    completed: after.totals.completed,
    rank: after.career.rank,
    medal: after.career.medal,
    ...now,
    at: Date.now(),
  };
}
