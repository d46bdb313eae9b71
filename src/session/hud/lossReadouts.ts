/*
 * Writes the loss figures and the research standing into the panel. The losses come from the
 * statistics of the active era, the research from team 0, so switching the era on display changes
 * the first and not the second. Short sums go into the text, the breakdown by kind into the
 * tooltip.
 */
import { supplyEra, techReadiness } from '../../battle/research/supplyEra';
import { RESEARCH_SECONDS } from '../../battle/state/battleTables';
import { stats } from '../../battle/state/forces';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { telemetryActive } from '../../page/telemetryActive';
import { setAttr, setText } from '../../page/writeChanges';
import type { Losses } from '../../records/battleTypes';
import { eraLabel } from '../../rules/combat/factionTables';

/** What the battle has cost, and how far the laboratories are; only while the live readouts are on. */
export function updateLossReadouts({ state }: BattlePage): void {
  // Returning first also saves gathering the statistics while nobody sees them.
  if (!telemetryActive()) return;
  const { losses, friendlyLosses, wounded } = stats(state, state.activeEra);
  setText(element('lossSummary'), lossSummary(losses));
  setText(element('friendlyLossSummary'), `误伤 ${lossSummary(friendlyLosses)}`);
  const panel = element('lossSummary').closest('section');
  if (panel) setAttr(panel, 'title', lossTooltip(losses, wounded));

  // progress is seconds of research; it is floored below, so the full time appears only once it is
  // reached.
  const { built, progress } = techReadiness(state, 0);
  const era = eraLabel(supplyEra(state, 0));
  const seconds = Math.floor(progress);
  const label = element('eraLabel');
  setText(label, `${era} / ${built}/3所 / ${seconds}s`);
  setAttr(label, 'title', `下批援军：${era}；研究所修好 ${built}/3，研究 ${seconds}/${RESEARCH_SECONDS}秒`);
}

function lossSummary(losses: Losses): string {
  const { people, vehicles } = lossTotals(losses);
  const { aircraft, robots, drones } = losses;
  // Robots and drones are mentioned as a pair as soon as either is above zero; otherwise the line
  // stays short.
  const machines = robots || drones ? ` / ${robots}狗 ${drones}无人机` : '';
  return `${people}人 / ${vehicles}辆 / ${aircraft}机${machines}`;
}

/** The result counts like the running battle. */
export function lossTotals(losses: Losses): { people: number; vehicles: number } {
  // Guns and rocket launchers count as vehicles, aircraft do not. Losses of 3 vehicles, 2 guns and
  // 1 launcher give 6.
  return {
    people: losses.infantry + losses.scoutPeople + losses.engineers,
    vehicles: losses.vehicles + losses.artillery + losses.rockets,
  };
}

/**
 * Splits up the sums of lossTotals, and adds the damaged units that survive, which the short line
 * leaves out.
 */
function lossTooltip(losses: Losses, wounded: number): string {
  const people = `步兵${losses.infantry} / 侦察${losses.scoutPeople} / 工程师${losses.engineers}`;
  const machines =
    `战车${losses.vehicles} / 火炮${losses.artillery} / ` +
    `火箭炮${losses.rockets} / 飞机${losses.aircraft}`;
  return `累计阵亡：${people}；损毁：${machines}；受损未毁${wounded}`;
}
