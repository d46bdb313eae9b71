import { failureWords } from '../../direct/client/failureWords';
import { roomMode } from '../../page/roomMode';
import { fieldsOf, listOf } from '../../rules/outsideRecord';
import { showingWorld } from '../direct/directVisibility';
import type { Lobby } from '../lobby';
import type { DirectCard } from '../lobbyTypes';
import { show } from '../notice';
import { cardRooms } from '../outside/cardRoom';
import { idOf } from '../outside/members';
import { request } from '../service/lobbyRequest';
import { confirmedPeer } from './confirmedPeer';

const PAIRING_ANSWER_MS = 10_000;
/** ms for which one invitation is offered; the service forgets it soon after. */
const OFFERED = 54_000;
const MOST_ROOMS = 64;
const PREFIX = 'world-';

/**
 * One turn of offering the player's device to everybody and looking for others. In a room of the world every lobby does
 * so every few seconds.
 */
export async function listPlayers(lobby: Lobby): Promise<void> {
  if (lobby.listingBusy || lobby.joining) return;
  if (!showingWorld(lobby)) {
    withdraw(lobby);
    return;
  }
  lobby.listingBusy = true;
  const generation = lobby.sourceGeneration;
  const counts = () => lobby.sourceGeneration === generation && showingWorld(lobby);
  try {
    if (await advertise(lobby, counts)) await findOthers(lobby, counts);
  } catch (failure) {
    withdraw(lobby);
    if (showingWorld(lobby)) show(lobby, failureWords(failure));
  } finally {
    lobby.listingBusy = false;
  }
}

/** Keeps the player's invitation up to date, and lets in whoever has answered it. False: nobody wants it any more. */
async function advertise(lobby: Lobby, counts: () => boolean): Promise<boolean> {
  const { clock } = lobby.surroundings;
  const offer = currentOffer(lobby);
  const own = fieldsOf(lobby.directState.ownRoom);
  const seats = seatsText(own.roster);
  const { advert } = lobby;
  if (advert && (advert.offer !== offer || advert.seats !== seats || clock.now() > advert.until))
    withdraw(lobby);
  if (offer && !lobby.advert && lobby.directOwn?.hostSide !== false) {
    const { roster, settings } = own;
    const { code } = fieldsOf(
      await pairRequest(lobby, { action: 'open', offer, listed: true, roster, settings }),
    );
    if (!counts()) {
      closeCode(lobby, idOf(code));
      return false;
    }
    lobby.advert = { code: idOf(code), offer, seats, until: clock.now() + OFFERED };
  }
  if (lobby.advert) await acceptGuest(lobby, lobby.advert);
  return true;
}

async function acceptGuest(lobby: Lobby, advert: NonNullable<Lobby['advert']>): Promise<void> {
  const { answer, approved } = fieldsOf(await pairRequest(lobby, { action: 'poll', code: advert.code }));
  if (typeof answer !== 'string' || lobby.advert !== advert || !showingWorld(lobby)) return;
  await lobby.directProvider?.acceptCode(advert.offer, answer);
  confirmedPeer(lobby, approved);
  withdraw(lobby);
}

async function findOthers(lobby: Lobby, counts: () => boolean): Promise<void> {
  const { rooms } = fieldsOf(await pairRequest(lobby, { action: 'list' }));
  if (!counts()) return;
  lobby.publicRooms = publicCards(rooms);
  lobby.display.direct();
}

/** What hosts have written into their invitations is shown to everybody, so nothing is kept as it came. */
export function publicCards(rooms: unknown): DirectCard[] {
  const known = listOf(rooms).flatMap((room) => {
    const code = idOf(fieldsOf(room).code);
    return code ? { ...fieldsOf(room), id: PREFIX + code, state: 'waiting', hostSide: false } : [];
  });
  return cardRooms(known, MOST_ROOMS);
}

/** The code of a public invitation by the id of its card. Devices nearby choose their ids themselves. */
export function publicCode(card: string): string | null {
  const isPublic = roomMode() === 'world' && card.startsWith(PREFIX);
  return isPublic ? card.slice(PREFIX.length) : null;
}

/** Into the room of a public invitation. */
export async function joinPublic(lobby: Lobby, code: string, slot?: number): Promise<void> {
  lobby.joining = true;
  withdraw(lobby);
  try {
    const { offer, approved } = fieldsOf(await pairRequest(lobby, { action: 'join', code }));
    const send = (answer: string) => pairRequest(lobby, { action: 'answer', code, answer });
    await lobby.directProvider?.joinCode?.(textIn(offer), send, slot);
    confirmedPeer(lobby, approved);
  } finally {
    lobby.joining = false;
  }
}

/** Takes the player's invitation back. */
export function withdraw(lobby: Lobby): void {
  const { advert } = lobby;
  lobby.advert = null;
  if (advert) closeCode(lobby, advert.code);
}

export function closeCode(lobby: Lobby, code: string): void {
  // The service forgets it by itself.
  pairRequest(lobby, { action: 'close', code }).catch(() => {});
}

export function pairRequest(lobby: Lobby, data: object, timeout = PAIRING_ANSWER_MS): Promise<unknown> {
  return request(lobby, '/pair', 'POST', data, timeout);
}

function currentOffer({ directProvider }: Lobby): string | null {
  try {
    return directProvider?.invitation() ?? null;
  } catch {
    // The room isn't ready yet, or has no seat left.
    return null;
  }
}

function seatsText(roster: unknown): string {
  return Array.isArray(roster)
    ? JSON.stringify(roster.map(fieldsOf).map(({ player, slot }) => [player, slot]))
    : '';
}

export function textIn(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
