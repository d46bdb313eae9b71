/*
 * Sets up a real session with players, connections and a clock that a test controls. The context
 * given to the session puts packets into a box for each player, and the returned object joins,
 * leaves, commands and empties these boxes. The sets and the clock are shared with the session's
 * callbacks, so a change to them counts from the next time the session asks.
 */
import { OrvaneRiVoDesignModel } from '../../../battle/battleModel';
import type { BattlePacket } from '../../../network/wire/battlePackets';
import type { BattleState, RosterMember, Team } from '../../../records/battleTypes';
import { normalizeSettings, ROOM_FACTIONS, type RoomSettings } from '../../roomSettings';
import { createBattle } from '../battleSession';
import { mobileAuthorityModel } from '../mobileAuthorityModel';
import type { BattleSession, SeatCommand, SessionOptions } from '../session';

export interface BattlePlan {
  /** Players with names of one letter. */
  left?: string;
  right?: string;
  settings?: Partial<RoomSettings>;
  /**
   * Laid over the defaults, so they can turn off manual stepping, bring another clock or resume a
   * save.
   */
  options?: SessionOptions;
  seed?: number;
}

/** A battle with its players, all in this thread. */
export interface SeatedBattle {
  session: BattleSession;
  /** The battle itself, which no player sees whole. */
  s: BattleState;
  roster: RosterMember[];
  /** ms of the session. */
  clock: { now: number };
  /**
   * Whoever is missing here gets no packets.
   */
  online: Set<string>;
  behind: Set<string>;
  /** Who has been gone for some time. */
  away: Set<string>;
  /**
   * How often the session has reported its end.
   */
  finished: number;
  join(player: string, role?: { spectator?: boolean }): void;
  leave(player: string): void;
  /** Sends a command with the number that is due. */
  command(player: string, command: SeatCommand): void;
  /** What a player got since the last look. */
  mail(player: string): BattlePacket[];
}

/**
 * ms that the opening lasts once somebody is there.
 */
const OPENING = 5000;

/** Nobody is there yet. */
export function seatedBattle({
  left = 'ab',
  right = 'cd',
  settings,
  options,
  seed = 5,
}: BattlePlan = {}): SeatedBattle {
  const model = mobileAuthorityModel(OrvaneRiVoDesignModel);
  const roster = [...side(left, 0), ...side(right, 1)];
  const clock = { now: 0 };
  const online = new Set<string>();
  const behind = new Set<string>();
  const away = new Set<string>();
  const post = new Map<string, BattlePacket[]>();
  let state: BattleState | undefined;
  // Catches the state that the session starts with, since the session doesn't hand it out. With a
  // save to resume, the model restores that instead of starting anew.
  const start: typeof model.network.start = (...battle) => {
    const saved = options?.resume;
    state = saved ? model.restoreCheckpoint(saved.model) : model.network.start(...battle);
    return state;
  };
  const sendTo = (player: string, packet: BattlePacket) => {
    if (online.has(player)) post.set(player, [...(post.get(player) ?? []), packet]);
  };
  const context = {
    roomId: 'room',
    members: roster.map(({ player }) => player),
    metadata: { version: 'v220-room-voice', seed, settings: normalizeSettings(settings ?? {}), roster },
    players: () => [...online],
    sendTo,
    broadcast: (packet: BattlePacket) => {
      for (const player of online) sendTo(player, packet);
    },
    finished: () => {
      // `battle` is declared further down, so this must not be called before `createBattle` has
      // returned.
      battle.finished++;
    },
    isBehind: (player: string) => behind.has(player),
    isAway: (player: string) => away.has(player),
  };
  const session = createBattle({ ...model, network: { ...model.network, start } }, context, {
    manual: true,
    now: () => clock.now,
    ...options,
  });
  if (!state) throw new Error('The session has started no battle');
  const battle: SeatedBattle = {
    session,
    s: state,
    roster,
    clock,
    online,
    behind,
    away,
    finished: 0,
    join(player, role) {
      // Online first, or packets sent during the join would be dropped.
      online.add(player);
      session.onJoin(player, role);
    },
    leave(player) {
      // Offline first, so he gets nothing that his own leaving sends out.
      online.delete(player);
      session.onLeave(player);
    },
    command(player, command) {
      session.onCommand(player, { ...command, sequence: session.lastSequence(player) + 1 });
    },
    mail(player) {
      const own = post.get(player) ?? [];
      // Emptied on reading, so a second look shows only what came since.
      post.delete(player);
      return own;
    },
  };
  return battle;
}

/** Everybody is there, and the regiments are on their way. */
export function openedRoom(plan: BattlePlan = {}): SeatedBattle {
  const battle = seatedBattle(plan);
  for (const { player } of battle.roster) battle.join(player);
  battle.clock.now += OPENING;
  // Zero seconds make no tick, but the session notices that the opening is over. Mail from joining
  // and from this step stays in the boxes until somebody reads it.
  battle.session.advance(0);
  return battle;
}

/**
 * Each letter is a player. Before the remainder, the factions of the usual four are 0 and 2 on the
 * left, 3 and 5 on the right.
 */
function side(players: string, team: Team): RosterMember[] {
  return [...players].map((player, i) => ({
    player,
    team,
    name: player.toUpperCase(),
    faction: ROOM_FACTIONS[(2 * i + 3 * team) % ROOM_FACTIONS.length].id,
  }));
}
