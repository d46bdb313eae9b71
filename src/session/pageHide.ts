import { deviceStorage } from '../page/deviceStorage';
import { isServerBattle } from '../page/pageActivity';
import type { BattlePage } from '../page/pageState';
import { resumeBackgroundBattle } from './backgroundBattle';
import { mountHosting } from './hosting/hostingControls';
import { saveHostedSolo } from './hosting/roomHosting';
import { keepProgress, quietBattle } from './quietBattle';

const NOTE = 'orvane-last-departure';

/**
 * Safari drops what a page begins to store while it goes, so the battle is saved a moment before as well. Of a shared
 * one only the account is told, and by now no page may wait for its host any more.
 */
export function onBeforeUnload(page: BattlePage): void {
  if (isServerBattle(page.state)) return;
  saveHostedSolo(page);
  keepProgress(page);
}

/** The page goes, for good or into the browser's cache of pages. */
export function onPageHide(page: BattlePage): void {
  page.pausedAtHide = page.battleQuiet ? null : page.paused;
  saveHostedSolo(page);
  writeNote(page);
  quietBattle(page);
  page.lobbyUI?.suspend(true);
  page.hosting?.close();
}

/** After a return from the browser's page cache: a scheduler that was closed takes no battle any more. */
export function onPageShow(page: BattlePage, event: PageTransitionEvent): void {
  if (!event.persisted) return;
  mountHosting(page);
  if (page.pausedAtHide === null) return;
  page.backgroundBattle = true;
  page.backgroundPaused = page.pausedAtHide;
  resumeBackgroundBattle(page);
}

function writeNote({ state }: BattlePage): void {
  const note = {
    name: state.playerName,
    paused: true,
    elapsed: state.elapsed,
    at: Date.now(),
    status: 'local-page-closed',
  };
  try {
    deviceStorage.setItem(NOTE, JSON.stringify(note));
  } catch {
    // Nothing depends on the note, and the page is on its way out.
  }
}
