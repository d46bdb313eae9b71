import { OrvaneRiVoDesignModel } from '../src/battle/battleModel';
import { planningClock } from '../src/battle/motion/planningClock';
import { createBattle } from '../src/direct/authority/battleSession';
import { mobileAuthorityModel } from '../src/direct/authority/mobileAuthorityModel';
import { createTransport } from '../src/direct/authority/seatTransport';
import { normalizeSettings, ROOM_FACTIONS } from '../src/direct/roomSettings';
import { pack } from '../src/network/wire/battlePack';
import type { BattlePacket } from '../src/network/wire/battlePackets';
import { createEncoder } from '../src/network/wire/frameEncoder';
import type { BattleState, Era, RosterMember } from '../src/records/battleTypes';
import { summarise } from './measure';

/** A battle for six, with everything that leaves for their devices packed as it travels. */
interface HostedBattle {
  s: BattleState;
  /** Moves the battle on and sends everybody a frame. */
  pass(): void;
  /** What a distant player has been sent, before it is compressed. */
  sent: { bytes: number };
}

/** Seconds of the battle in a pass: two ticks. */
const PASS = 0.1;
const PASSES = 600;
/**
 * How many routes a step plans depends on the clock. With a fixed time for each, every run fights the same battle.
 */
const ROUTE_TIME = 0.125;

/** What a pass costs the device that hosts the battle. */
export function bench(): void {
  const { now } = planningClock;
  let looks = 0;
  planningClock.now = () => ROUTE_TIME * looks++;
  for (const era of ['1970', '2030'] as const) {
    const battle = opened(era);
    for (const phase of ['march', 'first fights', 'after the first wave']) measurePhase(battle, era, phase);
  }
  planningClock.now = now;
}

function measurePhase(battle: HostedBattle, era: Era, phase: string): void {
  const { s, sent } = battle;
  sent.bytes = 0;
  const times = Array.from({ length: PASSES }, () => {
    const start = performance.now();
    battle.pass();
    return performance.now() - start;
  });
  const actors = OrvaneRiVoDesignModel.livingActors(s).length;
  const rate = Math.round(sent.bytes / 1024 / (PASSES * PASS));
  summarise(`six players, ${era}, ${phase}`, times, `${actors} actors, ${rate} KiB a second for a player`);
}

function opened(era: Era): HostedBattle {
  const model = mobileAuthorityModel(OrvaneRiVoDesignModel);
  const roster = ROOM_FACTIONS.map(({ id }, i): RosterMember => {
    return { player: `p${i}`, team: i % 2 === 0 ? 0 : 1, faction: id, name: `p${i}` };
  });
  const players = roster.map(({ player }) => player);
  const [local, distant] = players;
  const sent = { bytes: 0 };
  const transport = createTransport({
    wire: { createEncoder, pack },
    losslessRows: true,
    sparsePoses: true,
    localPlayer: local,
    post({ player, id, data }) {
      if (player === distant) sent.bytes += data.byteLength;
      transport.delivered(id);
    },
  });
  let state: BattleState | null = null;
  const start: typeof model.network.start = (...options) => {
    state = model.network.start(...options);
    return state;
  };
  const sendTo = (player: string, packet: BattlePacket) => {
    const fault = transport.send(player, packet);
    if (fault) throw new Error(fault);
  };
  const settings = { count: 3, rocket: 2, ownEra: era, enemyEra: era, strategy: 'rush' };
  const session = createBattle(
    { ...model, network: { ...model.network, start } },
    {
      roomId: 'bench',
      members: players,
      metadata: { version: 'v220', seed: 5, settings: normalizeSettings(settings), roster },
      players: () => players,
      sendTo,
      broadcast(packet) {
        for (const player of players) sendTo(player, packet);
      },
    },
    { manual: true, openingDeployment: false },
  );
  for (const player of players) session.onJoin(player);
  if (!state) throw new Error('The session has started no battle');
  return { s: state, pass: () => session.advance(PASS), sent };
}
