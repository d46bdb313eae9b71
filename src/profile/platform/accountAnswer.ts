import { countOf, fieldsOf, isDateStamp, listOf, recordOf } from '../../rules/outsideRecord';
import { isAccountId } from './journalStore';

/** What the account service answers. Each request fills the fields that it is about. */
export interface AccountAnswer {
  /** The player's session belongs to a platform account. */
  bound: boolean;
  player: string;
  name: string;
  revision: number;
  /** The account as the service has it; clean it before reading single fields. */
  data: Readonly<Record<string, unknown>> | null;
  /** What this player may do. */
  access: unknown;
  receipts: AccountReceipt[];
  channels: Readonly<Record<string, unknown>>;
  adjusted: boolean;
  /** Links another device. */
  code: string;
  /** Of an advert that begins. */
  id: unknown;
  unit: unknown;
  ad: { done: boolean; seconds: number };
}

/** What the service made of one battle, advert or change. */
export interface AccountReceipt {
  kind: unknown;
  issued: number;
  detail: Readonly<Record<string, unknown>>;
}

export function readAnswer(body: unknown): AccountAnswer {
  const given = fieldsOf(body);
  const ad = fieldsOf(given.ad);
  return {
    bound: given.bound === true && isAccountId(given.player),
    player: isAccountId(given.player) ? given.player : '',
    name: textOf(given.name),
    revision: countOf(given.revision),
    data: recordOf(given.data),
    access: given.access,
    receipts: listOf(given.receipts).map(readReceipt),
    channels: fieldsOf(given.channels),
    adjusted: given.adjusted === true,
    code: textOf(given.code),
    id: given.id,
    unit: given.unit,
    ad: { done: ad.done === true, seconds: Number(ad.seconds) || 0 },
  };
}

function readReceipt(receipt: unknown): AccountReceipt {
  const { kind, issued, detail } = fieldsOf(receipt);
  const at = new Date(issued as string | number).getTime();
  return { kind, issued: isDateStamp(at) ? at : 0, detail: fieldsOf(detail) };
}

export function textOf(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
