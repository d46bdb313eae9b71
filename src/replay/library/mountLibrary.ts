import type { HistoryBridge, HistoryUIHandle } from '../../page/handles/historyHandles';
import { element } from '../../page/pageElements';
import { Archive } from '../archive';
import { pressBeside } from '../pressBeside';
import { addMarkup } from './libraryMarkup';
import { attempt, createLibrary, type Library, listenerOf, showStatus } from './libraryState';
import { deleteAll, importChosenFile, renderList } from './recordingList';
import { failureText } from './recordingTexts';
import { wireBar } from './replayBar';
import { leaveReplay, tick } from './replaySession';
import { offerVideo } from './videoCapture';

/** Builds the page's recorder, the library of its recordings and the bar over a replay. Once a page. */
export function mountLibrary(bridge: HistoryBridge): HistoryUIHandle {
  addMarkup();
  const archive = new Archive(bridge.model, {
    camera: (s) => bridge.camera(s),
    press: pressBeside(),
    onError: (message) => showStatus(failureText(new Error(message))),
  });
  const library = createLibrary(bridge, archive);
  wireDialogs(library);
  wireBar(library);
  offerVideo();
  const open = () => openLibrary(library);
  element('battleHistory').onclick = open;
  return {
    archive,
    get player() {
      return library.player;
    },
    open,
    tick: (seconds) => tick(library, seconds),
    leaveReplay: () => leaveReplay(library),
  };
}

function openLibrary(library: Library): void {
  const { archive, bridge } = library;
  const dialog = element('historyDialog', HTMLDialogElement);
  if (library.player || dialog.open) return;
  library.wasPaused = bridge.paused();
  bridge.pause(true);
  showStatus('');
  dialog.showModal();
  void attempt(library, async () => {
    archive.sample(bridge.state(), true);
    await renderList(library);
    const failure = archive.failureOf(bridge.state());
    if (failure) showStatus(failureText(new Error(failure)));
  });
}

function wireDialogs(library: Library): void {
  const { bridge } = library;
  const on = listenerOf(library);
  on('deleteHistory', 'click', () => deleteAll(library));
  on('importBattle', 'click', () => element('battleFile').click());
  on('battleFile', 'change', () => importChosenFile(library));
  on('historyDialog', 'close', () => {
    if (!library.player) bridge.pause(library.wasPaused);
  });
  on('historyDetails', 'close', () => element('historyScore').replaceChildren());
}
