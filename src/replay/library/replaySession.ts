import { element } from '../../page/pageElements';
import type { RecordingMeta } from '../recordingTypes';
import { Player } from '../replayPlayer';
import type { Library } from './libraryState';
import { failureText } from './recordingTexts';
import { play } from './replayPlayback';
import { resetBar, updateControls } from './replayReadout';
import { stopVideo } from './videoCapture';

/** Seconds that a replay may leap without its sound and effects being started anew. */
const JUMP = 0.3;
const SAME_TIME = 0.001;

/** Puts a recording on the screen in place of the live battle. */
export async function watch(library: Library, meta: RecordingMeta): Promise<void> {
  if (library.player || library.busy) return;
  library.busy = true;
  const { archive, bridge } = library;
  const dialog = element('historyDialog', HTMLDialogElement);
  const replay = bridge.model.create();
  Object.assign(replay, { isReplay: true, replayFogTeam: 0, replayFogMask: 1 });
  const player = new Player(archive, meta, replay);
  try {
    await player.seek(meta.parts[0].start);
    if (!dialog.open || document.hidden) {
      // Whoever has left the library meanwhile fights on, and the battle of a hidden page waits in the list.
      player.close();
      bridge.model.dispose(replay);
      return;
    }
    bridge.enter(replay, library.wasPaused);
    library.player = player;
    library.pending = player.time;
    library.mode = 'free';
    resetBar(player.duration);
    play(library, player, true);
    dialog.close();
  } catch (error) {
    library.player = null;
    player.close();
    bridge.leave();
    bridge.model.dispose(replay);
    throw error;
  } finally {
    library.busy = false;
  }
}

/** Gives the screen back to the live battle. */
export function leaveReplay(library: Library): void {
  const { bridge, player } = library;
  if (!player) return;
  stopVideo(library);
  const replay = player.state;
  player.close();
  library.player = null;
  library.pending = 0;
  element('replayControls').hidden = true;
  bridge.leave();
  if (replay) bridge.model.dispose(replay);
}

/** The page's clock, in seconds since the last frame. */
export function tick(library: Library, seconds: number): void {
  const { bridge, busy, player } = library;
  if (!player) return;
  // The page's own pause button holds a replay, too, and the bar must not say otherwise.
  if (player.playing === bridge.paused()) play(library, player, !player.playing);
  if (player.playing) {
    library.pending = Math.min(library.pending + seconds, player.duration);
  }
  // The last step may be too short to show anything else, but with it the replay ends.
  const ends = player.playing && library.pending === player.duration;
  if (!busy && (ends || Math.abs(library.pending - player.time) > SAME_TIME)) {
    void moveTo(library, library.pending);
  }
}

/** Never fails: what goes wrong stops the replay where it is. */
export async function moveTo(library: Library, time: number, jump = false): Promise<void> {
  const { bridge, busy, player } = library;
  if (!player || busy) return;
  library.busy = true;
  const leaps = jump || Math.abs(time - player.time) > JUMP;
  try {
    const shown = await player.seek(time);
    if (!shown || library.player !== player) return;
    if (leaps) bridge.seeked();
    if (library.mode === 'original' && player.camera) bridge.pose(player.camera);
    updateControls(player);
    if (player.time >= player.duration) endReplay(library, player);
  } catch (error) {
    player.playing = false;
    if (library.player !== player) return;
    // Else the next frame would try the same again.
    library.pending = player.time;
    play(library, player, false);
    bridge.report(failureText(error));
  } finally {
    library.busy = false;
    bridge.wake();
  }
}

function endReplay(library: Library, player: Player): void {
  play(library, player, false);
  stopVideo(library);
}
