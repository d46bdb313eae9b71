/*
 * Applies what the search for nearby devices reports to the provider. A list of rooms replaces the
 * provider's map of found rooms, an answer goes to the player's open session, and an error becomes
 * the message for the player. Subscribers are notified once the provider has been changed.
 */
import { fieldsOf, listOf } from '../../../rules/outsideRecord';
import { teamOfSlot } from '../../../rules/roomSeats';
import { failureWords } from '../failureWords';
import { isSameBuild } from '../invitation/fields';
import { stopAdvertising } from './advertising';
import type { NearbyAnswer } from './nearbyBridge';
import {
  canAct,
  canInvite,
  type DiscoveredRoom,
  dropRoom,
  notify,
  type Provider,
  statusOf,
} from './providerState';

const MOST_ROOMS = 32;
const LONGEST_NAME = 40;

/** What the search for devices nearby has to say. */
export function hearNearby(provider: Provider, event: NearbyAnswer): void {
  if (provider.disposed || provider.world) return;
  if (event.type === 'rooms' && canAct(provider)) findRooms(provider, event.rooms);
  else if (event.type === 'answer') void letIn(provider, event.answer);
  else if (event.type === 'error') {
    const { error } = event;
    provider.message =
      typeof error === 'string' && error ? failureWords(error) : '附近发现不可用，可使用扫码加入';
    notify(provider);
  }
}

function findRooms(provider: Provider, found: unknown): void {
  const { rooms, rules, descriptor } = provider;
  // Either id may be undefined here. That excludes nothing, since the filter lets only string ids
  // through.
  const own = [descriptor?.id, statusOf(provider).room?.id];
  const others = listOf(found)
    .map(fieldsOf)
    .filter(
      ({ id, rules: build }) => typeof id === 'string' && !own.includes(id) && isSameBuild(build, rules),
    );
  rooms.clear();
  // The limit comes after the filter, so the player's own room and other builds take up none of
  // the 32 places.
  for (const room of others.slice(0, MOST_ROOMS) as DiscoveredRoom[]) {
    const roster = rosterOf(room.positions);
    rooms.set(room.id, roster.length > 0 ? { ...room, roster } : room);
  }
  notify(provider);
}

/**
 * Seats come as the fields r0 to r5, each the JSON text of a list. With r3 as '["Ann","red",true]'
 * the result has Ann in slot 3 with a warning. An unreadable seat yields an empty list, which
 * flatMap drops, so slot can differ from the place in the result.
 */
function rosterOf(positions: unknown): object[] {
  const told = fieldsOf(positions);
  return [0, 1, 2, 3, 4, 5].flatMap((slot) => {
    const [name, faction, warning] = listIn(told[`r${slot}`]);
    if (typeof name !== 'string' || typeof faction !== 'string') return [];
    const team = teamOfSlot(slot);
    return { name: name.slice(0, LONGEST_NAME), faction, warning: warning === true, slot, team };
  });
}

function listIn(text: unknown): unknown[] {
  try {
    return typeof text === 'string' ? listOf(JSON.parse(text)) : [];
  } catch {
    return [];
  }
}

/** Somebody has answered the player's invitation. */
async function letIn(provider: Provider, answer: unknown): Promise<void> {
  const { session, invitation, options, timers } = provider;
  if (!session || !invitation || !canInvite(provider) || !canAct(provider)) return;
  if (options.occupied()) {
    dropRoom(provider);
    void stopAdvertising(provider);
    provider.message = '已加入世界房间，直连入场已停止';
    notify(provider);
    return;
  }
  // Stopped before the wait, so that it can't go off while the answer is being accepted.
  timers.stop('renewal');
  try {
    await session.accept(answer as string);
  } catch (error) {
    provider.message = failureWords(error);
    notify(provider);
  }
}
