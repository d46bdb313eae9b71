/*
 * Keeps the phone controls in step with the battle. Pressed and disabled states are rewritten only
 * when a stamp held in this module changes, while the ordnance and scouting texts are renewed on
 * each call because their seconds run on.
 */
import { activeFormations } from '../../battle/state/forces';
import { ordnanceStatus } from '../../battle/support/ordnanceStatus';
import { setAttr, setText } from '../../page/writeChanges';
import type { BattleState } from '../../records/battleTypes';
import { isCommanded } from '../../rules/commandedBattle';

/**
 * The keys are the values of data-mobile-action, the values the types that ordnanceStatus takes.
 */
const ORDNANCE = { 火炮齐射: 'artillery', 火箭炮: 'rocket' } as const;

/** Count, disabled flag and number of buttons of the last refresh. */
let drawn = '';

/** The buttons that a phone's shell puts around the map follow the battle like those of the command panel. */
export function updatePhoneButtons(state: BattleState): void {
  const disabled = !isCommanded(state);
  const count = regimentCount(state);
  const regroup = document.querySelectorAll<HTMLButtonElement>('#mobileFormationCounts [data-count]');
  // A count of 4 with three enabled buttons gives "4|false|3". The number of buttons is included
  // so that ones added later get their state even if the battle has not changed.
  const stamp = `${count}|${disabled}|${regroup.length}`;
  if (stamp !== drawn) {
    drawn = stamp;
    for (const button of regroup) {
      setAttr(button, 'aria-pressed', button.dataset.count === String(count));
      button.disabled = disabled;
    }
    for (const button of document.querySelectorAll<HTMLButtonElement>('[data-stop-bombardment]')) {
      button.disabled = disabled;
    }
  }
  for (const [action, type] of Object.entries(ORDNANCE)) {
    const { nextReload, ready } = ordnanceStatus(state, type);
    // While reloading, 12 seconds and 2 ready guns read "12s · 2"; otherwise the number of ready
    // guns stands alone.
    writeAction(action, `${nextReload > 0 ? `${nextReload}s · ` : ''}${ready}`);
  }
  writeAction('侦察', reconText(state));
}

function regimentCount(state: BattleState): number {
  if (!state.network) return state.count;
  // In a network battle the count belongs to the active era; without an entry for it, the active
  // formations are counted.
  return state.formationCounts?.[state.activeEra] ?? activeFormations(state).length;
}

function reconText({ reconSupport, elapsed }: BattleState): string {
  // A state without scouting support reads as no charges and no recharge, shown as "0".
  const { charges = 0, rechargeAt = null } = reconSupport ?? {};
  if (rechargeAt === null) return String(charges);
  // Due at 100 with 90.4 elapsed gives "10s"; a recharge that is overdue stays at zero.
  return `${Math.max(0, Math.ceil(rechargeAt - elapsed))}s · ${charges}`;
}

function writeAction(action: string, text: string): void {
  const button = document.querySelector(`[data-mobile-action="${action}"]`);
  if (!button) return;
  // The status element is created at the first write and found again by its class afterwards.
  let status = button.querySelector('.action-status');
  if (!status) {
    status = document.createElement('small');
    status.className = 'action-status';
    button.append(status);
  }
  setText(status, text);
}
