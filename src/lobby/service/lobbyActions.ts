import { reasonOf } from '../../rules/reasonOf';
import type { Lobby } from '../lobby';
import { show } from '../notice';
import { readState } from '../outside/readState';
import { request } from './lobbyRequest';
import { render } from './render';

/** Runs one action of the player at a time: what he presses meanwhile is dropped. */
export async function act(lobby: Lobby, action: () => unknown): Promise<void> {
  if (lobby.busy) return;
  lobby.busy = true;
  lobby.refreshEpoch += 1;
  // A list that is on its way is out of date, and the action must not wait for it either.
  lobby.loading = null;
  show(lobby, '');
  try {
    await action();
  } catch (failure) {
    lobby.selection.clear();
    takeBack(lobby, failure);
  } finally {
    lobby.busy = false;
    if (lobby.seatPending && !lobby.seatRunning) void drainSeat(lobby);
  }
}

/** Brings the player to the seats that he has asked for. Of those that wait only the latest counts. */
export async function drainSeat(lobby: Lobby): Promise<void> {
  if (lobby.seatRunning || lobby.busy || lobby.disposed) return;
  lobby.seatRunning = true;
  try {
    await act(lobby, async () => {
      while (lobby.seatPending && !lobby.disposed) await takeSeat(lobby);
    });
  } finally {
    lobby.seatRunning = false;
    if (lobby.seatPending) void drainSeat(lobby);
  }
}

async function takeSeat(lobby: Lobby): Promise<void> {
  const place = lobby.seatPending;
  if (!place) return;
  lobby.seatPending = null;
  const forget = () => {
    if (lobby.seatIntent === place) lobby.seatIntent = null;
  };
  try {
    const { room, slot } = place;
    const answer = await request(lobby, `/rooms/${encodeURIComponent(room)}/join`, 'POST', { slot });
    forget();
    lobby.selection.clear();
    render(lobby, readState(answer));
  } catch (failure) {
    forget();
    takeBack(lobby, failure);
  }
}

/** Nothing of what the player expected has happened. */
function takeBack(lobby: Lobby, failure: unknown): void {
  if (lobby.confirmedState) render(lobby, lobby.confirmedState);
  show(lobby, reasonOf(failure));
}
