import type { ReplayCameraMode } from '../../page/handles/historyHandles';
import { element } from '../../page/pageElements';
import { setText } from '../../page/writeChanges';
import { download } from './downloads';
import type { Library } from './libraryState';
import { changeMode, play } from './replayPlayback';

/** A video that is being recorded. */
export interface VideoCapture {
  recorder: MediaRecorder;
  screen: MediaStream;
}

const SLICE_MS = 1000;
const MAX_BYTES = 128 * 1024 * 1024;

/** Some browsers can't record the screen. */
export function offerVideo(): void {
  const button = element('replayVideo', HTMLButtonElement);
  const devices: Partial<MediaDevices> | undefined = navigator.mediaDevices;
  if (devices?.getDisplayMedia && typeof MediaRecorder === 'function') return;
  button.disabled = true;
  button.textContent = '录制视频（暂不支持）';
  button.title = '当前浏览器不提供屏幕录制接口';
  // There is nothing to choose, and the bar keeps to two rows.
  element('replayVideoCamera', HTMLSelectElement).hidden = true;
}

export async function toggleVideo(library: Library): Promise<void> {
  if (library.video) stopVideo(library);
  else await startVideo(library);
}

async function startVideo(library: Library): Promise<void> {
  const { player } = library;
  const button = element('replayVideo', HTMLButtonElement);
  if (!player) return;
  const screen = await askForScreen(button);
  if (library.player !== player) {
    stopTracks(screen);
    return;
  }
  library.video = { recorder: recordScreen(library, screen), screen };
  changeMode(library, element('replayVideoCamera', HTMLSelectElement).value as ReplayCameraMode);
  if (player.time >= player.duration) library.pending = player.meta.parts[0].start;
  play(library, player, true);
  setText(button, '停止录制');
}

/** The browser asks the player; a second click must not ask again. */
async function askForScreen(button: HTMLButtonElement): Promise<MediaStream> {
  button.disabled = true;
  try {
    return await navigator.mediaDevices.getDisplayMedia({ video: true, audio: true });
  } finally {
    button.disabled = false;
  }
}

function recordScreen(library: Library, screen: MediaStream): MediaRecorder {
  try {
    const recorder = new MediaRecorder(screen);
    const slices: Blob[] = [];
    let bytes = 0;
    recorder.ondataavailable = ({ data }) => {
      if (data.size === 0) return;
      slices.push(data);
      bytes += data.size;
      if (bytes > MAX_BYTES) stopVideo(library);
    };
    recorder.onstop = () => {
      const type = recorder.mimeType;
      download(new Blob(slices, { type }), `orvane-replay.${type.includes('mp4') ? 'mp4' : 'webm'}`);
      element('replayVideo', HTMLButtonElement).disabled = false;
    };
    // The browser has a button of its own to end this.
    for (const track of screen.getTracks()) track.onended = () => stopVideo(library);
    recorder.start(SLICE_MS);
    return recorder;
  } catch (error) {
    stopTracks(screen);
    throw error;
  }
}

/** The file comes once the recorder has written its last slice. */
export function stopVideo(library: Library): void {
  const { video } = library;
  if (!video) return;
  library.video = null;
  const button = element('replayVideo', HTMLButtonElement);
  if (video.recorder.state === 'recording') {
    button.disabled = true;
    video.recorder.stop();
  }
  stopTracks(video.screen);
  setText(button, '录制视频');
}

function stopTracks(screen: MediaStream): void {
  for (const track of screen.getTracks()) track.stop();
}
