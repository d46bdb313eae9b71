/*
 * Joins the built frame to the painters and listeners of the lobby and hands back the one object
 * through which the rest of the code repaints it. Presses in the container and the preview go to
 * one click handler, while the chat forms share one dictation. The painting methods take the lobby
 * as it is at the time of the call, so a caller changes the record first and paints afterwards.
 */
import { hide, setText } from '../../page/writeChanges';
import { bindChatForm, forgetChat, paintChat } from '../chat/chatPanel';
import { createDictation } from '../chat/dictation';
import { createJoinRequests } from '../chat/joinRequests';
import { click } from '../clicks/clickTables';
import { wireOwnName } from '../clicks/ownName';
import { paintDirect } from '../direct/paintDirect';
import type { Lobby, LobbyDisplay } from '../lobby';
import { show } from '../notice';
import { paintRooms } from '../rooms/paintRooms';
import { applyVoiceOutput, type VoiceToolbar } from '../voice/voiceToolbar';
import type { LobbyFrame } from './lobbyFrame';
import { deferWhilePressed } from './pressDeferral';

/** Lets the player see the lobby and write, press and speak in it. */
export function createDisplay(lobby: Lobby, frame: LobbyFrame, toolbar: VoiceToolbar): LobbyDisplay {
  const { container, preview, chatRoots, notice, columns, audio } = frame;
  const dictation = createDictation((text) => show(lobby, text));
  const forms = chatRoots.map((root) => bindChatForm(lobby, root, dictation));
  const joinRequests = createJoinRequests(lobby, frame);
  const presses = deferWhilePressed(lobby, chatRoots);
  for (const root of chatRoots) wireOwnName(lobby, root);
  // Kept in a constant because dispose must give removeEventListener the very same function.
  const press = (event: Event) => click(lobby, event);
  const clicked = [container, preview].filter((root) => root !== null);
  for (const root of clicked) root.addEventListener('click', press);
  return {
    notice(text) {
      setText(notice, text);
      notice.title = text;
      // An empty text hides the line, which is how show(lobby, '') clears a notice.
      hide(notice, text === '');
    },
    rooms() {
      joinRequests.paint();
      paintRooms(lobby, frame, toolbar);
    },
    direct: () => paintDirect(lobby, frame, toolbar),
    chat: (messages) => paintChat(lobby, frame, messages),
    forgetChat() {
      forgetChat(frame);
      for (const form of forms) form.forgetReply();
    },
    voiceOutput: () => applyVoiceOutput(lobby, audio),
    // Leaves the click listeners in place, unlike dispose, so the lobby can be used again
    // afterwards.
    rest() {
      presses.rest();
      dictation.stop();
      delete columns.dataset.focus;
    },
    dispose() {
      presses.dispose();
      joinRequests.dispose();
      for (const root of clicked) root.removeEventListener('click', press);
    },
  };
}
