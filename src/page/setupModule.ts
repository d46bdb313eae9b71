// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { TerminalAccount } from '../profile/account/terminalAccount';
import type { SetupHandle, SetupMountOptions } from './handles/panelHandles';

/** The deployment dialog with the account, the loadout rules and the flags that it needs. */
export function mount(options: SetupMountOptions, account: TerminalAccount): SetupHandle | null {
  const chosen = { faction: 'china', enemyFaction: 'usa', mapId: 'oasis', count: 2, persona: '一根筋', artillery: 6, rocket: 1, scouts: 0.3, modernWaves: 5, ownEra: 'cross', enemyEra: 'cross', paint: 'default', mode: 'internal', strategy: 'advance' };
  const reset = () => options.changed(chosen);
  reset();
  return { reset, get: () => ({ ...chosen, personal: account.loadout(), factionSelection: 'china', name: 'Kardel' }) };
}
