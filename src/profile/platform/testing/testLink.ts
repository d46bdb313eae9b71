import type { TerminalAccount } from '../../account/terminalAccount';
import { type AccountLink, createLink } from '../accountLink';
import { activateAccount, writeJournal } from '../journalStore';
import { openAccount } from '../openAccount';

export const PLAYER = '12345678-1234-1234-1234-123456789abc';

export interface PlayedLink extends AccountLink {
  account: TerminalAccount;
}

/** What ties a page to the platform, on a device that keeps its texts in a map. */
export function testLink(
  texts: Map<string, string>,
  ask: AccountLink['ask'],
  reload = () => {},
): AccountLink {
  const storage = {
    getItem: (key: string) => texts.get(key) ?? null,
    setItem: (key: string, text: string) => void texts.set(key, text),
  };
  return createLink({ storage, deviceRecord: () => storage, ask, reload });
}

/** A page that plays with a platform account which has these coins and nothing to upload. */
export function platformPage(texts: Map<string, string>, ask: AccountLink['ask'], balance = 0): PlayedLink {
  const link = testLink(texts, ask);
  const data = { version: 4, launchReset: true, terminalId: 'device', balance };
  writeJournal(link.storage, PLAYER, { revision: 5, data, ops: [], settlements: [] });
  activateAccount(link.storage, PLAYER);
  openAccount(link);
  return link as PlayedLink;
}
