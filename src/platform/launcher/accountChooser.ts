/*
 * Lets the player pick, add or change an account before the game starts. The value of the select
 * list is the shared state: `chosen` turns it into an intent for the launcher, the edit button
 * opens the form with it, and the form names it as the account to change. The names come later,
 * from the app or the service, so the list works with its empty first entry until then. A
 * submitted form doesn't touch the list; it hands its intent to runTask, which starts the game.
 */
import { newElement } from '../../page/newElement';
import { element } from '../../page/pageElements';
import { type LoginIntent, postToService, runTask } from './startGame';

const NAME = '12位字母或6个汉字';

/** The accounts of this device, in the corner of the launcher. */
export interface AccountChooser {
  /** Who plays when the game is started now; nobody else than before without an intent. */
  chosen(): LoginIntent | null;
}

/** `hasLeft`: the player has gone back from his account to the record of his device, and stays there until he chooses. */
export function mountAccountChooser(hasLeft: boolean): AccountChooser {
  // The empty value stands for no choice: `chosen` gives null for it, and there is nothing to
  // edit.
  const list = newElement('select', {}, new Option('当前玩家', ''));
  list.setAttribute('aria-label', '选择账号');
  const add = newElement('button', { id: 'addAccount', type: 'button' }, '新增账号');
  const edit = newElement('button', { id: 'editAccount', type: 'button', hidden: true }, '修改');
  const form = accountForm(list);
  add.addEventListener('click', () => form.open(''));
  edit.addEventListener('click', () => form.open(list.value));
  const showEdit = () => {
    edit.hidden = list.value === '';
  };
  list.addEventListener('change', showEdit);
  document.body.append(newElement('div', { id: 'accounts' }, list, add, edit), form.dialog);
  // Setting a select's value from a script fires no change event, so the edit button is brought up
  // to date by hand once the names are in.
  void fillNames(list, hasLeft).then(showEdit);
  return {
    // No password goes along; `remembered` says that the device has its login already.
    chosen: () => (list.value ? { action: 'select', name: list.value, remembered: true } : null),
  };
}

async function fillNames(list: HTMLSelectElement, hasLeft: boolean): Promise<void> {
  try {
    const names = await rememberedNames();
    for (const name of names) list.add(new Option(name, name));
    // The first name becomes the choice without a click, except after `hasLeft`, where the empty
    // entry stays chosen.
    if (names[0] && !hasLeft) list.value = names[0];
  } catch {
    // The list keeps its empty entry, so the game can still be started without an intent.
    element('status').textContent = '无法读取本机账号';
  }
}

async function rememberedNames(): Promise<string[]> {
  const app = globalThis.OrvaneAndroid;
  // An app without this method counts as one with no accounts, not as a failure.
  if (app) return JSON.parse(app.accountNames?.() ?? '[]');
  const response = await postToService('accounts');
  if (!response.ok) throw new Error(`The names of the accounts are refused: ${response.status}`);
  return response.json();
}

interface AccountForm {
  dialog: HTMLDialogElement;
  /** For a new name, or to change one. */
  open(name: string): void;
}

/**
 * One dialog serves both purposes, and `save.hidden` is the mark that tells them apart: hidden for
 * a new name, shown for a change.
 */
function accountForm(list: HTMLSelectElement): AccountForm {
  const name = newElement('input', { type: 'text', required: true, maxLength: 12, placeholder: NAME });
  name.autocomplete = 'username';
  const password = newElement('input', { type: 'password', maxLength: 128 });
  password.autocomplete = 'current-password';
  const withPassword = newElement('input', { type: 'checkbox' });
  const nameRow = newElement('label', {}, '账号名', name);
  const passwordRow = newElement('label', {}, '密码（可留空，本机记住登录）', password);
  const changeRow = newElement(
    'label',
    { className: 'check' },
    withPassword,
    '同时修改密码（留空可清除密码）',
  );
  const submit = (value: LoginIntent['action'], text: string) =>
    newElement('button', { type: 'submit', value }, text);
  const register = submit('register', '新增账号');
  const select = submit('select', '登录已有账号');
  const save = submit('edit', '保存并登录');
  for (const button of [register, save]) button.className = 'primary';
  const cancel = newElement('button', { id: 'cancelAccount', type: 'button', className: 'quiet' }, '取消');
  const buttons = newElement('footer', {}, register, select, save, cancel);
  // Should this script fail, the browser closes the dialog, and no password gets into an address.
  const form = newElement('form', { method: 'dialog' }, nameRow, passwordRow, changeRow, buttons);
  const title = newElement('h2', { id: 'accountTitle' });
  const dialog = newElement('dialog', { id: 'accountDialog' }, title, form);
  dialog.setAttribute('aria-labelledby', title.id);

  const showPassword = () => {
    // For a new name the row always shows. For a change it shows only once the box is ticked.
    passwordRow.hidden = !save.hidden && !withPassword.checked;
  };
  const readIntent = (pressed: string): LoginIntent => {
    const entered = { name: name.value.trim(), password: password.value };
    // While changing, the pressed button doesn't matter. An empty password may mean untouched or
    // cleared, and `changePassword` tells which: ticked and empty clears it.
    if (!save.hidden) {
      return { action: 'edit', ...entered, previous: list.value, changePassword: withPassword.checked };
    }
    // Anything but the select button registers, also a submit that names no button.
    return { action: pressed === 'select' ? 'select' : 'register', ...entered };
  };
  withPassword.addEventListener('change', showPassword);
  cancel.addEventListener('click', () => dialog.close());
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    // Read before the field is emptied in the next step, or the intent would lose its password.
    const intent = readIntent(event.submitter instanceof HTMLButtonElement ? event.submitter.value : '');
    password.value = '';
    dialog.close();
    void runTask('start', intent);
  });
  return {
    dialog,
    open(edited) {
      const isNew = edited === '';
      title.textContent = isNew ? '账号' : '修改账号';
      name.value = edited;
      password.value = '';
      withPassword.checked = false;
      changeRow.hidden = isNew;
      save.hidden = isNew;
      register.hidden = !isNew;
      select.hidden = !isNew;
      // Has to come after `save.hidden` and the checkbox are set, since it reads both.
      showPassword();
      dialog.showModal();
    },
  };
}
