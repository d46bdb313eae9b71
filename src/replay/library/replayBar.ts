import type { ReplayCameraMode } from '../../page/handles/historyHandles';
import { element } from '../../page/pageElements';
import { type Library, listenerOf } from './libraryState';
import { exportBattle } from './recordingList';
import { changeMode, play } from './replayPlayback';
import { updateControls } from './replayReadout';
import { leaveReplay, moveTo } from './replaySession';
import { toggleVideo } from './videoCapture';

/** Pixels that a tap may wander. */
const TAP = 6;
/** Battle seconds from one place of the slider to the next. */
const SLIDER_STEP = 0.1;

export function wireBar(library: Library): void {
  const { bridge } = library;
  const on = listenerOf(library);
  on('replayPlay', 'click', () => {
    if (library.player) play(library, library.player, !library.player.playing);
  });
  on('replayCamera', 'change', () => {
    changeMode(library, element('replayCamera', HTMLSelectElement).value as ReplayCameraMode);
  });
  on('replaySeek', 'input', () => {
    library.pending = chosenTime(library);
    return moveTo(library, library.pending, true);
  });
  on('replaySeek', 'change', () => {
    library.pending = chosenTime(library);
    bridge.wake();
  });
  for (const fog of ['replayOwnFog', 'replayEnemyFog']) on(fog, 'change', () => changeFog(library));
  on('replaySave', 'click', () => library.player && exportBattle(library, library.player.meta));
  on('replayVideo', 'click', () => toggleVideo(library));
  on('replayExit', 'click', () => leaveReplay(library));
  listenForTaps(library);
}

/** A battle seldom ends on a place of the slider: the last one stands for its end. */
function chosenTime({ player }: Library): number {
  const time = Number(element('replaySeek', HTMLInputElement).value);
  return player && player.duration - time < SLIDER_STEP ? player.duration : time;
}

function changeFog({ bridge }: Library): void {
  const state = bridge.state();
  if (!state.isReplay) return;
  const own = element('replayOwnFog', HTMLInputElement).checked ? 1 : 0;
  const enemy = element('replayEnemyFog', HTMLInputElement).checked ? 2 : 0;
  const mask = own | enemy;
  state.replayFogMask = mask;
  if (mask === 1) state.replayFogTeam = 0;
  if (mask === 2) state.replayFogTeam = 1;
  bridge.fogChanged();
}

/** A tap on the map shows or hides the bar; for who plays with the keys, Enter on the map. */
function listenForTaps(library: Library): void {
  const shell = element('mapShell');
  element('map', SVGSVGElement).addEventListener('keydown', ({ key }) => {
    if (key === 'Enter') toggleBar(library);
  });
  let press: PointerEvent | null = null;
  shell.addEventListener('pointerdown', (event) => {
    const target = event.target as Element;
    const isControl = target.closest('button, input, select, #replayControls') !== null;
    // A second finger makes a pinch of it.
    press = library.player && !isControl && event.isPrimary ? event : null;
  });
  shell.addEventListener('pointerup', (event) => {
    const start = press;
    if (start?.pointerId !== event.pointerId) return;
    press = null;
    const way = Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY);
    if (way < TAP) toggleBar(library);
  });
  shell.addEventListener('pointercancel', () => {
    press = null;
  });
}

function toggleBar({ player }: Library): void {
  if (!player) return;
  const bar = element('replayControls');
  bar.hidden = !bar.hidden;
  updateControls(player);
}
