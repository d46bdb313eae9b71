import { element } from '../../page/pageElements';
import type { FormationFlash } from '../../page/presentation/viewerTeams';
import { hide, setText } from '../../page/writeChanges';
import type { BattleState, FactionId } from '../../records/battleTypes';
import { drawClockFlags } from './clockFlags';
import { fitMetrics, fitMetricsWhenDue, mountMetrics } from './metricsFit';
import { updatePhoneButtons } from './phoneButtons';
import { supplyCountdown } from './supplyReadouts';

/** The clock over the map, with those who fight on either side. */
export function updateClockBar(state: BattleState, own: FactionId | null, enemy: FactionId | null): void {
  drawClockFlags(state, own, enemy);
  const countdown = supplyCountdown(state);
  const clock = element('mobileSupplyClock');
  setText(clock, countdown);
  hide(clock, countdown === '');
  if (globalThis.OrvaneRiVoMobile?.enabled) updatePhoneButtons(state);
  fitMetricsWhenDue();
}

/** What pages know as `OrvaneRiVoDisplay`. The regiment that shines up is a field of the page's record. */
export const OrvaneRiVoDisplay: { flashFormation: FormationFlash | null; update: typeof updateClockBar } = {
  flashFormation: null,
  update: updateClockBar,
};

/** Builds the clock and the metrics strip; runs once the markup stands, before the page starts. */
export function mountDisplay(): void {
  const clock = document.createElement('div');
  clock.id = 'battleClock';
  element('performanceBar').append(clock);
  clock.append(flagRow(), element('clock'), flagRow());
  const supply = document.createElement('div');
  supply.id = 'mobileSupplyClock';
  supply.ariaLive = 'off';
  supply.hidden = true;
  element('mapShell').append(supply);
  mountMetrics();
  window.addEventListener('resize', fitMetrics);
  element('targetProgress').prepend(element('cancelTargets'));
}

function flagRow(): HTMLElement {
  const row = document.createElement('div');
  row.className = 'clock-factions';
  return row;
}
