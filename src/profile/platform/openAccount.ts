import type { AccountStorage } from '../account/accountTransaction';
import { createAccount, type TerminalAccount } from '../account/terminalAccount';
import type { AccountLink } from './accountLink';
import { uploadJournal } from './accountUpload';
import { journalStorage } from './journalStorage';
import { activateAccount, activeAccount, readJournal } from './journalStore';

/** The one account of this page. Fails when the device plays with a platform account whose journal is lost. */
export function openAccount(link: AccountLink): TerminalAccount {
  if (!link.account) {
    const id = activeAccount(link.storage);
    link.account = createAccount(id ? openJournal(link, id) : link.deviceRecord());
    link.accountId = id;
    link.account.rules = link.policy;
  }
  return link.account;
}

/** The same, but for the start of the page: a lost journal leaves the player with the record of his device. */
export function openAccountAnyway(link: AccountLink): { account: TerminalAccount; journalLost: boolean } {
  try {
    return { account: openAccount(link), journalLost: false };
  } catch (error) {
    console.warn('The game goes on with the account of this device:', error);
  }
  try {
    // Empty text would say that he has left it himself, and the launcher would no longer lead him back to it.
    activateAccount(link.storage, 'lost');
  } catch (error) {
    console.warn('The lost account stays chosen:', error);
  }
  link.account = createAccount(link.deviceRecord());
  return { account: link.account, journalLost: true };
}

function openJournal(link: AccountLink, id: string): AccountStorage {
  if (!readJournal(link.storage, id)) throw new Error('平台存档不可用');
  const upload = () => void uploadJournal(link);
  upload();
  return journalStorage(link.storage, id, upload);
}
