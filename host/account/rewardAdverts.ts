import { randomUUID } from 'node:crypto';
import { Refusal } from '../route';
import { type Account, addReceipt, openRecord } from './accounts';
import { policy, VIDEO_COINS } from './platformRules';

interface Advert {
  id: string;
  begun: number;
  paid: boolean;
}

/** The reward videos that are being watched: one for each account. */
export type Adverts = Map<string, Advert>;

export function startAdvert(adverts: Adverts, account: Account): { id: string } {
  const advert = { id: randomUUID(), begun: Date.now(), paid: false };
  adverts.set(account.id, advert);
  return { id: advert.id };
}

/** Counts what the page has seen, but no faster than time goes by, and pays once for the whole video. */
export function watchAdvert(
  adverts: Adverts,
  account: Account,
  id: unknown,
  position: unknown,
): { done: boolean; seconds: number } {
  const advert = adverts.get(account.id);
  if (!advert || advert.id !== id) throw new Refusal(409, '广告已失效，请重新观看');
  const passed = (Date.now() - advert.begun) / 1000;
  const seconds = Math.min(policy.seconds, passed, Math.max(0, Number(position) || 0));
  if (seconds >= policy.seconds && !advert.paid) {
    advert.paid = true;
    payCoins(account, VIDEO_COINS);
    addReceipt(account, 'ad', { coins: VIDEO_COINS });
  }
  return { done: advert.paid, seconds };
}

/** A negative amount is a price. */
export function payCoins(account: Account, coins: number): void {
  const record = openRecord(account);
  if (record.balance + coins < 0) throw new Refusal(403, '金币不足');
  account.data = { ...record, balance: record.balance + coins };
  account.revision += 1;
}
