/*
 * Adds flyover waves to the packets that a battle session sends out. A snapshot carries them each
 * time, while a frame carries them only when their key differs from the one last sent to that
 * player. That memory is per player and goes through the layer's forget and clear.
 */
import type { BattlePacket } from '../../network/wire/battlePackets';
import type { BattleState, FlyoverWave, Team } from '../../records/battleTypes';
import { createBattle } from './battleSession';
import { type CreateBattle, wrapSession } from './sessionLayer';

/** Shows players the flyovers of their own side; whoever watches sees all. */
export const createAirshowBattle: CreateBattle = (model, context, options) => {
  /** Player → the waves that he knows of. */
  const sent = new Map<string, string>();
  const extend = (s: BattleState, player: string, packet: BattlePacket): BattlePacket => {
    if (packet.type === 'battle.snapshot') {
      const { network } = packet.state;
      const waves = wavesOf(s, network.spectator ? undefined : network.team);
      sent.set(player, keyOf(waves));
      return { ...packet, state: { ...packet.state, airshow: { waves } } };
    }
    if (packet.type !== 'battle.frame') return packet;
    // A player who isn't in the roster has no team here, and so gets the waves of both sides.
    const waves = wavesOf(s, s.networkRoster?.find((member) => member.player === player)?.team);
    const key = keyOf(waves);
    if (sent.get(player) === key) return packet;
    sent.set(player, key);
    return { ...packet, display: { ...packet.display, airshow: { waves } } };
  };
  const layer = { extend, forget: (player: string) => sent.delete(player), clear: () => sent.clear() };
  return wrapSession(createBattle, layer, model, context, options).session;
};

function wavesOf({ airshow }: BattleState, team: Team | undefined): FlyoverWave[] {
  const waves = airshow?.waves.filter((wave) => team === undefined || (wave.team ?? 0) === team) ?? [];
  return waves.map((wave) => ({ ...wave }));
}

/**
 * Wave 3 with start 12 gives "3:12". A change in any other field doesn't send the waves again.
 */
function keyOf(waves: readonly FlyoverWave[]): string {
  return waves.map(({ id, start }) => `${id}:${start}`).join('|');
}
