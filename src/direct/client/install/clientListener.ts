import type { GameBridge } from '../../../network/gameBridge';
import { deviceStorage } from '../../../page/deviceStorage';
import { openDialogs } from '../../../page/dialogs';
import { roomMode } from '../../../page/roomMode';
import { writeReadout } from '../../../page/writeChanges';
import { failureWords } from '../failureWords';
import type { DirectClientListener } from '../game/clientTypes';
import type { DirectPlayProvider } from '../provider/directProvider';
import { LEFT } from '../room/roomTypes';
import { paintRoomVoice } from './roomVoiceButton';
import type { StoppedBattle } from './stoppedBattle';

/** Shows on the page how its room and its battle are. */
export function clientListener(
  bridge: GameBridge,
  offline: boolean,
  stopped: StoppedBattle,
  provider: () => DirectPlayProvider,
): DirectClientListener {
  return {
    changed() {
      provider().changed();
      if (offline) paintRoomVoice(provider());
    },
    starting() {
      try {
        deviceStorage.setItem('orv.room.mode', roomMode() ?? 'direct');
      } catch {
        // The next page then takes the usual mode.
      }
      stopped.hide();
      provider().setVisible(false);
      // Also those that he has opened among the rooms: nothing lies over a battle that begins.
      for (const dialog of openDialogs()) dialog.close();
    },
    connected: () => writeReadout('serverLatency', '直连'),
    interrupted: stopped.show,
    latency: (ms) => writeReadout('serverLatency', `直连 ${ms}ms`),
    closed(reason) {
      provider().changed();
      if (reason !== LEFT) bridge.status('直连', `直连已断开：${failureWords(reason)}`);
    },
  };
}
