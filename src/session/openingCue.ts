/*
 * Turns the countdown before a shared battle into a label and a detail line and shows them in the
 * deployment banner. The text shown last stays on the page as `networkOpeningLabel`, which spares
 * showing the same words again and tells, once the countdown is gone, that the banner still
 * belongs to it.
 */
import { BATTLE_BEGINS, hideDeploymentCue, showDeploymentCue } from '../page/deploymentCue';
import { findElement } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import type { BattleState, OpeningProgress } from '../records/battleTypes';

/** Keeps the banner in step with the countdown before a shared battle. */
export function renderNetworkOpening(page: BattlePage): void {
  const { state } = page;
  if (state.networkOpening && !state.network?.spectator) {
    const { label, detail } = openingLines(state, state.networkOpening);
    if (label + detail === page.networkOpeningLabel) return;
    page.networkOpeningLabel = label + detail;
    showDeploymentCue(page, label, detail);
    findElement('deploymentCue')?.classList.add('network-opening');
  } else if (page.networkOpeningLabel) {
    // The mark of the countdown goes first, so that the next cue does not keep its style.
    forgetNetworkOpening(page);
    if (state.network) showDeploymentCue(page, BATTLE_BEGINS, 'Battle begins', 1800);
    else hideDeploymentCue(page);
  }
}

export function forgetNetworkOpening(page: BattlePage): void {
  page.networkOpeningLabel = '';
  findElement('deploymentCue')?.classList.remove('network-opening');
}

type RegimentCounts = Pick<BattleState, 'activeEra' | 'count' | 'formations' | 'formationCounts'>;

export function openingLines(
  state: RegimentCounts,
  opening: OpeningProgress,
): { label: string; detail: string } {
  // A `required` of 0 falls through to the count of regiments too.
  const required = opening.required || deploymentCount(state);
  const countdown = `${Math.ceil(opening.remainingMs / 1000)}秒后开战`;
  if (opening.selected) return { label: '目的地已确认', detail: countdown };
  return {
    label: `在屏幕上点击${required}次`,
    detail: `${countdown} · 已布置${opening.submitted ?? 0}/${required} · 未点击默认地图中心`,
  };
}

/** As many taps as there will be regiments. */
function deploymentCount({ activeEra, count, formations, formationCounts }: RegimentCounts): number {
  const standing = formations.filter((formation) => formation.era === activeEra).length;
  // The first count that is not 0 wins: with `count` 0, no entry for the era and two formations
  // standing it gives 2, and with none standing still 1.
  return Math.max(1, count || formationCounts?.[activeEra] || standing);
}
