import type { HistoryBridge, ReplayCameraMode } from '../../page/handles/historyHandles';
import { element } from '../../page/pageElements';
import { setText } from '../../page/writeChanges';
import type { Archive } from '../archive';
import type { Player } from '../replayPlayer';
import { failureText } from './recordingTexts';
import type { VideoCapture } from './videoCapture';

/** What the library of recordings knows. There is one. */
export interface Library {
  readonly bridge: HistoryBridge;
  readonly archive: Archive;
  /** Set while a replay is shown. */
  player: Player | null;
  /** Somebody watches, seeks or deletes: one thing at a time. */
  busy: boolean;
  /** A battle file is being written or read. That takes seconds, in which a replay goes on. */
  filing: boolean;
  mode: ReplayCameraMode;
  /** How the page's pause stood when the library opened. */
  wasPaused: boolean;
  /** The battle time that the controls ask for. */
  pending: number;
  video: VideoCapture | null;
}

export function createLibrary(bridge: HistoryBridge, archive: Archive): Library {
  return {
    bridge,
    archive,
    player: null,
    busy: false,
    filing: false,
    mode: 'free',
    wasPaused: false,
    pending: 0,
    video: null,
  };
}

/** What went wrong stands out; what is going on does not. */
export function showStatus(message: string, isProgress = false): void {
  const line = element('historyStatus');
  setText(line, message);
  line.classList.toggle('progress', isProgress);
}

/** Listens to the controls of the library. */
export function listenerOf(library: Library) {
  return (id: string, type: string, work: () => unknown) =>
    element(id).addEventListener(type, () => void attempt(library, work));
}

/** Runs what a button asked for; the player hears of a failure wherever he is. */
export async function attempt(library: Library, work: () => unknown): Promise<void> {
  try {
    await work();
  } catch (error) {
    const text = failureText(error);
    showStatus(text);
    library.bridge.report(text);
  }
}
