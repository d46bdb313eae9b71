import type { ReplayCameraMode } from '../../page/handles/historyHandles';
import { element } from '../../page/pageElements';
import { setText } from '../../page/writeChanges';
import type { Player } from '../replayPlayer';
import type { Library } from './libraryState';

export function play({ bridge }: Library, player: Player, playing: boolean): void {
  player.playing = playing;
  bridge.pause(!playing);
  setText(element('replayPlay'), playing ? '暂停' : '播放');
  bridge.wake();
}

export function changeMode(library: Library, mode: ReplayCameraMode): void {
  library.mode = mode;
  element('replayCamera', HTMLSelectElement).value = mode;
  library.bridge.mode(mode);
  library.bridge.wake();
}
