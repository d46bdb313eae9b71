/*
 * Keeps an invitation to the player's room on offer and withdraws the announcement when it may no
 * longer stand. Control enters through advertise, which raises provider.generation and runs
 * offerRoom: that opens a room or reuses the present one, takes an invitation from it, tells
 * nearby devices unless the room is for the world, and starts the renewal timer. The shared
 * provider carries the results from step to step. Since these steps wait for others, they compare
 * the session or the generation afterwards, and an outdated round leaves the work to a later one.
 */
import { failureWords } from '../failureWords';
import type { DirectRoomHandle } from '../room/roomTypes';
import {
  canAct,
  canInvite,
  type DiscoveredRoom,
  dropRoom,
  notify,
  type Provider,
  statusOf,
} from './providerState';

/** ms after which an invitation is replaced: it lasts little longer. */
const RENEWAL = 90_000;

/** Opens the player's room, invites into its next seat, and lets others know of it. */
export async function advertise(provider: Provider): Promise<void> {
  const { timers, nearby, world } = provider;
  // Taken before anything else: at its end it looks whether another call has come meanwhile.
  const generation = ++provider.generation;
  timers.stop('renewal');
  if (!canAct(provider) || (!world && !nearby.available) || !hasRoomToOffer(provider)) {
    void stopAdvertising(provider);
    notify(provider);
    return;
  }
  // Another round or an exclusive action is under way. The generation raised above tells a running
  // round that it is outdated, and mustGoOn then decides whether to start again.
  if (provider.busy) return;

  provider.busy = true;
  provider.message = '';
  notify(provider);
  const isCurrent = () => provider.generation === generation && canAct(provider);
  let hasFailed = false;
  try {
    await offerRoom(provider, isCurrent);
  } catch (error) {
    if (provider.generation === generation) {
      hasFailed = true;
      provider.message = failureWords(error);
      void stopAdvertising(provider);
    }
  }
  provider.busy = false;
  // The right to act may have been lost during the wait, or a newer call may have come, so
  // whatever this round announced is taken back.
  if (!isCurrent()) void stopAdvertising(provider);
  notify(provider);
  if (canAct(provider) && mustGoOn(provider, generation, hasFailed)) void advertise(provider);
}

function hasRoomToOffer(provider: Provider): boolean {
  const { state, canInvite } = statusOf(provider);
  if (state === 'loading' || state === 'battle' || state === 'authenticating') return false;
  return !(state === 'connecting' && provider.session) && !(state === 'waiting' && !canInvite);
}

/**
 * Decides on a further round. If no other call came, the room must still need an invitation and
 * have none, and a failure ends it, as it would otherwise repeat at once. If a call did come, busy
 * turned it away, so it is made up for here when there is an invitation, when one is needed, or
 * when the state is one of the three listed.
 */
function mustGoOn(provider: Provider, generation: number, hasFailed: boolean): boolean {
  const { invitation } = provider;
  const { needsInvite, state } = statusOf(provider);
  if (provider.generation === generation) return !hasFailed && needsInvite === true && !invitation;
  return Boolean(invitation) || needsInvite === true || ['idle', 'closed', 'inviting'].includes(state);
}

async function offerRoom(provider: Provider, isCurrent: () => boolean): Promise<void> {
  const { options, nearby, world, client } = provider;
  if (options.occupied()) {
    if (provider.session && !client.active) dropRoom(provider);
    // The room of an active battle is let go without being dropped.
    provider.session = provider.invitation = null;
    if (!world) await nearby.request('start', { offer: null, summary: null });
    return;
  }
  const offer = await currentOffer(provider);
  if (offer === null) return;
  // Stored even if the round is outdated by now: the next one gets it back from currentOffer and
  // need not ask the room for another.
  provider.invitation = offer;
  if (!isCurrent()) return;
  if (!world && !(await tellNearby(provider, offer, isCurrent))) return;
  scheduleRenewal(provider);
}

/** Answers nothing when the room was dropped meanwhile. */
async function currentOffer(provider: Provider): Promise<string | null> {
  const { session, invitation } = provider;
  const state = session?.status().state;
  if (!session || state === 'idle' || state === 'closed') return openRoom(provider);
  if (invitation) return invitation;
  const offer = await session.inviteNext();
  // During the wait the room may have been dropped or replaced, and its offer would then lead
  // nowhere.
  return provider.session === session ? offer : null;
}

async function openRoom(provider: Provider): Promise<string | null> {
  const { options } = provider;
  dropRoom(provider);
  const hosted = { profile: options.profile(), settings: options.settings() };
  // Lets tellNearby announce the same profile and settings that the room was opened with, even if
  // the options answer differently later.
  provider.hosted = hosted;
  const session = createRoom(provider);
  const offer = await session.host(hosted.profile, hosted.settings);
  return provider.session === session ? offer : null;
}

/** Links between devices nearby need no servers to find their way. */
export function createRoom(provider: Provider): DirectRoomHandle {
  const { client, options, world } = provider;
  const { iceServers = [], allowRelay } = options.owner.info();
  const session = client.create({ iceServers: world ? iceServers : [], allowRelay: allowRelay === true });
  provider.session = session;
  return session;
}

async function tellNearby(provider: Provider, offer: string, isCurrent: () => boolean): Promise<boolean> {
  const { hosted, nearby, options } = provider;
  const { profile, settings } = hosted ?? { profile: options.profile(), settings: options.settings() };
  const positions = positionsOf(provider);
  // Set before the request goes out. onChange compares the seats with this text, so a change
  // during the wait still counts as one that others haven't heard of.
  provider.positions = JSON.stringify(positions);
  const { name, faction, warning } = profile;
  const summary = { positions, profile: { name, faction, warning: warning === true }, settings };
  const { descriptor } = await nearby.request('start', { offer, summary });
  if (!isCurrent()) return false;
  provider.descriptor = (descriptor as DiscoveredRoom | undefined) ?? null;
  return true;
}

/** Who sits where, for those who look at the room from outside. */
export function positionsOf(provider: Provider): Record<string, string> {
  // Slot 3 gives the key r3, with a JSON text of name, faction and warning as its value. Without a
  // room the record is empty.
  const roster = statusOf(provider).room?.roster ?? [];
  return Object.fromEntries(
    roster.map(({ slot, name, faction, warning }) => [
      `r${slot}`,
      JSON.stringify([name, faction, warning === true]),
    ]),
  );
}

function scheduleRenewal(provider: Provider): void {
  const { timers } = provider;
  timers.stop('renewal');
  if (!canAct(provider) || !canInvite(provider)) return;
  timers.start('renewal', RENEWAL, () => {
    if (!canAct(provider)) return;
    if (provider.session) provider.session.clearInvite();
    else provider.client.leaveBattle();
    // Left in place, the old invitation would be handed out again by currentOffer.
    provider.invitation = null;
    void advertise(provider);
  });
}

/**
 * The timer, the found rooms and the descriptor are cleared before the first wait, so callers that
 * don't await this can count on it. The player's room and its invitation stay. A failing request
 * is swallowed, so those callers leave no unhandled rejection either.
 */
export async function stopAdvertising(provider: Provider): Promise<void> {
  const { timers, rooms, nearby } = provider;
  timers.stop('renewal');
  rooms.clear();
  provider.descriptor = null;
  if (!nearby.available) return;
  try {
    await nearby.request('stop');
  } catch {
    // It forgets rooms by itself.
  }
}
