import type { WebSocket } from 'ws';
import { OrvaneRiVoDesignModel } from '../../src/battle/battleModel';
import { type CreateBattle, createBattle } from '../../src/direct/authority/battleSession';
import type { BattleSession, SessionContext } from '../../src/direct/authority/session';
import { normalizeSettings } from '../../src/direct/roomSettings';
import { BATTLE_CLOSED, LEFT_FOR_GOOD, NEXT_BATTLE, REPLACED } from '../../src/network/closeCodes';
import type { BattlePacket } from '../../src/network/wire/battlePackets';
import type { RosterMember } from '../../src/records/battleTypes';
import { guard, hear } from '../socketLines';
import { awaitPlayers } from './awaitedPlayers';
import { type CommandDesk, openCommandDesk } from './commandDesk';
import { openLine, type SeatLine } from './seatLine';
import type { Admission } from './tickets';

/** A battle of this server with the pages that take part in it or watch it. */
export interface WorldBattle {
  readonly seats: readonly RosterMember[];
  /** Not whoever fights or has fought: he would see both sides, and could go back to his seat. */
  mayWatch(player: string): boolean;
  /** Also after the end: whoever comes back late still sees how it ended. */
  enter(admission: Admission, socket: WebSocket): void;
  /** Players come late, or give their seats up. */
  changeSeats(seats: readonly RosterMember[]): void;
  /** Whoever has left it for good surrenders once all others have too, or are gone. */
  endDeserted(isGone: (player: string) => boolean): void;
  isOver(): boolean;
  /** ms since there was a page here. */
  idleTime(): number;
  /** ms since a player had a line here, or got his seat; infinite for whoever had neither. */
  absence(player: string): number;
  /** Sends everybody away: to the next battle of the room whoever watches or has a seat there. */
  close(next?: NextBattle): void;
}

export interface NextBattle {
  seats: ReadonlySet<string>;
  /** They have asked for it, and leave by themselves with the ticket that they get. */
  asking: ReadonlySet<string>;
}

export interface BattlePlan {
  room: string;
  seed: number;
  settings: unknown;
  seats: readonly RosterMember[];
  /** A player has not come to his seat. Half of a teammate's army may wait for him there. */
  missed(player: string): void;
  /** Another way to run the session, for tests that are in a hurry. */
  create?: CreateBattle;
}

/** With this release players choose the first targets of their regiments. */
const VERSION = 'v220-room-voice';
const REGION = '本机';
/** ms that the first player waits at most for the others before time begins to count. */
const GATHERING = 8000;
/** ms without a word after which a page is gone; while it is there it says something every other second. */
const SILENCE = 15_000;
/** ms without a line after which nobody waits for a player any more. A page that loads anew is back sooner. */
export const ABSENCE = 10_000;
/** ms in which a page that asks for the next battle has got its ticket. */
const NEXT_TICKET = 5000;

