import { iconButton } from '../../page/iconButton';
import { type EditorScreen, REFUSED } from './editorScreen';

/** Stands in the place of what the player hasn't bought yet. */
export function lockButton(
  { account, say }: EditorScreen,
  key: string,
  unlocked: () => void,
): HTMLButtonElement {
  const press = () => {
    if (account.buy(key)) unlocked();
    else say(REFUSED);
  };
  const button = iconButton({ icon: 'lock-keyhole', title: '解锁', press });
  button.classList.add('editor-lock');
  return button;
}
