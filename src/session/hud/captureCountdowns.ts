import { secondsLeft, time } from '../../page/clockText';
import { isServerBattle } from '../../page/pageActivity';
import { element, findElement } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { hide, setAttr, setStyle, setText } from '../../page/writeChanges';
import type { Base, BattleState, CaptureState } from '../../records/battleTypes';

/** Battle seconds that the charges need. */
const DEMOLITION = 5;
/** Pixels between the column and what stands above it. */
const GAP = 6;
const ABOVE = ['clock', 'mobileSupplyClock', 'battleNotices', 'targetProgress'];

const WORDS: Readonly<Partial<Record<CaptureState, { full: string; short: string }>>> = {
  demolition: { full: '安装爆炸物 · 对局结束', short: '安装 · 结束' },
  captured: { full: '占领完成', short: '已占领' },
  contested: { full: '争夺暂停', short: '争夺暂停' },
  capturing: { full: '占领中', short: '占领中' },
};

export interface CaptureReading {
  seconds: number;
  /** For a phone there is a shorter text. */
  full: string;
  short: string;
}

/** How long the barracks still hold, and how long a battle that nobody can win still lasts. */
export function updateCaptureCountdowns(page: BattlePage): void {
  const { state, paused } = page;
  const stalemate = stalemateText(state);
  const clock = element('stalemateClock');
  hide(clock, stalemate === '');
  setText(clock, stalemate);
  let shown = !clock.hidden;
  for (const base of state.bases) {
    const reading = captureReading(state, base, paused && !isServerBattle(state));
    const row = document.querySelector<HTMLElement>(`[data-capture-countdown="${base.team}"]`);
    if (!row) continue;
    hide(row, !reading);
    if (reading) drawRow(row, base, reading);
    else if (row.classList.contains('minimized')) row.classList.remove('minimized');
    shown ||= reading !== null;
  }
  if (shown) placeColumn();
}

/** Null while nobody takes the barracks. */
export function captureReading(
  { elapsed, finale }: Pick<BattleState, 'elapsed' | 'finale'>,
  base: Pick<Base, 'team' | 'captureState' | 'captureProgress' | 'captureSeconds'>,
  paused: boolean,
): CaptureReading | null {
  const words = WORDS[base.captureState];
  // Of a barracks that was shot to pieces nothing is left to be taken.
  if (!words || finale?.reason === 'barracks_destroyed') return null;
  const left =
    base.captureState === 'demolition'
      ? DEMOLITION - (elapsed - (finale?.start ?? elapsed))
      : base.captureSeconds - base.captureProgress;
  const halted = paused && base.captureState === 'capturing';
  const [side, camp] = base.team === 1 ? ['敌方', '敌营'] : ['我方', '我营'];
  return {
    seconds: secondsLeft(left),
    full: `${side}兵营 · ${halted ? '对局暂停' : words.full}`,
    short: `${camp} · ${halted ? '已暂停' : words.short}`,
  };
}

function stalemateText({ stalemateAt, result, elapsed }: BattleState): string {
  if (stalemateAt == null || result) return '';
  return `僵局判定 ${time(Math.ceil(stalemateAt - elapsed))}`;
}

function drawRow(row: HTMLElement, base: Base, { seconds, full, short }: CaptureReading): void {
  setAttr(row, 'data-state', base.captureState);
  setAttr(row, 'data-remaining', seconds);
  const clock = row.querySelector('.capture-time');
  const word = row.querySelector('.capture-state');
  if (!clock || !word) return;
  setText(clock, time(seconds));
  setAttr(clock, 'aria-label', `${base.team === 1 ? '胜利' : '失败'}倒计时${seconds}秒`);
  setText(word, globalThis.OrvaneRiVoMobile?.enabled ? short : full);
  setAttr(word, 'aria-label', full);
  setAttr(word, 'title', full);
}

/** Below everything that stands in the middle of the map at the moment, but for what lies along its lower edge. */
function placeColumn(): void {
  const { top, height } = element('mapShell').getBoundingClientRect();
  let lowest = 0;
  for (const id of ABOVE) {
    const place = findElement(id)?.getBoundingClientRect();
    if (!place || place.height === 0 || place.top - top > height / 2) continue;
    lowest = Math.max(lowest, place.bottom - top);
  }
  setStyle(element('captureCountdowns'), 'top', `${Math.round(lowest + GAP)}px`);
}
