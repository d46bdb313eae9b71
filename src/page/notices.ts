import { element, findElement } from './pageElements';
import type { BattlePage } from './pageState';
import { setPageVariable } from './writeChanges';

export type NoticeCategory = 'info' | 'warning' | 'supply' | 'presence' | 'battle' | 'order';

/** ms for which a notice is shown. */
const NOTICE_TIME = 5000;
const MOST_NOTICES = 3;
/** Battle seconds at the start in which only warnings are shown. */
const QUIET_START = 30;

const WARNINGS = ['断线', '离线', '连接失败', '失败', '错误'];
const PRESENCE = ['加入', '退出', '转交', '协防', '阵营'];

/** Notices on display with the timers that take them away. */
const timers = new Map<Element, ReturnType<typeof setTimeout>>();

/** Shows a short text near the top of the map. */
export function showBattleNotice(page: BattlePage, text: string, category?: NoticeCategory): void {
  if (document.body.classList.contains('prompts-disabled')) return;
  const kind = category ?? (mentions(text, WARNINGS) ? 'warning' : undefined);
  const { phase, elapsed } = page.state;
  if (phase === 'running' && elapsed < QUIET_START && kind !== 'warning') return;
  const list = noticeList();
  if (!text || list.lastElementChild?.textContent === text) return;
  const notice = document.createElement('div');
  notice.textContent = text;
  notice.dataset.category = kind ?? categoryOf(text);
  list.append(notice);
  timers.set(
    notice,
    setTimeout(() => removeNotice(notice), NOTICE_TIME),
  );
  if (list.childElementCount > MOST_NOTICES && list.firstElementChild) removeNotice(list.firstElementChild);
  writeHeight();
}

export function clearBattleNotices(): void {
  for (const timer of timers.values()) clearTimeout(timer);
  timers.clear();
  findElement('battleNotices')?.replaceChildren();
  writeHeight();
}

/** What was said of orders is over before its time. */
export function clearOrderNotices(): void {
  for (const notice of [...timers.keys()] as HTMLElement[]) {
    if (notice.dataset.category === 'order') removeNotice(notice);
  }
}

/** Listens for the prompts being switched off; `alsoOff` takes away those that are no notices. */
export function installPromptSwitch(alsoOff: () => void): void {
  window.addEventListener('orv-prompts', (event) => {
    if ((event as CustomEvent<boolean>).detail !== false) return;
    clearBattleNotices();
    alsoOff();
  });
}

export function mentions(text: string, words: readonly string[]): boolean {
  return words.some((word) => text.includes(word));
}

function categoryOf(text: string): NoticeCategory {
  if (text.includes('军援')) return 'supply';
  return mentions(text, PRESENCE) ? 'presence' : 'info';
}

function removeNotice(notice: Element): void {
  clearTimeout(timers.get(notice));
  timers.delete(notice);
  notice.remove();
  writeHeight();
}

function noticeList(): HTMLElement {
  const existing = findElement('battleNotices');
  if (existing) return existing;
  const list = document.createElement('div');
  list.id = 'battleNotices';
  list.role = 'status';
  element('mapShell').append(list);
  return list;
}

/** What lies below the notices makes room for them. */
function writeHeight(): void {
  const list = findElement('battleNotices');
  const height = list && list.childElementCount > 0 ? list.offsetHeight : 0;
  setPageVariable('--battle-notice-height', `${height}px`);
}
