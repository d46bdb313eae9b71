/*
 * Matches the guests of a newly opened room with the players of a saved battle by their keys,
 * gives them back their old player ids and starts the battle from there. All checks on the guests
 * come before the first change, so their refusal leaves the room waiting.
 */
import type { SaveHeader } from '../../directRoom';
import { matchKey } from '../../roomSettings';
import { verifySeat } from '../resume/seatProof';
import { canAdmit } from './admission';
import { startBattle } from './battleStart';
import { clearInvite, sendNews } from './hostAdmission';
import type { GuestSeat, RoomSession } from './roomTypes';

/** Goes on with a saved battle, once all its players are back on the devices that they had. */
export async function restoreBattle(session: RoomSession, header: SaveHeader): Promise<void> {
  const { roomId, options, ownProof } = session;
  const isReady = () => canAdmit(session) && session.hostSide && session.state === 'waiting';
  if (!isReady() || !roomId || !header?.room) throw new Error('请等待原玩家加入');
  const { room } = header;
  const match = matchKey(room);
  const guests = [...session.guests.values()];
  // The host is the first of the saved roster and has no guest seat: three players need two
  // guests.
  const isWhole = guests.length === room.roster.length - 1;
  if (!isWhole || options.resume?.current() !== match || ownProof?.key !== header.host)
    throw new Error('请由原房主邀请全部原玩家后再续局');

  const players = new Map<string, GuestSeat>();
  for (const seat of guests) {
    const known = room.roster.slice(1).find(({ player }) => isKey(seat, header.keys[player]));
    // The proof must fit the room open now as well as the saved match. No two guests may claim the
    // same player.
    const isProven = known && !players.has(known.player) && (await verifySeat(seat.proof, roomId, match));
    if (!isProven) throw new Error('有玩家不属于原局、已另开一局或无法验证原席位');
    players.set(known.player, seat);
  }
  // Guests may have come or gone while the proofs were checked.
  const now = [...session.guests.values()];
  const isSame = now.length === guests.length && now.every((seat, index) => seat === guests[index]);
  if (!isReady() || session.roomId !== roomId || !isSame) throw new Error('房间已变化，请重试');

  session.voice.stop();
  clearInvite(session);
  // Sends news still held back, while room and ids are those that the guests know.
  sendNews(session);
  session.guests.clear();
  for (const [player, seat] of players) {
    // Map key and seat must agree, since onClosed looks the seat up by its player id.
    seat.player = player;
    session.guests.set(player, seat);
  }
  Object.assign(session, { room, roomId: room.id, localPlayer: room.roster[0].player });
  if (!startBattle(session, 'restore')) throw new Error('恢复失败，请重新建房');
}

function isKey({ proof }: GuestSeat, key: string | undefined): boolean {
  return key !== undefined && proof?.key === key;
}
