/*
 * Builds the one dialog for paints and factions and ties it to the account. Both faces share one
 * `EditorScreen` object: they can put their own functions in `save` and `cancel`, which the dialog
 * calls on confirming and closing. `changed` is called after a successful save, or at closing if
 * another paint was selected meanwhile.
 */
import type { BattleModel } from '../../battle/battleModel';
import { showDialog } from '../../page/dialogs';
import type { PersonalEditor } from '../../page/handles/deploymentTypes';
import { iconButton } from '../../page/iconButton';
import { iconify, iconPlace } from '../../page/icons';
import { newElement } from '../../page/newElement';
import { getAccount } from '../platform/pageAccount';
import { type EditorScreen, REFUSED } from './editorScreen';
import { showFactions } from './factionView';
import { showPaint } from './paintView';

export interface PersonalEditorOptions {
  model: BattleModel;
  /** The account's paint or faction is another one now. */
  changed(): void;
}

/** Adds the dialog in which players design their paints and put their own factions together. Once a page. */
export function mountPersonalEditor({ model, changed }: PersonalEditorOptions): PersonalEditor {
  const account = getAccount();
  const title = newElement('h2', { id: 'personalEditorTitle' });
  const status = newElement('p');
  status.setAttribute('role', 'status');
  const editor: EditorScreen = {
    account,
    model,
    body: newElement('div', { className: 'editor-body' }),
    confirm: newElement('button', { type: 'button', className: 'primary' }, iconPlace('check'), '确定'),
    // Uses no `this`, since `lockButton` takes it off the object before calling it.
    say(text) {
      status.textContent = text;
    },
    save: () => false,
    cancel() {},
  };
  const close = iconButton({ icon: 'x', title: '关闭', press: () => dialog.close() });
  close.className = 'icon-only quiet';
  const dialog = newElement(
    'dialog',
    { id: 'personalEditor', className: 'whole-dialog' },
    newElement('header', {}, title, close),
    editor.body,
    newElement('footer', {}, status, editor.confirm),
  );
  dialog.setAttribute('aria-labelledby', title.id);
  document.body.append(dialog);
  iconify(dialog);

  let knownPaint = account.selectedPaint;
  const tellChange = () => {
    // Brought up to date here, so that the close event after a save doesn't report the same
    // selection twice.
    knownPaint = account.selectedPaint;
    changed();
  };
  editor.confirm.addEventListener('click', () => {
    if (editor.save()) {
      tellChange();
      dialog.close();
    } else {
      editor.say(REFUSED);
    }
  });
  dialog.addEventListener('close', () => {
    // The close event also follows the Escape key, so a picture still being cropped is given up
    // then too.
    editor.cancel();
    // Another paint is in use as soon as it is looked at.
    if (account.selectedPaint !== knownPaint) tellChange();
  });
  return {
    open(face) {
      // Ends what an earlier face left unfinished before the new one is drawn.
      editor.cancel();
      knownPaint = account.selectedPaint;
      dialog.dataset.editor = face;
      title.textContent = face === 'paint' ? '个人涂装' : '个人阵营';
      editor.say('');
      // The faces share this button, and `showPaint` may have hidden it while paints were locked.
      editor.confirm.hidden = false;
      editor.confirm.disabled = false;
      if (face === 'paint') showPaint(editor);
      else showFactions(editor);
      showDialog(dialog.id);
    },
  };
}
