/*
 * Shows how much scouting and gun fire is in stock and when more will be ready. Each draw function
 * finds its button by option, derives the stock from the battle state, and writes classes, status
 * text and tooltip; a button absent from the page is passed over. The caller supplies idle, which
 * covers reasons other than stock.
 */
import { type OrdnanceStatus, type OrdnanceUnit, ordnanceStatus } from '../../battle/support/ordnanceStatus';
import { secondsLeft } from '../../page/clockText';
import type { BattlePage } from '../../page/pageState';
import { disable, setAttr, setText } from '../../page/writeChanges';
import type { BattleState } from '../../records/battleTypes';

type GunOption = '火炮齐射' | '火箭炮';

export function drawReconButton({ state }: BattlePage, idle: boolean): void {
  const button = fireButton('侦察');
  if (!button) return;
  const { charges, capacity } = state.reconSupport;
  const seconds = rechargeSeconds(state);
  const stock = `${charges}/${capacity}`;
  // Must come before the next line, which reads the resulting disabled state to choose the
  // highlight.
  disable(button, idle || charges <= 0);
  button.classList.toggle('ordnance-ready', !button.disabled);
  // With 1 of 3 charges and 20 seconds to go this reads "1/3 · 20s"; with no recharge pending,
  // just "1/3".
  writeStatus(button, '.recon-status', seconds > 0 ? `${stock} · ${seconds}s` : stock);
  setAttr(button, 'title', `空降侦察 ${stock}${seconds > 0 ? `，${seconds}秒后恢复1次` : ''}`);
}

export function drawGunButton({ state }: BattlePage, option: GunOption, idle: boolean): void {
  const button = fireButton(option);
  if (!button) return;
  const guns = ordnanceStatus(state, option === '火箭炮' ? 'rocket' : 'artillery');
  // Only the artillery option knows standing missions: one enabled entry in fires is enough.
  const mission = option === '火炮齐射' && Object.values(state.fires).some(({ enabled }) => enabled);
  // A mission or a salvo under way keeps the highlight even when no gun is ready.
  const ready = state.phase === 'running' && (guns.ready > 0 || mission || guns.firing > 0);
  button.classList.toggle('ordnance-ready', ready);
  button.classList.toggle('ordnance-active', mission);
  // The artillery button gets its disabled state from updateCommandButtons; only the rocket button
  // also needs at least one launcher.
  if (option === '火箭炮') disable(button, idle || guns.count === 0);
  writeStatus(button, '.ordnance-status', gunStatus(guns));
  setAttr(button, 'title', gunTooltip(option, guns));
}

export function gunStatus({ count, ready, firing, nextReload }: OrdnanceStatus): string {
  // The first match wins: a pending reload hides a salvo, and a salvo hides ready guns. A dash
  // means none of the three.
  const state = nextReload > 0 ? `${nextReload}s` : firing > 0 ? '齐射' : ready > 0 ? '就绪' : '—';
  return `${count}门 · ${state}`;
}

function gunTooltip(option: GunOption, { count, ready, units }: OrdnanceStatus): string {
  return [`全部年代 ${option}：${count}门，${ready}门就绪`, ...units.map(unitLine)].join('\n');
}

function unitLine({ id, firing, seconds, stage, mode }: OrdnanceUnit): string {
  // A unit that neither fires nor reloads, and whose stage is not ready, is reported as moving.
  const state = firing ? '齐射中' : seconds > 0 ? `装填 ${seconds}秒` : stage === 'ready' ? '就绪' : '转移中';
  return `${id}：${state}${mode === 'point_defense' ? ' / 近防' : ''}`;
}

function rechargeSeconds({ reconSupport, elapsed }: BattleState): number {
  const { rechargeAt } = reconSupport;
  // The loose comparison takes undefined like null: no recharge is pending, so zero seconds.
  return rechargeAt == null ? 0 : secondsLeft(rechargeAt - elapsed);
}

function fireButton(option: string): HTMLButtonElement | null {
  return document.querySelector(`#commands [data-action="fire"][data-option="${option}"]`);
}

function writeStatus(button: HTMLElement, selector: string, text: string): void {
  const status = button.querySelector(selector);
  if (status) setText(status, text);
}
