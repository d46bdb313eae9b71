import { prices } from '../../rules/loadout/unitTables';
import { ownEntry } from '../../rules/outsideRecord';
import { decorations } from '../career/careerTables';
import type { AccountRecord } from './accountRecord';
import { isSlotKey, isUnlockKey, regimentSlots } from './accountRecord';

/** One ticket pays any price; without one the coins do. */
export function pay(account: AccountRecord, cost: number): boolean {
  if (cost === 0) return true;
  if (account.tickets > 0) {
    account.tickets -= 1;
    return true;
  }
  if (account.balance < cost) return false;
  account.balance -= cost;
  return true;
}

/** Buys a decoration unless the player owns it, and puts it on. */
export function buyDecoration(account: AccountRecord, id: string): boolean {
  const decoration = ownEntry(decorations, id);
  if (!decoration) return false;
  const [kind, , price, direction] = decoration;
  const { career } = account;
  if (!career.owned.includes(id)) {
    if (!pay(account, price)) return false;
    career.owned = Object.keys(decorations).filter((other) => other === id || career.owned.includes(other));
  }
  career.equipped[kind][direction] = id;
  return true;
}

/** Puts a decoration on; without one, takes off that of a direction, or all of the emblem. */
export function equipDecoration(
  account: AccountRecord,
  kind: string,
  id: string | null = null,
  direction?: string | null,
): boolean {
  if (kind !== 'rank' && kind !== 'medal') return false;
  const { equipped, owned } = account.career;
  if (id !== null) {
    const decoration = owned.includes(id) ? ownEntry(decorations, id) : undefined;
    if (decoration?.[0] !== kind) return false;
    equipped[kind][decoration[3]] = id;
  } else if (direction) {
    delete equipped[kind][direction];
  } else {
    equipped[kind] = {};
  }
  return true;
}

/** Unlocks a faction preset, the personal paint or a tactic slot. */
export function buy(account: AccountRecord, key: string): boolean {
  if (!isUnlockKey(key)) return false;
  if (account.unlocks[key]) return true;
  if (!pay(account, unlockPrice(key))) return false;
  account.unlocks[key] = true;
  account.regiments = regimentSlots(account.unlocks);
  return true;
}

function unlockPrice(key: string): number {
  if (isSlotKey(key)) return prices.tacticalSlot;
  return key === 'personalPaint' ? prices.personalPaint : prices.personalFaction;
}
