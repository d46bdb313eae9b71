import { nameButton } from '../../page/iconButton';
import { disable, setAttr } from '../../page/writeChanges';
import { isDirectOwnShared } from '../direct/directVisibility';
import { type LobbyFrame, part } from '../frame/lobbyFrame';
import type { Lobby } from '../lobby';
import { action, icon, markup, setMarkup } from '../markup';
import { show } from '../notice';

/** Microphone and speaker, for whichever voices there are: those of the team, or of a room of devices. */
export interface VoiceToolbar {
  microphone: HTMLButtonElement;
  speaker: HTMLButtonElement;
  status: HTMLElement;
  /** The last fault of the room's voices that the player was told. */
  lastError: string;
}

export function buildVoiceToolbar(toolbar: HTMLElement): VoiceToolbar {
  const title = '开启队伍麦克风';
  toolbar.classList.add('voice-tools');
  setMarkup(
    toolbar,
    markup`
      <span class="voice-status" role="status"></span>
      ${action({ class: 'icon-button microphone', title, 'aria-label': title, 'aria-pressed': 'false' }, 'mic-off')}
      ${action({ class: 'icon-button speaker' }, 'volume-2')}`,
  );
  return {
    microphone: part<HTMLButtonElement>(toolbar, 'microphone'),
    speaker: part<HTMLButtonElement>(toolbar, 'speaker'),
    status: part(toolbar, 'voice-status'),
    lastError: '',
  };
}

/** In rooms of devices a press is for their voices, and those of the team never hear of it. */
export function catchRoomVoice({ microphone }: VoiceToolbar, lobbyOf: () => Lobby): void {
  microphone.addEventListener(
    'click',
    (event) => {
      const { directSelected, directProvider, muted } = lobbyOf();
      if (!directSelected || !directProvider) return;
      event.stopImmediatePropagation();
      directProvider.muteVoice(muted);
      directProvider.toggleVoice();
    },
    true,
  );
}

export function wireSpeaker(lobby: Lobby, { speaker }: VoiceToolbar): void {
  speaker.addEventListener('click', () => {
    lobby.muted = !lobby.muted;
    lobby.directProvider?.muteVoice(lobby.muted);
    lobby.display.voiceOutput();
    paintSpeaker(lobby, speaker);
  });
  paintSpeaker(lobby, speaker);
}

/** Switches the voices of others off, except in a battle: there teammates are always heard. */
export function applyVoiceOutput({ muted, inBattle }: Lobby, holder: HTMLElement): void {
  for (const audio of holder.querySelectorAll('audio')) audio.muted = muted && !inBattle;
}

/** Whoever joins later is as silent as the others. */
export function followVoices(lobby: Lobby, { audio }: LobbyFrame): () => void {
  const observer = new MutationObserver(() => applyVoiceOutput(lobby, audio));
  observer.observe(audio, { childList: true });
  return () => observer.disconnect();
}

/** Whether there is anybody to speak to. */
export function paintMicrophone(lobby: Lobby, toolbar: VoiceToolbar): void {
  const { state, options, directSelected, directOwn } = lobby;
  if (directSelected) {
    disable(toolbar.microphone, !directOwn);
    paintRoomVoice(lobby, toolbar);
    return;
  }
  const hasTeam = options.online && !isDirectOwnShared(lobby) && !state?.observation && state?.own;
  disable(toolbar.microphone, !hasTeam);
  lobby.voice.paint();
}

function paintRoomVoice(lobby: Lobby, toolbar: VoiceToolbar): void {
  const { on = false, pending = false, count = 0, error = '' } = lobby.directState.audio ?? {};
  const { microphone } = toolbar;
  nameButton(microphone, pending ? '取消开启' : on ? '关闭房间语音' : '开启房间语音');
  setAttr(microphone, 'aria-pressed', on);
  setAttr(microphone, 'data-active', on);
  const label = pending ? '等待' : on ? `通话 ${count}` : '语音';
  setMarkup(microphone, markup`${icon(on ? 'mic' : 'mic-off')}<span>${label}</span>`);
  if (error && error !== toolbar.lastError) show(lobby, error);
  toolbar.lastError = error;
}

function paintSpeaker({ muted }: Lobby, speaker: HTMLButtonElement): void {
  speaker.setAttribute('aria-pressed', String(muted));
  speaker.title = muted ? '开启玩家语音' : '关闭玩家语音';
  speaker.removeAttribute('aria-label');
  setMarkup(
    speaker,
    markup`${icon(muted ? 'volume-x' : 'volume-2')}<span>${muted ? '已静音' : '静音'}</span>`,
  );
}
