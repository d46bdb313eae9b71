import { teamOfSlot } from '../../rules/roomSeats';
import type { LobbyFrame } from '../frame/lobbyFrame';
import type { Lobby } from '../lobby';
import type { JoinRequest } from '../lobbyTypes';
import { icon, type Markup, markup, nameMarkup, setMarkup } from '../markup';
import { act } from '../service/lobbyActions';
import { request } from '../service/lobbyRequest';
import { refreshRooms } from '../service/refreshRooms';

export interface JoinRequests {
  paint(): void;
  dispose(): void;
}

/** ms; a timer for more than that would ring at once. */
const LONGEST = 2 ** 31 - 1;

/** Others who ask to join the player's rooms: he answers them wherever he is. */
export function createJoinRequests(lobby: Lobby, { requests, container, preview }: LobbyFrame): JoinRequests {
  let timers: ReturnType<typeof setTimeout>[] = [];
  const stopTimers = () => {
    for (const timer of timers) clearTimeout(timer);
    timers = [];
  };
  requests.addEventListener('click', (event) => vote(lobby, event));
  return {
    paint() {
      const dialog = [container, preview].map(openDialogAround).find(Boolean);
      if (dialog) bringInto(dialog, requests);
      const asking = lobby.state?.requests ?? [];
      if (!setMarkup(requests, markup`${asking.map(requestMarkup)}`)) return;
      stopTimers();
      timers = asking.map(({ expires_at }, index) => {
        const card = requests.children[index];
        return setTimeout(() => card.remove(), Math.min(expires_at - Date.now() || 0, LONGEST));
      });
    },
    dispose() {
      stopTimers();
      requests.remove();
    },
  };
}

/** What lies behind a modal dialog takes no press. When that closes, they are where they were before. */
function bringInto(dialog: Element, requests: HTMLElement): void {
  const place = requests.parentElement;
  if (!place || dialog.contains(requests)) return;
  dialog.append(requests);
  dialog.addEventListener('close', () => place.append(requests), { once: true });
}

function openDialogAround(element: HTMLElement | null): Element | null {
  return element?.closest('dialog[open]') ?? null;
}

/** It holds its end as well: a card that is gone by then comes back with another one. */
function requestMarkup({ id, room, name, slot, expires_at }: JoinRequest): Markup {
  const button = (title: string, approve: boolean) => markup`
    <button type="button" class="icon-button" data-vote="${id}" data-room="${room}" data-approve="${String(approve)}"
      title="${title}" aria-label="${title}">${icon(approve ? 'check' : 'x')}</button>`;
  return markup`
    <section class="join-request" data-request="${id}" data-end="${expires_at}">
      <p>${nameMarkup(name)}<span>申请加入${teamOfSlot(slot) === 0 ? '左方' : '右方'}</span></p>
      ${[button('同意加入', true), button('拒绝加入', false)]}
    </section>`;
}

function vote(lobby: Lobby, { target }: Event): void {
  const button = target instanceof Element ? target.closest<HTMLElement>('[data-vote]') : null;
  if (!button) return;
  const { vote: id = '', room = '', approve } = button.dataset;
  void act(lobby, async () => {
    const data = { id, approve: approve === 'true' };
    await request(lobby, `/rooms/${encodeURIComponent(room)}/vote`, 'POST', data);
    // During a battle no list of rooms comes that would take it away.
    button.closest('.join-request')?.remove();
    await refreshRooms(lobby);
  });
}
