// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { TerminalAccount } from '../profile/account/terminalAccount';
import type { SetupHandle, SetupMountOptions } from './handles/panelHandles';

/** The deployment dialog with the account, the loadout rules and the flags that it needs. */
export function mount(options: SetupMountOptions, account: TerminalAccount): SetupHandle | null {
  return null;
}
