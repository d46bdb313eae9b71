import type { TerminalAccount } from '../../src/profile/account/terminalAccount';
import { careerRanks } from '../../src/profile/career/careerTables';
import { fieldsOf, isDateStamp, listOf } from '../../src/rules/outsideRecord';
import { Refusal } from '../route';
import { type Account, addReceipt, openRecord } from './accounts';

/** The changes that a device may ask for by their name, as the player reads them when one is refused. */
const CHANGES = new Map([
  ['buyDecoration', '购买徽章装饰'],
  ['equipDecoration', '佩戴徽章装饰'],
  ['buy', '解锁'],
  ['buyOfficerStrategy', '军官策略'],
  ['setOfficerStrategy', '军官策略'],
  ['upgradeOfficer', '军官晋级'],
  ['copyOfficer', '复制军官'],
  ['saveProfile', '兵团战术'],
  ['copyRegiment', '复制兵团战术'],
  ['saveFaction', '保存阵营'],
  ['selectFaction', '选择阵营'],
  ['savePaint', '保存涂装'],
  ['selectPaint', '选择涂装'],
]);

type Settlement = Parameters<TerminalAccount['settle']>[1];

const BATCH = 12;
/** Far more than other devices could upload between two tries of the same batch. */
const COUNTED = 2000;
/** Of an id. Pages make shorter ones. */
const ID_LENGTH = 64;

/**
 * Carries out what a device has done since its last upload, each change once. Answers whether the outcome differs
 * from what the device had reckoned.
 */
export function applyChanges(account: Account, ops: unknown, settlements: unknown): boolean {
  const changes = listOf(ops);
  const receipts = listOf(settlements);
  if (changes.length > BATCH) throw new Refusal(413);
  const record = openRecord(account);
  let adjusted = false;
  let isNews = false;
  changes.forEach((change, index) => {
    const receipt = fieldsOf(receipts[index]);
    if (typeof receipt.id === 'string') {
      const id = receipt.id.slice(0, ID_LENGTH);
      if (account.counted.includes(id)) return;
      account.counted.push(id);
    }
    isNews = true;
    if (!applyChange(account, record, fieldsOf(change), receipt)) adjusted = true;
  });
  account.counted = account.counted.slice(-COUNTED);
  if (isNews) account.revision += 1;
  return adjusted;
}

/** False when the device had reckoned with something else. */
function applyChange(
  account: Account,
  record: TerminalAccount,
  change: Readonly<Record<string, unknown>>,
  receipt: Readonly<Record<string, unknown>>,
): boolean {
  const name = String(change.name);
  const args = listOf(change.args);
  if (name === 'reward') return countBattle(account, record, args, receipt);
  const label = CHANGES.get(name);
  const operations = record as unknown as Record<string, (...args: unknown[]) => unknown>;
  if (label && operations[name]?.(...args) !== false) return true;
  addReceipt(account, 'declined', { operation: label ?? name.slice(0, 40) });
  return false;
}

function countBattle(
  account: Account,
  record: TerminalAccount,
  [key, settlement, mode]: unknown[],
  receipt: Readonly<Record<string, unknown>>,
): boolean {
  const before = account.data;
  const isSolo = mode !== 'direct' && mode !== 'world';
  // Devices number their own battles against the computer, each from the start; only shared battles have a name.
  const token = record.beginMatch(isSolo ? null : (key as string), !isSolo, isSolo ? 'solo' : mode);
  const awards = token && record.settle(token, settlement as Settlement, dateOf(receipt.at));
  if (!awards) {
    // Left open, the battle would count as an escape when the next one begins.
    account.data = before;
    addReceipt(account, 'declined', { operation: '战局' });
    return false;
  }
  const { experience, merit } = fieldsOf(receipt.gains);
  const matched =
    awards.reward === receipt.reward && awards.experience === experience && awards.merit === merit;
  const rank = careerRanks[record.career.rank]?.[0];
  addReceipt(account, 'settlement', { matched, credit: awards.reward, rank });
  return matched;
}

/** When the battle was played, as far as the device can be believed. */
function dateOf(at: unknown): Date {
  return new Date(isDateStamp(at) ? Math.min(at, Date.now()) : Date.now());
}
