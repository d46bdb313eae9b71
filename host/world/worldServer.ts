import { randomInt } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import type { CreateBattle } from '../../src/direct/authority/battleSession';
import { ROOM_FACTIONS } from '../../src/direct/roomSettings';
import type { FactionId, RosterMember, Team } from '../../src/records/battleTypes';
import { Refusal } from '../route';
import { type AccessTicket, openTicketOffice } from './tickets';
import { ABSENCE, type NextBattle, startWorldBattle, type WorldBattle } from './worldBattle';
import { openBattleSockets } from './worldSockets';

export interface WorldSeat extends Omit<RosterMember, 'faction'> {
  player: string;
  team: Team;
  name: string;
  faction: FactionId | 'random';
}

export interface WorldRoom {
  id: string;
  /** As the host of the room has chosen them; what is missing has its usual value. */
  settings?: object;
  /** One to six; a side without any is the computer's. */
  seats: readonly WorldSeat[];
  /** A player has not come to his seat in the battle. */
  missed?(player: string): void;
}

/** Who is waited for before the same players fight once more. */
export interface Waiting {
  pending: true;
  players: number;
  ready: number;
}

/** Runs the battles of rooms. Rooms themselves, and who may sit in them, are the lobby's. */
export interface WorldServer {
  /** Begins a battle in a room. Whoever still looks at its last one comes along. */
  start(room: WorldRoom): void;
  /** Lets a player into the room's battle: to his seat, or with `spectator` to watch. */
  ticket(room: string, player: string, spectator?: boolean): AccessTicket;
  /**
   * The player wants to fight once more. When all want to who are still there, the next battle begins with `seats`, and
   * everybody gets a ticket.
   */
  rematch(room: string, player: string, seats: readonly WorldSeat[]): AccessTicket | Waiting;
  /** Players come into a running battle, or give their seats up. */
  changeSeats(room: string, seats: readonly WorldSeat[]): void;
  isFought(room: string): boolean;
  /** ms since a player had a line to the room's battle, or got his seat there; infinite for whoever had neither. */
  absence(room: string, player: string): number;
  /**
   * Ends the battles that somebody has left for good and to which nobody else will come back: their rooms are needed.
   * Whoever comes later still sees how they ended.
   */
  endDeserted(isGone: (player: string) => boolean): void;
  close(room: string): void;
  /** Takes over a request for a battle's socket. */
  connect(request: IncomingMessage, socket: Duplex, head: Buffer): void;
  dispose(): void;
}

interface Entry {
  room: WorldRoom;
  battle: WorldBattle;
  /** Player → when he last said that he wants to fight once more. */
  again: Map<string, number>;
}

/** ms after which a battle without a page ends. Until then it stands still: its players may all be at dinner. */
const ABANDONED = 60 * 60_000;
const TIDYING = 60_000;
/** Pages ask every 1.8 seconds while their players want it. */
const WANTED = 5000;
const MOST_SEED = 2 ** 31 - 1;

