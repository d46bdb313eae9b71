/*
 * Turns the settings of a battle into a row of chips, each with an icon, a short value and a
 * longer title. The values on the chips are the granted ones; what the host asked for is told in
 * two of the titles.
 */
import { MAPS } from '../../direct/roomSettings';
import type { EffectiveSettings } from '../lobbyTypes';
import { icon, type Markup, markup } from '../markup';

/** What a battle is fought with, at a glance. `chosen`: what the host has asked for, of which less may be granted. */
export function summary(
  chosen: Readonly<Record<string, unknown>>,
  effective: Omit<EffectiveSettings, 'aiSides'>,
): Markup {
  const { artillery, rocket, scouts, modernWaves, ownEra, enemyEra, mapId } = effective;
  // `chosen` may hold anything, so whatever isn't a number leaves a gap in the title.
  const wanted = (name: string) => (typeof chosen[name] === 'number' ? chosen[name] : '');
  // A share of 0.25 reads 25%, and a negative number of waves reads ∞.
  const chips = [
    ['artillery', 'crosshair', artillery, `火炮：房主选择 ${wanted('artillery')}，本局每方 ${artillery}`],
    ['rocket', 'rocket', rocket, `火箭炮：房主选择 ${wanted('rocket')}，本局每方 ${rocket}`],
    ['scout', 'radar', `${Math.round(scouts * 100)}%`, '侦察兵比例'],
    ['waves', 'package-plus', modernWaves < 0 ? '∞' : modernWaves, '2030军援次数'],
    ['era', 'calendar-range', `${eraText(ownEra)} / ${eraText(enemyEra)}`, '左方 / 右方年代'],
    ['map', 'map', MAPS.find(({ id }) => id === mapId)?.name ?? mapId, '地图'],
  ] as const;
  return markup`${chips.map(
    ([kind, image, text, title]) =>
      markup`<span class="parameter ${kind}" title="${title}"><i class="parameter-sliver"></i>${icon(image)}${text}</span>`,
  )}`;
}

function eraText(era: EffectiveSettings['ownEra']): string {
  return era === 'cross' || era === '' ? '跨' : era;
}
