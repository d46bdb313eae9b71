import { randomUUID } from 'node:crypto';
import { createAccount, type TerminalAccount } from '../../src/profile/account/terminalAccount';
import type { AccountReceipt } from '../../src/profile/platform/accountAnswer';
import type { KeptTables } from '../keptTables';
import type { Player } from '../players';
import { Refusal } from '../route';
import { FREE_NAMES, policy } from './platformRules';

/** A platform account as the server keeps it. */
export interface Account {
  id: string;
  name: string;
  /** Empty for none. Made by `hashPassword`. */
  password: string;
  /** Rises with every change. */
  revision: number;
  /** What the game keeps of a player. */
  data: object;
  /** The player who registered it. */
  founder: string;
  /** Names that were bought with it. */
  boughtNames: number;
  /** Ids of the latest uploaded changes: one that arrives again counts no second time. */
  counted: string[];
  /** Newest first, for the player to read. */
  receipts: AccountReceipt[];
}

const NAME_LENGTH = 12;
const RECEIPTS = 12;

export function accountsOf(tables: KeptTables): Map<string, Account> {
  return tables.table<Account>('accounts');
}

export function findByName(tables: KeptTables, name: string): Account | undefined {
  const sought = spelling(name);
  // One that has lost its name in a damaged file keeps nobody else out.
  const named = [...accountsOf(tables).values()].filter((account) => typeof account.name === 'string');
  return named.find((account) => spelling(account.name) === sought);
}

export function register(tables: KeptTables, player: Player, name: string, password: string): Account {
  const free = freeName(tables, name);
  const accounts = accountsOf(tables);
  const own = [...accounts.values()].filter(({ founder }) => founder === player.id);
  const bought = own.reduce((sum, { boughtNames }) => sum + boughtNames, 0);
  if (own.length >= FREE_NAMES + bought) throw new Refusal(403, '账号名额已满，可用金币增加名额');
  const account: Account = {
    id: randomUUID(),
    name: free,
    password,
    revision: 1,
    data: {},
    founder: player.id,
    boughtNames: 0,
    counted: [],
    receipts: [],
  };
  openRecord(account);
  accounts.set(account.id, account);
  return account;
}

export function rename(tables: KeptTables, account: Account, name: string): void {
  if (findByName(tables, name) !== account) account.name = freeName(tables, name);
  else account.name = name.trim();
  account.revision += 1;
}

/** From now on the player's session belongs to the account, and his browser is trusted with it. */
export function logIn(tables: KeptTables, player: Player, account: Account): void {
  player.account = account.id;
  player.accounts = [account.id, ...player.accounts.filter((id) => id !== account.id)];
  tables.table<Player>('players').set(player.id, player);
}

/** The account with the operations that the game has for it; each changes `data` at once. */
export function openRecord(account: Account): TerminalAccount {
  const record = createAccount({
    getItem: () => JSON.stringify(account.data),
    setItem: (_, text) => {
      account.data = JSON.parse(text);
    },
  });
  record.rules = policy;
  return record;
}

export function addReceipt(account: Account, kind: string, detail: AccountReceipt['detail']): void {
  account.receipts.unshift({ kind, issued: Date.now(), detail });
  account.receipts.length = Math.min(account.receipts.length, RECEIPTS);
}

function freeName(tables: KeptTables, name: string): string {
  const wanted = name.trim();
  if (!wanted) throw new Refusal(400, '请填写账号名');
  if ([...wanted].length > NAME_LENGTH) throw new Refusal(400, `账号名最多${NAME_LENGTH}个字`);
  if (findByName(tables, wanted)) throw new Refusal(409, '账号名已被使用');
  return wanted;
}

/** Full-width letters and capitals make no other name. */
function spelling(name: string): string {
  return name.trim().normalize('NFKC').toLowerCase();
}
