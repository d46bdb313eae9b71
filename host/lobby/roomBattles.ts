import { randomInt } from 'node:crypto';
import { ROOM_FACTIONS } from '../../src/direct/roomSettings';
import { teamOfSlot } from '../../src/rules/roomSeats';
import { Refusal } from '../route';
import type { WorldServer } from '../world/worldServer';
import { findRoom, type Hall, type Resident, type Room } from './hall';
import { goHome, tellBattle, worldSeats } from './seats';

const MOST_SEED = 2 ** 31 - 1;

/** Begins a battle: with others on the world server, alone on the page of its player. Answers what lets him in. */
export function startRoom(hall: Hall, world: WorldServer, player: Resident, id: string): object {
  const room = ownRoom(hall, player, id);
  if (player.room !== room) throw new Refusal(409, '请先回到自己的房间');
  if (hall.isFought(room)) throw new Refusal(409, '联机作战正在进行，请先返回战局');
  const seats = worldSeats(hall, room);
  if (seats.length === 1) {
    room.drill = randomInt(1, MOST_SEED);
    return drillAccess(player, room, room.drill);
  }
  room.drill = null;
  const missed = (id: string) => {
    const resident = hall.residents.get(id);
    if (resident?.room !== room) return;
    // A host keeps his seat in the room, and may still come.
    if (room === resident.home) tellBattle(hall, world, room, resident);
    else goHome(hall, world, resident);
  };
  world.start({ id: room.id, settings: room.settings, seats, missed });
  return world.ticket(room.id, player.id);
}

/** The way back into a battle that the player takes part in. */
export function enterBattle(hall: Hall, world: WorldServer, player: Resident, id: string): object {
  const room = findRoom(hall, id);
  if (room === player.home && room.drill !== null) return drillAccess(player, room, room.drill);
  if (room === player.home && room === player.room && hall.isFought(room)) tellBattle(hall, world, room);
  return world.ticket(id, player.id);
}

export function watchBattle(hall: Hall, world: WorldServer, player: Resident, id: string): object {
  if (findRoom(hall, id).drill !== null) throw new Refusal(409, '演习只在房主的设备上进行');
  return world.ticket(id, player.id, true);
}

/** Once more with whoever sits in the room by now. */
export function fightAgain(hall: Hall, world: WorldServer, player: Resident, id: string): object {
  return world.rematch(id, player.id, worldSeats(hall, findRoom(hall, id)));
}

/** With a seed only that drill is meant. */
export function closeDrill(hall: Hall, player: Resident, id: string, seed?: unknown): void {
  const room = ownRoom(hall, player, id);
  if (seed === undefined || seed === room.drill) room.drill = null;
}

/** Only its host changes a room. */
export function ownRoom(hall: Hall, player: Resident, id: string): Room {
  const room = findRoom(hall, id);
  if (room !== player.home) throw new Refusal(403, '只有房主可以这样做');
  return room;
}

function drillAccess(player: Resident, room: Room, seed: number): object {
  const { id, name, faction } = player;
  return {
    local: true,
    room: room.id,
    seed,
    team: teamOfSlot(player.slot),
    player: id,
    name,
    // The way back must lead to the same battle.
    faction: faction === 'random' ? ROOM_FACTIONS[seed % ROOM_FACTIONS.length].id : faction,
    settings: room.settings,
  };
}
