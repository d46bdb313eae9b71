/*
 * Builds the row of country buttons that filter the rooms, and fits that row to the width of its
 * bar. `countryOptions` writes an inline row and an empty, hidden list behind it; `fitCountries`
 * then measures the row in the page and moves what overflows into that list. The two agree through
 * the class names in the markup.
 */
import { ownEntry } from '../../rules/outsideRecord';
import type { WorldRoom } from '../lobbyTypes';
import { type Markup, markup } from '../markup';

const countryNames: Readonly<Record<string, string>> = {
  CN: '中国',
  US: '美国',
  IN: '印度',
  JP: '日本',
  DE: '德国',
  GB: '英国',
  FR: '法国',
  KR: '韩国',
  RU: '俄罗斯',
  unknown: '未定位',
};
const MOST_COUNTRIES = 40;

/** Where the rooms are, those with the most players first. */
export function countryOptions(rooms: readonly WorldRoom[], chosen: string): Markup {
  const players = new Map<string, number>();
  for (const { country, seats } of rooms) {
    // Empty seats are null and don't count, but a country whose rooms are all empty still gets its
    // entry, with 0.
    players.set(country, (players.get(country) ?? 0) + seats.filter(Boolean).length);
  }
  // Descending by players, then by code: CN 5, US 7, JP 5 gives US, CN, JP.
  const countries = [...players].sort(([a, most], [b, least]) => least - most || a.localeCompare(b));
  const option = (country: string, name: string, count: number) =>
    markup`<button type="button" data-country="${country}" aria-pressed="${String(country === chosen)}">${name} <small>${count}</small></button>`;
  const options = countries
    .slice(0, MOST_COUNTRIES)
    .map(([country, count]) => option(country, ownEntry(countryNames, country) ?? country, count));
  return markup`<span class="country-inline">${option('all', '全部', rooms.length)}${options}</span><details class="country-more" hidden><summary>更多</summary><div></div></details>`;
}

/** Row → the width of the bar to which it was fitted. */
const fitted = new WeakMap<Element, number>();

/** Puts those that find no room beside each other into a list below. */
export function fitCountries(bar: HTMLElement): void {
  const row = bar.querySelector<HTMLElement>('.country-inline');
  const more = bar.querySelector<HTMLElement>('.country-more');
  const list = more?.querySelector('div');
  const width = bar.clientWidth;
  // A hidden bar has no width to measure. The width is remembered by row element, so a new row is
  // fitted even in an unchanged bar.
  if (!row || !more || !list || bar.hidden || width === 0 || fitted.get(row) === width) return;
  fitted.set(row, width);
  // Everything goes back first, so that a bar grown wider gets its buttons back.
  row.append(...list.children);
  more.hidden = true;
  if (row.scrollWidth <= row.clientWidth) return;
  more.hidden = false;
  // Taking from the end and putting in front keeps the order: of A B C D, first D moves, then C
  // before it.
  while (row.scrollWidth > row.clientWidth && row.lastElementChild) list.prepend(row.lastElementChild);
}
