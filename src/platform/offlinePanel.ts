/*
 * Builds and shows the dialog that stands where the lobby would be. The first opening creates it
 * and later ones reuse it, with the reason, the hosted mark and the counts renewed each time. Its
 * buttons act through the bridge or `goOnline`, and leaving it by button or by Escape takes the
 * same way back to the preparations. `interestBlock` is also used outside the panel, so its places
 * are marked by data attributes and not by ids.
 */
import { closeDialogs, showDialog } from '../page/dialogs';
import { iconButton } from '../page/iconButton';
import { iconify } from '../page/icons';
import { newElement } from '../page/newElement';
import { findElement } from '../page/pageElements';
import { goOnline } from './leaveGame';
import type { PlatformPage } from './platformPage';
import { refreshCounts } from './wishCounter';

/**
 * `dispose` in the offline session removes the panel by this same id.
 */
const PANEL = 'offlineWorld';
const TITLE = '世界之战 作战大厅';
const MENUS = ['launchDialog', 'deploymentDialog', 'resultDialog', 'matchActionDialog', 'gameLobbyDialog'];
export const NO_NOTICES = '服务器暂未连接，暂时无法查看通知';

/** In the place of the lobby: says why there is none, and what the player can do meanwhile. */
export function openOfflinePanel(platform: PlatformPage, reason: unknown = null): void {
  const { bridge } = platform;
  // The battle is suspended and the other menus are closed first, so the panel doesn't open on top
  // of one of them.
  bridge?.suspendBattle();
  closeDialogs(...MENUS);
  const panel = findElement(PANEL) ?? buildPanel(platform);
  // Only a string counts as a reason; with null or a click event the standard text appears. It is
  // written each time, so a notice from the last opening doesn't stay.
  say(panel, typeof reason === 'string' ? reason : '联机未开启');
  const hosted = panel.querySelector<HTMLElement>('.panel-hosted');
  // Compared with true, so a missing bridge gives "false" and not "undefined".
  if (hosted) hosted.dataset.active = String(bridge?.hasHosted() === true);
  refreshCounts(platform);
  showDialog(PANEL);
  panel.focus();
}

/** The wish for battles with others, and how many have it. */
export function interestBlock(): HTMLElement {
  // The name becomes part of the attribute: `wishes` gives data-orv-wishes. That one occurs twice
  // in a block, in the button and in the totals, and shows 0 until a count is written.
  const count = (name: string) => {
    const place = newElement('span', {}, '0');
    place.setAttribute(`data-orv-${name}`, '');
    return place;
  };
  const button = newElement('button', { type: 'button' }, '期望联机对战 ', count('wishes'));
  // The click is handled by the listener on the document that `mountInfo` adds; the button has no
  // handler of its own.
  button.dataset.orvInterest = '';
  const note = newElement('span', {}, '上次同步统计');
  note.dataset.orvCountStatus = '';
  const totals = ['下载 ', count('downloads'), ' · 期望联机 ', count('wishes')];
  return newElement(
    'div',
    { className: 'orv-interest' },
    newElement('p', { className: 'orv-offline-status', role: 'status' }, '联机未开启'),
    button,
    newElement('p', { className: 'orv-offline-counts' }, ...totals, ' ', note),
  );
}

function buildPanel(platform: PlatformPage): HTMLDialogElement {
  // The tabIndex of -1 lets the script focus the dialog itself.
  const panel = newElement('dialog', { id: PANEL, tabIndex: -1 });
  panel.setAttribute('aria-label', TITLE);
  const back = () => {
    panel.close();
    platform.bridge?.returnDeployment();
  };
  panel.addEventListener('cancel', (event) => {
    // Escape would only close the dialog; `back` closes it and returns to the preparations as
    // well.
    event.preventDefault();
    back();
  });
  const head = newElement('header', {}, newElement('h2', {}, TITLE), toolRow(platform, panel, back));
  panel.append(head, interestBlock());
  // From a folder there is no way to another build.
  if (!platform.modes.fromFolder || globalThis.OrvaneAndroid?.goOnline) {
    // An app that offers `goOnline` gets the button even from a folder, because `goOnline` asks
    // the app before it would open an address.
    const online = newElement('button', { type: 'button', className: 'primary' }, '开启联机');
    online.onclick = () => goOnline(platform, true);
    panel.append(newElement('footer', {}, online));
  }
  iconify(panel);
  document.body.append(panel);
  return panel;
}

/** In a box of its own: a swipe presses the first button that stands directly in the head. */
function toolRow(platform: PlatformPage, panel: HTMLElement, back: () => void): HTMLElement {
  // Read once, when the panel is built: the bridge has to be on the platform before the first
  // opening, or hosting and history do nothing.
  const { bridge } = platform;
  const row = newElement('div', { className: 'panel-toolbar' });
  row.setAttribute('role', 'group');
  row.setAttribute('aria-label', '面板工具');
  const voice = iconButton({ icon: 'mic-off', title: '单机没有队伍语音', text: '语音' });
  const speaker = iconButton({ icon: 'volume-2', title: '单机没有玩家语音', text: '静音' });
  for (const button of [voice, speaker]) button.disabled = true;
  const hosted = iconButton({
    icon: 'monitor',
    title: '托管',
    text: '托管',
    press: () => bridge?.openHosted(),
  });
  hosted.classList.add('panel-hosted');
  const replays = iconButton({
    icon: 'history',
    title: '回看',
    text: '回看',
    press: () => bridge?.openHistory(),
  });
  const notices = iconButton({
    icon: 'bell',
    title: '通知',
    text: '通知',
    // Opens nothing: the answer appears in the status line of this panel.
    press: () => say(panel, NO_NOTICES),
  });
  const leave = iconButton({ icon: 'arrow-left', title: '返回战前', text: '返回', press: back });
  // By this class a swipe finds the way back, which then acts like a press of this button.
  leave.classList.add('deployment-back');
  row.append(voice, speaker, hosted, replays, notices, leave);
  return row;
}

function say(panel: HTMLElement, text: string): void {
  const place = panel.querySelector('.orv-offline-status');
  if (place) place.textContent = text;
}
