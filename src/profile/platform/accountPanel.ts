import type { AccountLink } from './accountLink';

/** The account dialog while it is open. */
export interface AccountPanel {
  readonly link: AccountLink;
  readonly dialog: HTMLDialogElement;
  readonly summary: HTMLElement;
  /** What the player can do with his account, one thing after the other. */
  readonly actions: HTMLElement;
  readonly status: HTMLElement;
}

/** Opens the dialog with nothing in it yet. It leaves the page when it is closed. */
export function showPanel(link: AccountLink): AccountPanel {
  const dialog = document.createElement('dialog');
  dialog.id = 'accountDialog';
  dialog.setAttribute('aria-labelledby', 'accountTitle');
  const title = line('h2', '平台账号');
  title.id = 'accountTitle';
  const summary = line('p', '当前使用本机记录', 'account-summary');
  const notice = '新账号从零开始。本机旧记录独立保留。切换或读取进度会重新加载游戏，请先保存并离开战局。';
  const actions = line('div', '', 'account-actions');
  const status = line('p', '', 'account-status selectable');
  status.setAttribute('role', 'status');
  const close = document.createElement('button');
  close.type = 'button';
  close.textContent = '关闭';
  close.onclick = () => dialog.close();
  const footer = document.createElement('footer');
  footer.append(close);
  dialog.append(title, summary, line('p', notice, 'account-notice'), actions, status, footer);
  dialog.addEventListener('close', () => dialog.remove());
  document.body.append(dialog);
  dialog.showModal();
  return { link, dialog, summary, actions, status };
}

export function line(tag: string, text: string, className = ''): HTMLElement {
  const made = document.createElement(tag);
  made.className = className;
  made.textContent = text;
  return made;
}

export function say(panel: AccountPanel, text: string): void {
  panel.status.textContent = text;
}

/** The button rests while its work runs; why that failed is said in the status line. */
export function addButton(
  panel: AccountPanel,
  place: HTMLElement,
  text: string,
  work: () => unknown,
): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.textContent = text;
  button.onclick = () => attempt(panel, button, work);
  place.append(button);
  return button;
}

async function attempt(panel: AccountPanel, button: HTMLButtonElement, work: () => unknown): Promise<void> {
  button.disabled = true;
  try {
    await work();
  } catch (error) {
    say(panel, (error as Error).message);
  } finally {
    button.disabled = false;
  }
}

/** A line of fields with the buttons that send them; the Enter key presses the last one. */
export function addRow(panel: AccountPanel): HTMLElement {
  const row = line('div', '', 'account-row');
  row.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' || event.isComposing || !(event.target instanceof HTMLInputElement)) return;
    event.preventDefault();
    row.querySelector<HTMLButtonElement>('button:last-of-type')?.click();
  });
  panel.actions.append(row);
  return row;
}

export function addField(
  row: HTMLElement,
  label: string,
  options: Partial<Pick<HTMLInputElement, 'type' | 'value' | 'maxLength' | 'autocomplete'>> = {},
): HTMLInputElement {
  const field = document.createElement('input');
  Object.assign(field, { type: 'text', autocomplete: 'off', ...options });
  field.placeholder = label;
  field.setAttribute('aria-label', label);
  field.spellcheck = false;
  row.append(field);
  return field;
}
