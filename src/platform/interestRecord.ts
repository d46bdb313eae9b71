import { type Fields, isCount } from '../rules/outsideRecord';

/** The player's wish for battles with others, and how many there are. */
export interface InterestRecord {
  /** Of the wish, so that the service counts it once. */
  id: string;
  /** The service hasn't counted it yet. */
  pending: boolean;
  /** The service's last totals. */
  downloads: number;
  wishes: number;
}

const TOTALS = ['downloads', 'wishes'] as const;

/** The record after a change; what the change doesn't name stays. A whole answer of the service may be one. */
export function withInterest(stored: Fields, change: Fields = {}): InterestRecord {
  const id = typeof stored.id === 'string' && /^[0-9a-f]{32}$/.test(stored.id) ? stored.id : newId();
  const record = { id, pending: stored.pending === true, downloads: 0, wishes: 0 };
  if (change.wish === true) record.pending = true;
  if (change.synced === true) record.pending = false;
  for (const total of TOTALS) {
    record[total] = [change[total], stored[total]].find(isCount) ?? 0;
  }
  return record;
}

function newId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
