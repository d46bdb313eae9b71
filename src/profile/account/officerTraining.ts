/*
 * Trains a single officer of an account, mostly against payment. Each exported function finds its
 * officer through traineeOf, checks the request, and calls pay only after those checks, so a
 * refused request leaves the officer as he was. Changes go straight into the account's record, and
 * the boolean answer tells whether the request holds.
 */
import type { Officer } from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { officerLevelPrices } from '../../rules/loadout/tacticTables';
import { isWhole } from '../../rules/outsideRecord';
import { pay } from './accountPurchases';
import type { AccountRecord } from './accountRecord';

const STRATEGY_PRICE = 100;
const COPY_PRICE = 100;

/** Strategies are learnt one after the other. */
export function buyOfficerStrategy(account: AccountRecord, id: number, slot: number): boolean {
  const officer = traineeOf(account, id);
  if (!officer || !isWhole(slot, 1, 6)) return false;
  if (slot <= officer.unlocked) return true;
  // The gap is tested before pay: asking for slot 5 with 3 unlocked is refused without a charge.
  if (slot > officer.unlocked + 1 || !pay(account, STRATEGY_PRICE)) return false;
  officer.unlocked = slot;
  officer.strategies[slot - 1] = true;
  return true;
}

export function setOfficerStrategy(
  account: AccountRecord,
  id: number,
  slot: number,
  enabled: boolean,
): boolean {
  const officer = traineeOf(account, id);
  if (!officer || !isWhole(slot, 1, officer.unlocked)) return false;
  officer.strategies[slot - 1] = enabled === true;
  return true;
}

export function upgradeOfficer(account: AccountRecord, id: number): boolean {
  const officer = traineeOf(account, id);
  if (!officer || officer.level >= 6) return false;
  const price = officerLevelPrices[officer.level] ?? 0;
  if (price <= 0 || !pay(account, price)) return false;
  officer.level += 1;
  return true;
}

/** Trains an officer up to what the first one knows. */
export function copyOfficer(account: AccountRecord, id: number): boolean {
  const officer = traineeOf(account, id);
  const first = traineeOf(account, 1);
  if (!officer || !first || officer === first) return false;
  // Taking the larger value keeps the price from going negative and an officer who is ahead from
  // losing levels.
  const level = Math.max(officer.level, first.level);
  const unlocked = Math.max(officer.unlocked, first.unlocked);
  if (!pay(account, COPY_PRICE * (level - officer.level + unlocked - officer.unlocked))) return false;
  officer.level = level;
  officer.unlocked = unlocked;
  // A fresh array, or switching one officer's strategy later would switch the other's too.
  officer.strategies = [...first.strategies];
  return true;
}

/** Officers 1 to 5; the commander has nothing to learn. */
function traineeOf(account: AccountRecord, id: number): Officer | undefined {
  return account.officers.find((officer) => officer.id === id && id !== COMMANDER);
}
