/*
 * Lets two players connect by copying texts between their devices. The host makes an invitation,
 * the other pastes it and gets a reply, and the host pastes that reply back. All three steps share
 * one text field, and the host's side also keeps his last invitation for as long as the dialog
 * lives.
 */
import { failureWords } from '../../direct/client/failureWords';
import { fieldsOf } from '../../rules/outsideRecord';
import { part } from '../frame/lobbyFrame';
import type { Lobby } from '../lobby';
import { markup } from '../markup';
import { freshInvitation } from './freshInvitation';
import { openDialog } from './pairingDialog';

/** The player and his opponent carry the texts of their devices to each other, by whatever way they have. */
export function manualDialog(lobby: Lobby): void {
  const { directProvider } = lobby;
  if (!directProvider) return;
  const dialog = openDialog(
    'manual-dialog',
    markup`
      <h2>离线直连</h2>
      <p>适用于热点、局域网或已有互通网络。只和可信玩家交换地址。房主发送邀请，加入者粘贴邀请并生成回复，房主粘贴回复后连接。请保持窗口打开。</p>
      <textarea class="selectable" rows="5" aria-label="连接文本" spellcheck="false"></textarea>
      <footer>
        <button type="button" class="invite">生成邀请</button>
        <button type="button" class="reply">生成回复</button>
        <button type="button" class="accept">接受回复</button>
        <button type="button" class="quiet close">关闭</button>
      </footer>
      <p class="dialog-status" role="status"></p>`,
  );
  const field = dialog.querySelector('textarea') as HTMLTextAreaElement;
  const status = part(dialog, 'dialog-status');
  // Kept apart from the field, because the host overwrites the field with the reply, and accepting
  // needs both texts.
  let invitation = '';
  const putOut = (text: string) => {
    field.value = text;
    field.focus();
    field.select();
    status.textContent = '复制完整文本发给对方，过期请重新生成。';
  };
  // The handlers are async, so even an error thrown at once, as by `checkReply`, becomes a
  // rejection and ends up as words in the status line.
  const wire = (name: string, work: () => Promise<unknown>) =>
    part(dialog, name).addEventListener('click', () => {
      work().catch((failure) => {
        status.textContent = failureWords(failure);
      });
    });
  wire('invite', async () => {
    invitation = await freshInvitation(directProvider);
    putOut(invitation);
  });
  wire('reply', async () => {
    // `putOut` stands where `joinPublic` passes its sender: here the reply is shown for copying
    // instead of being posted.
    await directProvider.joinCode?.(field.value.trim(), putOut, undefined, { byHand: true });
  });
  wire('accept', async () => {
    const reply = field.value.trim();
    if (invitation) checkReply(invitation, reply);
    await directProvider.acceptCode(invitation, reply);
    // Reached only when the reply was accepted; after a failure the dialog stays open with its
    // text.
    dialog.close();
  });
}

/** Any text but the reply to this very invitation would use it up, and the right one come too late. */
function checkReply(invitation: string, reply: string): void {
  // Text that isn't JSON throws here already, before the invitation is touched.
  const { type, expires } = fieldsOf(JSON.parse(reply));
  if (type !== 'answer') throw new Error('Not an RTC answer');
  // The reply must carry the same `expires` as the invitation, which is how the two are matched.
  if (expires !== fieldsOf(JSON.parse(invitation)).expires) throw new Error('RTC answer room mismatch');
}
