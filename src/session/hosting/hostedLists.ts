import { displayName } from '../../battle/match/matchResult';
import { time } from '../../page/clockText';
import { isServerBattle } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { BattleState } from '../../records/battleTypes';
import { get as mapTheme } from '../../rules/battlefield/mapThemes';
import { isFought, isHandedOver, visibleHosts } from './hostedBattles';

/** The deployment dialog has room for so many; the others are in the list of their own. */
const BRIEF = 3;

type HostAction = 'watch' | 'continue' | 'end';

const ROW_BUTTONS: readonly (readonly [HostAction, string])[] = [
  ['watch', '观战'],
  ['continue', '继续游戏'],
  ['end', '结束'],
];

const battleOfRow = new WeakMap<Element, BattleState>();

/** Brings every list and button of the hosting in step. */
export function renderDelegated(page: BattlePage): void {
  const hosts = visibleHosts(page);
  const none = hosts.length === 0;
  renderHostRows(page, element('delegatedList'), hosts.slice(0, BRIEF));
  const all = element('allHostedList');
  renderHostRows(page, all, hosts);
  if (none) all.textContent = '暂无战局';
  element('allHostedCount').textContent = `全部托管 · ${hosts.length} 局`;
  element('endEveryHost', HTMLButtonElement).disabled = none;
  for (const panel of document.querySelectorAll<HTMLElement>('.panel-hosted')) {
    panel.dataset.active = String(!none);
  }
  element('delegatedSection').hidden = none || page.mobileQuery.matches;
  renderHostMenu(page);
}

function renderHostMenu({ state }: BattlePage): void {
  // A shared battle would hear nothing of it. There the way is to keep it and go to the room.
  const running = isFought(state) && !isServerBattle(state);
  const delegated = Boolean(state.delegated);
  const toggle = element('toggleHost', HTMLButtonElement);
  toggle.disabled = !running;
  toggle.textContent = delegated ? '停止托管' : '托管';
  element('hostStatus').textContent = delegated ? '副官和军长已接管' : '由副官和军长接管兵团';
  element('watchCurrentHost', HTMLButtonElement).disabled = !running || !delegated;
  const observing = isHandedOver(state);
  document.body.classList.toggle('host-observing', observing);
  element('takeoverHost').hidden = !observing;
}

function renderHostRows(page: BattlePage, parent: HTMLElement, matches: readonly BattleState[]): void {
  parent.replaceChildren(...matches.map((match) => hostRow(page, match)));
}

function hostRow(page: BattlePage, match: BattleState): HTMLElement {
  const row = document.createElement('div');
  row.className = 'host-row';
  const title = document.createElement('span');
  title.textContent = hostTitle(page, match);
  row.append(title, ...ROW_BUTTONS.map(rowButton));
  battleOfRow.set(row, match);
  return row;
}

function hostTitle({ hosting }: BattlePage, match: BattleState): string {
  const care = hosting?.paused.has(match) ? '暂停托管' : '电脑托管';
  return [displayName(match.playerName), mapTheme(match.mapId).label, time(match.elapsed), care].join(' · ');
}

function rowButton([action, text]: readonly [HostAction, string]): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.dataset.host = action;
  button.textContent = text;
  // Enter must not end a battle that its player has just been shown.
  button.autofocus = action === 'continue';
  return button;
}

/** What a press in a list asks for; null beside its buttons. */
export function pressedHost({ target }: Event): { match: BattleState; action: HostAction } | null {
  const button = target instanceof Element ? target.closest<HTMLElement>('[data-host]') : null;
  const row = button?.closest('.host-row');
  const match = row && battleOfRow.get(row);
  return match ? { match, action: button?.dataset.host as HostAction } : null;
}
