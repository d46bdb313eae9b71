/*
 * Repeats the way back into the world service until the home room is there, the time is up or the
 * player turns elsewhere. reconnectWorld owns the deadline and the countdown, tryUntil asks and
 * pauses in turn, and hasHome judges whether the rooms really came. lobby.reconnectToken marks the
 * running attempt: whoever raises it ends that attempt at its next check.
 */
import type { Lobby } from '../lobby';
import { refreshRooms } from '../service/refreshRooms';
import { isInSight } from './directVisibility';
import { askWorld } from './refreshSource';

const DURATION = 10_000;
const COUNTDOWN = 250;
const LONGEST_TRY = 2000;
const PAUSE = 350;

/** Tries for ten seconds to bring the player back into his room of the lobby service. */
export async function reconnectWorld(lobby: Lobby): Promise<void> {
  // A deadline other than 0 means that an attempt runs, so a second press does nothing.
  if (lobby.reconnectUntil || !lobby.worldSelected) return;
  const { clock } = lobby.surroundings;
  lobby.reconnectToken += 1;
  const token = lobby.reconnectToken;
  const deadline = clock.now() + DURATION;
  lobby.reconnectUntil = deadline;
  // A home room that is missing may be asked for at once.
  lobby.repairAfter = 0;
  const current = () => lobby.reconnectToken === token && isInSight(lobby) && lobby.worldSelected;
  const countdown = clock.every(COUNTDOWN, () => {
    if (current()) lobby.display.direct();
  });
  lobby.display.direct();
  try {
    await tryUntil(lobby, deadline, current);
  } finally {
    countdown.stop();
    // After a cancel a newer attempt may have set its own deadline; without this check the old one
    // would wipe it.
    if (lobby.reconnectToken === token) {
      lobby.reconnectUntil = 0;
      if (current()) lobby.display.direct();
    }
  }
}

async function tryUntil(lobby: Lobby, deadline: number, current: () => boolean): Promise<void> {
  const { clock } = lobby.surroundings;
  const left = () => deadline - clock.now();
  let outcome: unknown = null;
  while (current() && left() > 0) {
    // With 600 ms left the question gets 600, with 9000 it gets 2000.
    outcome = await askWorld(lobby, current, 'world', Math.min(left(), LONGEST_TRY), true).catch(
      () => 'offline',
    );
    if (!current() || outcome === 'loading') return;
    if (outcome === 'online' && (await hasHome(lobby, left(), current))) return;
    await new Promise<void>((resolve) => void clock.after(Math.max(0, Math.min(left(), PAUSE)), resolve));
  }
  // Reached when time ran out. A last answer of "online" without a home room still counts as
  // 'failed'.
  if (!current()) return;
  lobby.worldConnection = outcome === 'closed' ? 'closed' : 'failed';
  lobby.display.direct();
}

async function hasHome(lobby: Lobby, left: number, current: () => boolean): Promise<boolean> {
  // The question before may have used up the time: −30 left gives 1 ms, 700 gives 700, 5000 gives
  // 2000.
  const timeout = Math.max(1, Math.min(left, LONGEST_TRY));
  const options = { reset: true, strict: true, current, timeout };
  return (await refreshRooms(lobby, options).catch(() => false)) === true;
}

/** The whole seconds that are left of the attempt. */
export function secondsLeft({ reconnectUntil, surroundings }: Lobby): number {
  // Rounded up, so 9200 ms show as 10 and the last 200 as 1; a cleared deadline gives 0.
  return Math.max(0, Math.ceil((reconnectUntil - surroundings.clock.now()) / 1000));
}
