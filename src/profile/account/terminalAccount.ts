import type { PersonalProfile } from '../../records/battleTypes';
import { fieldsOf } from '../../rules/outsideRecord';
import type { CareerPolicy } from '../career/careerScoring';
import { buy, buyDecoration, equipDecoration } from './accountPurchases';
import type { AccountRecord } from './accountRecord';
import type { AccountStorage } from './accountTransaction';
import { catchUp, greetDevice, loadAccount, transact } from './accountTransaction';
import {
  copyRegiment,
  saveFaction,
  savePaint,
  saveProfile,
  selectFaction,
  selectPaint,
} from './loadoutChanges';
import { beginMatch, rememberProgress, settle } from './matchTokens';
import { buyOfficerStrategy, copyOfficer, setOfficerStrategy, upgradeOfficer } from './officerTraining';
import { playerLoadout } from './playerLoadout';

/** Every change that a player or a match can make to the account; each happens whole or not at all. */
const changes = {
  buyDecoration,
  equipDecoration,
  buy,
  buyOfficerStrategy,
  setOfficerStrategy,
  upgradeOfficer,
  saveProfile,
  copyRegiment,
  copyOfficer,
  saveFaction,
  savePaint,
  selectPaint,
  selectFaction,
  rememberProgress,
  beginMatch,
  settle,
};

type Changes = typeof changes;
type Operation<Change> = Change extends (account: never, ...args: infer Args) => infer Answer
  ? (...args: Args) => Answer
  : never;

/** The account of this device: its record, with the scoring rules in force and its operations. */
export type TerminalAccount = AccountRecord & { [Name in keyof Changes]: Operation<Changes[Name]> } & {
  rules: CareerPolicy;
  loadout(): PersonalProfile;
  catchUp(): void;
};

export function createAccount(storage: AccountStorage): TerminalAccount {
  const { account: record, stored } = loadAccount(storage);
  const account = record as TerminalAccount;
  hide(account, 'rules', {});
  hide(account, 'loadout', () => playerLoadout(account));
  hide(account, 'catchUp', () => catchUp(account, storage));
  // Only true itself counts: an entry called "journal" in the page's local storage is a text.
  const journal = storage.journal === true;
  for (const [name, change] of Object.entries(changes)) {
    const run = change as (account: TerminalAccount, ...args: unknown[]) => unknown;
    hide(account, name, (...given: unknown[]) => {
      const args = journal ? journalled(name, given) : given;
      const operation = journal ? { name, args } : undefined;
      return transact(account, storage, operation, () => run(account, ...args));
    });
  }
  if (fieldsOf(stored).launchReset !== true) greetDevice(account, storage);
  return account;
}

/** A battle and its result hold far more than the journal needs of them. */
function journalled(name: string, args: unknown[]): unknown[] {
  if (name === 'rememberProgress') {
    const { elapsed, losses, enemyLosses, playerName } = fieldsOf(args[1]);
    return [args[0], { elapsed, losses, enemyLosses, playerName }];
  }
  if (name === 'settle') {
    const { abandoned, opponentLeft, disconnected, ...settlement } = fieldsOf(args[1]);
    const { outcome, elapsed, ownLosses, enemyLosses, playerName, protectedResearch } = settlement;
    return [
      args[0],
      {
        abandoned: Boolean(abandoned),
        opponentLeft: Boolean(opponentLeft),
        disconnected: Boolean(disconnected),
        outcome,
        elapsed,
        ownLosses,
        enemyLosses,
        playerName,
        protectedResearch,
      },
    ];
  }
  return args;
}

/** Keeps a member out of the stored text and out of copies. */
function hide(account: TerminalAccount, name: string, value: unknown): void {
  Object.defineProperty(account, name, { value, writable: true, configurable: true, enumerable: false });
}