export function startWorldBattle(plan: BattlePlan): WorldBattle {
  const { room, seed, create = createBattle } = plan;
  const lines = new Map<string, SeatLine>();
  const watching = new Set<string>();
  /** All who have had a seat. */
  const fighters = new Set(plan.seats.map(({ player }) => player));
  /** Who has left it for good, the first one first. */
  const leavers = new Set<string>();
  let { seats } = plan;
  let startedAt: number | null = null;
  let emptySince = performance.now();
  /** When players lost their last line, or got their seats. */
  const awaySince = new Map(seats.map(({ player }) => [player, emptySince]));

  const isSeated = (player: string) => seats.some((seat) => seat.player === player);
  const absence = (player: string) =>
    lines.has(player) ? 0 : performance.now() - (awaySince.get(player) ?? Number.NEGATIVE_INFINITY);
  const send = (player: string, packet: BattlePacket) => {
    // The desk confirms commands by the page's own numbers.
    if (packet.type !== 'battle.ack') lines.get(player)?.send(packet);
  };
  const context: SessionContext = {
    roomId: room,
    members: seats.map(({ player }) => player),
    metadata: { version: VERSION, seed, settings: normalizeSettings(plan.settings), roster: seats },
    players: () => [...lines.keys()],
    sendTo: send,
    broadcast(packet) {
      for (const player of [...lines.keys()]) send(player, packet);
    },
    isBehind: (player) => lines.get(player)?.isBehind() ?? false,
    isAway: (player) => absence(player) > ABSENCE,
  };
  const battle: BattleSession = create(OrvaneRiVoDesignModel, context, {
    now: () => (startedAt === null ? 0 : performance.now() - startedAt),
    framesFollowSnapshot: true,
  });
  const desk = openCommandDesk(battle);

  const begin = () => {
    startedAt ??= performance.now();
  };
  const gathering = setTimeout(begin, GATHERING);
  const awaited = awaitPlayers((player) => {
    if (!battle.getResult()) plan.missed(player);
  });
  awaited.expect(context.members);

  return {
    get seats() {
      return seats;
    },
    mayWatch: (player) => battle.getResult() !== null || !fighters.has(player),
    enter({ player, spectator }, socket) {
      const line = openLine(socket);
      lines.get(player)?.close(REPLACED, 'Replaced');
      lines.set(player, line);
      if (spectator) watching.add(player);
      else watching.delete(player);
      awaited.arrived(player);
      leavers.delete(player);
      followSocket(socket, {
        hear(text) {
          if (lines.get(player) === line) desk.take(player, text, line.send);
        },
        gone(code) {
          if (lines.get(player) !== line) return;
          if (code === LEFT_FOR_GOOD) leavers.add(player);
          lines.delete(player);
          awaySince.set(player, performance.now());
          battle.onLeave(player);
          if (lines.size === 0) emptySince = performance.now();
        },
      });
      welcome(line, desk, player);
      battle.onJoin(player, { spectator });
      if (seats.every((seat) => lines.has(seat.player))) begin();
    },
    changeSeats(next) {
      for (const { player } of next) if (!isSeated(player)) awaySince.set(player, performance.now());
      seats = next;
      awaited.expect(next.map(({ player }) => player));
      battle.onRoster(next);
      const players = new Set(next.map(({ player }) => player));
      for (const player of players) fighters.add(player);
      for (const [player, line] of [...lines]) {
        const fights = players.has(player);
        // From now on he sees only his own side, and whoever has given his seat up nothing more.
        if (fights && watching.delete(player)) battle.onJoin(player);
        else if (!fights && !watching.has(player)) line.close(BATTLE_CLOSED, 'Seat given up');
      }
    },
    endDeserted(isGone) {
      const leaver = [...leavers].find(isSeated);
      if (leaver && seats.every(({ player }) => leavers.has(player) || isGone(player))) battle.giveUp(leaver);
    },
    isOver: () => battle.getResult() !== null,
    idleTime: () => (lines.size > 0 ? 0 : performance.now() - emptySince),
    absence,
    close(next) {
      clearTimeout(gathering);
      awaited.expect([]);
      const open = [...lines];
      lines.clear();
      for (const [player, line] of open) {
        const goesOn = next && (next.seats.has(player) || watching.has(player));
        const end = () =>
          goesOn ? line.close(NEXT_BATTLE, 'Next battle') : line.close(BATTLE_CLOSED, 'Battle closed');
        if (next?.asking.has(player)) setTimeout(end, NEXT_TICKET).unref();
        else end();
      }
      battle.dispose();
    },
  };
}

function welcome(line: SeatLine, desk: CommandDesk, player: string): void {
  line.send({ type: 'room.welcome', lastCommandSequence: desk.lastSequence(player), region: REGION });
}

/** A link that was cut says nothing: only its silence tells. */
function followSocket(socket: WebSocket, page: { hear(text: string): void; gone(code: number): void }): void {
  let silence = setTimeout(() => socket.terminate(), SILENCE);
  hear(socket, (text) => {
    clearTimeout(silence);
    silence = setTimeout(() => socket.terminate(), SILENCE);
    page.hear(text);
  });
  socket.on('close', (code) => {
    clearTimeout(silence);
    guard(socket, () => page.gone(code));
  });
}
