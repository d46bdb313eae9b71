/*
 * Writes the battle clock, the supply clock and the state of each barracks from the current battle
 * state. Nothing is kept between calls, so each call derives all texts again and hands them to
 * setText and setAttr.
 */
import { time } from '../../page/clockText';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { setAttr, setText } from '../../page/writeChanges';
import type { Base, CaptureState } from '../../records/battleTypes';
import { supplyClock } from './supplyReadouts';

/**
 * A word is needed even for 'idle', because the label is written in every capture state.
 */
const CAPTURE_WORDS: Readonly<Record<CaptureState, string>> = {
  idle: '占领区域',
  contested: '争夺暂停',
  capturing: '占领中',
  captured: '已被占领',
  demolition: '安装爆炸物 · 对局结束',
};

/** The battle time, the next wave, and how both barracks stand. */
export function updateClocks({ state }: BattlePage): void {
  const clock = element('clock');
  setText(clock, time(state.elapsed));
  setText(element('supportClock'), supplyClock(state));
  for (const base of state.bases) {
    const label = document.querySelector(`#facilities [data-capture-base="${base.team}"] .capture-label`);
    if (label) setText(label, captureLabel(base));
  }
  setAttr(clock, 'title', state.bases.map(captureNote).join(' / '));
}

/**
 * Seconds are rounded down, so the full time appears only once it is reached: team 1, 'capturing',
 * 12.7 of 30 gives "敌方兵营 · 占领中 12/30s".
 */
function captureLabel({ team, captureState, captureProgress, captureSeconds }: Base): string {
  const progress = `${Math.floor(captureProgress)}/${captureSeconds}s`;
  return `${sideWord(team)}兵营 · ${CAPTURE_WORDS[captureState]} ${progress}`;
}

function captureNote({ team, captureState, captureProgress, captureSeconds }: Base): string {
  const paused = captureState === 'contested' ? '（暂停）' : '';
  return `${sideWord(team)}兵营占领 ${Math.floor(captureProgress)}/${captureSeconds}s${paused}`;
}

function sideWord(team: number): string {
  return team === 1 ? '敌方' : '我方';
}
