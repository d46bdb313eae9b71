import { findElement } from '../../page/pageElements';
import { openAccountDialog } from './accountDialog';
import type { AccountLink } from './accountLink';
import { launchAccount } from './accountLogin';
import { refreshAccount } from './accountRefresh';
import { setPolicy } from './accountService';
import { uploadJournal } from './accountUpload';
import { activeAccount, readAccess, readAccountName } from './journalStore';
import { policyOf } from './platformPolicy';
import { applyName } from './playerName';

const REFRESH_INTERVAL = 10_000;
const DIALOG_DELAY = 450;
const KEPT_RECORD = '。当前仍使用原来的本机记录。';

/**
 * Ties the battle page to the platform, from the moment when its content has loaded until it closes. Done when the
 * login from the launcher has ended; never when that loads the page anew.
 */
export async function followPlatform(link: AccountLink, journalLost: boolean): Promise<void> {
  if (!findElement('launchDialog')) return;
  restorePolicy(link);
  // Friends may see it before the platform has answered.
  applyName(readAccountName(link.storage, activeAccount(link.storage)));
  const upload = () => void uploadJournal(link);
  window.addEventListener('online', upload);
  window.addEventListener('pagehide', upload);
  if (isAskedFor()) setTimeout(() => void openAccountDialog(link), DIALOG_DELAY);
  if (journalLost) explain(link, '平台存档不可用');
  const failure = await launchAccount(link);
  if (link.leaves) await new Promise(() => {});
  if (failure) explain(link, failure);
  keepFresh(link);
}

function explain(link: AccountLink, failure: string): void {
  alert(failure + KEPT_RECORD);
  void openAccountDialog(link);
}

/** What the service allowed last time holds until it answers. */
function restorePolicy(link: AccountLink): void {
  try {
    setPolicy(link, policyOf(readAccess(link.storage, activeAccount(link.storage))));
  } catch (error) {
    console.warn('What the platform allows can not be read:', error);
  }
}

function keepFresh(link: AccountLink): void {
  let busy = false;
  const refresh = async () => {
    if (busy || document.hidden) return;
    busy = true;
    await refreshAccount(link);
    busy = false;
  };
  void refresh();
  setInterval(refresh, REFRESH_INTERVAL);
}

/** An address that asks for the account dialog does so once: a reload must not open it again. */
function isAskedFor(): boolean {
  const address = new URL(location.href);
  const isAsked = address.searchParams.has('account') || address.hash === '#account';
  if (!isAsked) return false;
  address.searchParams.delete('account');
  if (address.hash === '#account') address.hash = '';
  history.replaceState(history.state, '', address);
  return true;
}
