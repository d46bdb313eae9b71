/*
 * Ties the fixed buttons of a built frame to the work behind them: leaving for the deployment,
 * paging the rooms, choosing a source, reconnecting and widening a column. Handlers mostly pass
 * straight on to other modules, and promises are left to run on their own. It needs a finished
 * frame, and the function it answers ends the watch on the country bar's width.
 */
import { chooseRoomSource } from '../direct/refreshSource';
import { cancelSourceWork } from '../direct/roomSources';
import { reconnectWorld } from '../direct/worldReconnect';
import type { Lobby } from '../lobby';
import { markup, setMarkup } from '../markup';
import { fitCountries } from '../rooms/countryBar';
import { refreshRooms } from '../service/refreshRooms';
import { type LobbyFrame, part } from './lobbyFrame';

/** Gives the fixed buttons of the lobby their work. Answers what lets go of the page. */
export function wireFrame(lobby: Lobby, frame: LobbyFrame): () => void {
  const { container, hosted, account, search, more, firstPage, retry, sources, friendRequests } = frame;
  const { options } = lobby;
  // A button that the markup left out, such as panel-history, is passed over silently.
  const press = (name: string, work: () => void) =>
    container.querySelector(`.${name}`)?.addEventListener('click', work);

  press('deployment-back', () => {
    // First of all the running work loses its token and epoch, so a late answer can't paint or
    // reconnect after the player has left.
    cancelSourceWork(lobby);
    lobby.directProvider?.setVisible(false);
    if (options.onDeployment) options.onDeployment();
    else location.assign(`/play?channel=${matchMedia('(pointer: coarse)').matches ? 'mobile' : 'desktop'}`);
  });
  press('panel-history', () => options.onHistory?.());
  hosted?.addEventListener('click', () => {
    // A saved battle between devices goes on by another way.
    if (hosted.dataset.directAction === 'resume') return;
    closeDialogAround(container);
    options.onHosted?.();
  });
  account?.addEventListener('click', () => void globalThis.OrvaneRiVoPersonal?.accountPanel?.());
  press('system-messages', () => {
    friendRequests.hidden = !friendRequests.hidden;
    part(container, 'system-messages').setAttribute('aria-expanded', String(!friendRequests.hidden));
  });
  // Typing calls for a repaint, not for a refreshRooms.
  search.addEventListener('input', () => lobby.display.direct());
  more.addEventListener('click', () => void refreshRooms(lobby, { advance: true }));
  firstPage.addEventListener('click', () => void refreshRooms(lobby, { reset: true }));
  retry.addEventListener('click', () => void reconnectWorld(lobby));
  sources.addEventListener('click', (event) => void chooseRoomSource(lobby, event));
  // Listens in the capture phase, ahead of the buttons' own handlers: a repaint by one of them
  // could take the target out of its column before it is looked up.
  container.addEventListener('click', (event) => focusColumn(frame, event), true);
  addWishes(frame);
  return followWidth(frame.countryBar);
}

export function closeDialogAround(element: HTMLElement): void {
  element.closest('dialog')?.close();
}

/** On a narrow screen the column in use is the widest. A press on its heading makes them equal again. */
function focusColumn({ container, columns }: LobbyFrame, { target }: Event): void {
  if (!(target instanceof Element) || !container.closest('#gameLobbyDialog')) return;
  const index = [...columns.children].findIndex((column) => column.contains(target));
  // The press was outside the columns, for instance in the top bar; the widths stay.
  if (index < 0) return;
  const isHeading = target.closest('h3') !== null;
  // A press in the second column sets "1"; its heading then removes it, while the third column's
  // heading sets "2".
  if (isHeading && columns.dataset.focus === String(index)) delete columns.dataset.focus;
  else columns.dataset.focus = String(index);
}

/** How many players wish for battles with others; the platform counts them. */
function addWishes({ heading }: LobbyFrame): void {
  const platform = globalThis.OrvaneRiVoPlatform;
  if (!platform) return;
  const wishes = document.createElement('span');
  wishes.className = 'wish-inline';
  setMarkup(
    wishes,
    markup`<button type="button" data-orv-interest>期望</button>期望联网 <b data-orv-wishes>0</b>`,
  );
  heading.append(wishes);
  // Asked for after the append, when the element for the number is already in the heading.
  platform.refreshCounts?.();
}

function followWidth(bar: HTMLElement): () => void {
  const fit = () => fitCountries(bar);
  // The fallback notices only changes of the window, and first fits at the next one; a
  // ResizeObserver also reports once when it starts to observe.
  if (typeof ResizeObserver === 'undefined') {
    window.addEventListener('resize', fit);
    return () => window.removeEventListener('resize', fit);
  }
  const observer = new ResizeObserver(fit);
  observer.observe(bar);
  return () => observer.disconnect();
}