/** `create`: another way to run the sessions, for tests that are in a hurry. */
export function createWorldServer(create?: CreateBattle): WorldServer {
  const entries = new Map<string, Entry>();
  const office = openTicketOffice();
  const sockets = openBattleSockets((token) => {
    const admission = office.redeem(token);
    const entry = admission && entries.get(admission.room);
    if (!entry) return null;
    const { battle } = entry;
    const { player, spectator } = admission;
    // He may have taken a seat since he got his ticket, or given it up.
    const isWelcome = spectator ? battle.mayWatch(player) : hasSeat(battle, player);
    return isWelcome ? (socket) => battle.enter(admission, socket) : null;
  });
  const tidying = setInterval(() => {
    for (const [id, { battle }] of entries) if (battle.idleTime() > ABANDONED) close(id);
  }, TIDYING);
  tidying.unref();

  const close = (id: string, next?: NextBattle) => {
    const entry = entries.get(id);
    entries.delete(id);
    entry?.battle.close(next);
  };
  const start = (room: WorldRoom, asking: ReadonlySet<string> = new Set()) => {
    close(room.id, { seats: new Set(room.seats.map((seat) => seat.player)), asking });
    const battle = startWorldBattle({
      room: room.id,
      seed: randomInt(1, MOST_SEED),
      settings: room.settings ?? {},
      seats: room.seats.map(withFaction),
      missed: (player) => room.missed?.(player),
      create,
    });
    entries.set(room.id, { room, battle, again: new Map() });
  };
  const ticket = (id: string, player: string, spectator = false) => {
    const { battle } = find(entries, id);
    if (!spectator && !hasSeat(battle, player)) throw new Refusal(403, '你不在这场战局中');
    if (spectator && !battle.mayWatch(player)) throw new Refusal(409, '你参加了这场战局，结束后才能观战');
    return office.issue({ room: id, player, spectator });
  };
  return {
    start: (room) => start(room),
    ticket,
    rematch(id, player, seats) {
      const { room, battle, again } = find(entries, id);
      if (!hasSeat(battle, player)) throw new Refusal(403, '你不在这场战局中');
      // The others were quicker.
      if (!battle.isOver()) return ticket(id, player);
      // Nobody waits for somebody who has left, or doesn't see that he is asked.
      const asked = seats.filter(
        (seat) => hasSeat(battle, seat.player) && battle.absence(seat.player) <= ABSENCE,
      );
      const isAsked = asked.some((seat) => seat.player === player);
      if (!isAsked || asked.length < 2) throw new Refusal(409, '有玩家已离开这一局，请返回房间重新开战');
      const now = performance.now();
      again.set(player, now);
      const ready = asked.filter(
        (seat) => now - (again.get(seat.player) ?? Number.NEGATIVE_INFINITY) < WANTED,
      );
      if (ready.length < asked.length) return { pending: true, players: asked.length, ready: ready.length };
      start({ ...room, seats }, new Set(again.keys()));
      return ticket(id, player);
    },
    changeSeats(id, seats) {
      const entry = find(entries, id);
      entry.room = { ...entry.room, seats };
      entry.battle.changeSeats(seats.map((seat) => knownFaction(entry.battle, seat)));
    },
    isFought(id) {
      const entry = entries.get(id);
      return entry !== undefined && !entry.battle.isOver();
    },
    absence: (id, player) => entries.get(id)?.battle.absence(player) ?? Number.POSITIVE_INFINITY,
    endDeserted(isGone) {
      for (const [id, { battle }] of entries) {
        try {
          battle.endDeserted(isGone);
        } catch (error) {
          // A fault has stopped it before. It must not hold up whoever asks the lobby for something.
          console.error(error);
          close(id);
        }
      }
    },
    close: (id) => close(id),
    connect: sockets.connect,
    dispose() {
      clearInterval(tidying);
      for (const id of [...entries.keys()]) close(id);
      sockets.close();
    },
  };
}

function find(entries: ReadonlyMap<string, Entry>, id: string): Entry {
  const entry = entries.get(id);
  if (!entry) throw new Refusal(409, '这场战局已不在服务器上');
  return entry;
}

function hasSeat({ seats }: WorldBattle, player: string): boolean {
  return seats.some((seat) => seat.player === player);
}

function withFaction(seat: WorldSeat): RosterMember {
  const { faction } = seat;
  return {
    ...seat,
    faction: faction === 'random' ? ROOM_FACTIONS[randomInt(ROOM_FACTIONS.length)].id : faction,
  };
}

/** Whoever fights already keeps the faction that he has drawn. */
function knownFaction({ seats }: WorldBattle, seat: WorldSeat): RosterMember {
  const now = seats.find(({ player }) => player === seat.player);
  return now ? { ...seat, faction: now.faction } : withFaction(seat);
}
