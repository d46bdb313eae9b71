import type { AccountAnswer } from './accountAnswer';
import { type AccountPanel, say } from './accountPanel';
import { cloudRequest } from './accountService';
import { activeAccount, readJournal } from './journalStore';
import type { PlatformPolicy } from './platformPolicy';

const TICK = 1000;
/** Seconds that one tick may count: timers come late, but nobody skips ahead. */
const LONGEST_STEP = 1.3;
const NOT_LOADED = '广告素材不可用，未扣费';

/** Plays the reward video until the service has seen enough of it. Done when it plays. */
export async function playRewardVideo(
  panel: AccountPanel,
  answer: AccountAnswer,
  policy: PlatformPolicy,
): Promise<void> {
  const { link, dialog, actions } = panel;
  const journal = readJournal(link.storage, activeAccount(link.storage));
  if (!journal || journal.ops.length > 0 || journal.revision !== answer.revision) {
    throw new Error('请先同步进度');
  }
  const { id } = await cloudRequest(link, { action: 'adStart' });
  const video = document.createElement('video');
  Object.assign(video, { src: '/lobby/reward.mp4', loop: true, playsInline: true });
  dialog.querySelector('video')?.remove();
  actions.prepend(video);
  video.onerror = () => {
    video.remove();
    say(panel, NOT_LOADED);
  };
  const report = (position: number) =>
    cloudRequest(link, { action: 'adTick', id, position, revision: answer.revision });
  countWatching(panel, video, report, policy.seconds ?? 0);
  await video.play().catch(() => {
    throw new Error(NOT_LOADED);
  });
}

/** Ends with the video: when it has left the page, when it is paid, or when the service refuses. */
function countWatching(
  panel: AccountPanel,
  video: HTMLVideoElement,
  report: (position: number) => Promise<AccountAnswer>,
  seconds: number,
): void {
  let watched = 0;
  let position = 0;
  let reporting = false;
  let progress = panel.status.textContent;
  const timer = setInterval(async () => {
    if (!video.isConnected) {
      stop();
      return;
    }
    watched += watchedSince(position, video, document.hidden);
    position = video.currentTime;
    if (reporting) return;
    reporting = true;
    try {
      const { ad } = await report(watched);
      if (ad.done) {
        stop();
        say(panel, '奖励已入账，请读取平台进度');
      } else if (panel.status.textContent === progress) {
        // What another button says meanwhile, a code for instance, stays to be read.
        progress = `已观看 ${Math.floor(ad.seconds)} / ${seconds} 秒`;
        say(panel, progress);
      }
    } catch (error) {
      stop();
      say(panel, (error as Error).message);
    }
    reporting = false;
  }, TICK);
  const stop = () => {
    clearInterval(timer);
    video.pause();
  };
}

type Playback = Pick<HTMLVideoElement, 'currentTime' | 'paused' | 'seeking' | 'playbackRate'>;

/** Seconds that count as watched since the position of the last tick. */
export function watchedSince(position: number, video: Playback, isHidden: boolean): number {
  if (isHidden || video.paused || video.seeking || video.playbackRate !== 1) return 0;
  return Math.min(LONGEST_STEP, Math.max(0, video.currentTime - position));
}
