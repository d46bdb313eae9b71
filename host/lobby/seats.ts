import { isSlot, SEATS, teamOfSlot } from '../../src/rules/roomSeats';
import { Refusal } from '../route';
import type { WorldSeat, WorldServer } from '../world/worldServer';
import { findRoom, type Hall, type Resident, type Room, seatsOf, sitDownAtHome } from './hall';

/** ms between two who come into the same battle. Each of them makes it send the others everything anew. */
const NEWCOMER_PAUSE = 3000;

/** Takes a seat in a room that waits, or in a battle that goes on there. */
export function takeSeat(hall: Hall, world: WorldServer, player: Resident, id: string, slot: unknown): void {
  const room = findRoom(hall, id);
  if (!isSlot(slot)) throw new Refusal(400, '没有这个席位');
  const seats = seatsOf(hall, room);
  if (seats[slot] === player) {
    player.watched = null;
    return;
  }
  if (seats[slot]) throw new Refusal(409, '该席位已有玩家');
  if (room.locked || room.lockedSlots.includes(slot)) throw new Refusal(409, '作战槽已锁定');
  if (room.drill !== null && room !== player.home) throw new Refusal(409, '房主正在演习，请稍后再加入');
  // Two friends who go to each other at once would sit in different rooms, and neither could begin.
  const isVisitedByHost = room !== player.home && hall.residents.get(room.host)?.room === player.home;
  if (isVisitedByHost && !hall.isFought(room)) throw new Refusal(409, '房主已在你的房间');
  if (player.room === room && hall.isFought(room)) throw new Refusal(409, '作战中不能换席位');
  const others = seats.filter((seat) => seat && seat !== player);
  const isHostAway = room !== player.home && !others.some((seat) => seat?.id === room.host);
  if (others.length + Number(isHostAway) >= SEATS) throw new Refusal(409, '房间已满');
  if (hall.isFought(room)) {
    if (hall.now() - room.newcomerAt < NEWCOMER_PAUSE) throw new Refusal(409, '刚有玩家加入战局，请稍后再试');
    room.newcomerAt = hall.now();
  }
  move(hall, world, player, () => Object.assign(player, { room, slot }));
}

export function goHome(hall: Hall, world: WorldServer, player: Resident): void {
  if (player.room === player.home) player.watched = null;
  else move(hall, world, player, () => sitDownAtHome(hall, player));
}

/** Watching and fighting don't go together, so the player gives up a seat among others. */
export function watch(hall: Hall, world: WorldServer, player: Resident, id: string): void {
  const room = findRoom(hall, id);
  if (room === player.room) throw new Refusal(409, '你已在这个房间');
  if (room.drill !== null) throw new Refusal(409, '演习只在房主的设备上进行');
  // Refused before he gives up his seat.
  if (hall.isFought(room)) world.ticket(id, player.id, true);
  goHome(hall, world, player);
  player.watched = room;
}

/** As a battle on the world server knows them. */
export function worldSeats(hall: Hall, room: Room): WorldSeat[] {
  return seatsOf(hall, room).flatMap((seat, slot) =>
    seat ? [{ player: seat.id, team: teamOfSlot(slot), slot, name: seat.name, faction: seat.faction }] : [],
  );
}

function move(hall: Hall, world: WorldServer, player: Resident, sitDown: () => void): void {
  const former = player.room;
  sitDown();
  player.watched = null;
  // Whoever goes to others has given up what he fought alone.
  if (player.room !== player.home) player.home.drill = null;
  for (const room of new Set([former, player.room])) if (hall.isFought(room)) tellBattle(hall, world, room);
}

/** `missing`: who has not come to his seat there. */
export function tellBattle(hall: Hall, world: WorldServer, room: Room, missing?: Resident): void {
  const seats = worldSeats(hall, room).filter(({ player }) => player !== missing?.id);
  if (seats.length > 0) world.changeSeats(room.id, seats);
  else world.close(room.id);
}
