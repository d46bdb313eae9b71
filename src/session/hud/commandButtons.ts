/*
 * Decides which order buttons the player may press at this moment and writes that to the page. One
 * flag, idle, is worked out from the battle state and handed on to the ordnance drawing, so all
 * order controls agree on it. The shape buttons, the era switch and the era markers depart from
 * that flag, each with its own condition.
 */
import { hasRegiment } from '../../map/commands/commandPanel';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { disable, setAttr } from '../../page/writeChanges';
import { isCommanded } from '../../rules/commandedBattle';
import { drawGunButton, drawReconButton } from './ordnanceButtons';

/** Rockets and scouts also depend on their stock: `ordnanceButtons` says all about them. */
const COMMANDS =
  '#commands [data-command], #commands [data-action]:not([data-option="火箭炮"]):not([data-option="侦察"]), ' +
  '#countButtons [data-count], #mobileFormationCounts [data-count]';
const SHAPES = '#commands [data-march-shape]';
const OFFICERS = ['officerDistribution', 'officerRecall'];

/** What the player can order now. */
export function updateCommandButtons(page: BattlePage): void {
  const { state, networkSignal } = page;
  const running = state.phase === 'running';
  // In the finale everybody stands still.
  const idle = !isCommanded(state) || Boolean(state.finale);
  for (const button of document.querySelectorAll<HTMLButtonElement>(COMMANDS)) disable(button, idle);
  disable(element('countSelect', HTMLSelectElement), idle);
  for (const id of OFFICERS) disable(element(id, HTMLButtonElement), idle);
  // They also choose the shape in which the battle begins.
  const shapeless = idle && state.phase !== 'targeting';
  // Shapes stay open while targets are being chosen, although the rest is idle then unless the
  // state counts as commanded.
  for (const button of document.querySelectorAll<HTMLButtonElement>(SHAPES)) disable(button, shapeless);
  for (const button of document.querySelectorAll<HTMLButtonElement>('#battleSignals [data-signal]')) {
    disable(button, idle);
    // With networkSignal null, no signal button counts as pressed.
    setAttr(button, 'aria-pressed', networkSignal !== null && button.dataset.signal === networkSignal);
  }
  drawReconButton(page, idle);
  // The disabled flag of this button was already set through COMMANDS, whose exclusions do not
  // name it; here it gets its classes, status and tooltip.
  drawGunButton(page, '火炮齐射', idle);
  drawGunButton(page, '火箭炮', idle);
  // Outside the running phase every era counts as absent, whatever regiments exist.
  const isAbsent = (era?: string) => !running || !hasRegiment(state, era);
  // Idle is left out here, so a finale alone does not lock the switch between eras.
  for (const button of element('eraSwitch').querySelectorAll<HTMLButtonElement>('[data-era]')) {
    disable(button, isAbsent(button.dataset.era));
  }
  for (const button of document.querySelectorAll<HTMLButtonElement>('#battleSignals [data-marker-era]')) {
    disable(button, idle || isAbsent(button.dataset.markerEra));
  }
}
