/*
 * Builds a hidden panel over the map and hands back the functions that show, hide and remove it.
 * Its buttons only call the functions passed in; what they do to the connection is the caller's
 * matter. Closing it with the cross lasts for the life of the panel, and show then answers false,
 * so a caller can tell that the line wasn't seen here.
 */
import { iconButton } from '../../page/iconButton';
import { iconify } from '../../page/icons';
import { newElement } from '../../page/newElement';
import { element } from '../../page/pageElements';
import type { RecoveryPanel } from './worldSession';

interface Answers {
  id?: string;
  /** Missing where nothing can be tried from here. */
  retry?(): void;
  toLobby(): void;
  /** The player wants to hear of it in passing only. */
  dismissed(): void;
}

/** Lies over the map while the battle can't be reached. */
export function createRecoveryPanel({
  id = 'networkRecovery',
  retry,
  toLobby,
  dismissed,
}: Answers): RecoveryPanel & { remove(): void } {
  // Never set back. hide leaves it alone, so a panel hidden by its owner can be shown again, but
  // one closed by the player can't.
  let isDismissed = false;
  const text = newElement('p');
  const close = iconButton({ icon: 'x', title: '关闭连接提示', press: dismiss });
  const waysOn = [wayOn('返回大厅', toLobby)];
  // Retrying goes in front where it is possible, so the first button, which is marked as primary
  // below, is the retry if there is one and the way to the lobby otherwise.
  if (retry) waysOn.unshift(wayOn('重试连接', retry));
  waysOn[0].classList.add('primary');
  const panel = newElement(
    'section',
    { id, className: 'recovery-panel', hidden: true },
    close,
    newElement('h2', {}, '连接中断'),
    text,
    newElement('footer', {}, ...waysOn),
  );
  // With this role, screen readers announce a changed line without taking the focus from the game.
  panel.setAttribute('role', 'status');
  close.className = 'dialog-close';
  element('mapShell').append(panel);
  iconify(panel);

  function dismiss(): void {
    isDismissed = true;
    panel.hidden = true;
    dismissed();
  }

  return {
    show(line) {
      if (isDismissed || document.body.classList.contains('prompts-disabled')) return false;
      text.textContent = line;
      panel.hidden = false;
      return true;
    },
    hide() {
      panel.hidden = true;
    },
    remove: () => panel.remove(),
  };
}

function wayOn(text: string, press: () => void): HTMLButtonElement {
  const button = newElement('button', { type: 'button' }, text);
  button.addEventListener('click', press);
  return button;
}
