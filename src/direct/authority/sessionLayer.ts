import type { BattleModel } from '../../battle/battleModel';
import type { BattlePacket } from '../../network/wire/battlePackets';
import type { BattleState } from '../../records/battleTypes';
import type { BattleSession, SessionContext, SessionOptions } from './session';

export type CreateBattle = (
  model: BattleModel,
  context: SessionContext,
  options?: SessionOptions,
) => BattleSession;

/** What a layer does beside the session below it. */
export interface Layer {
  /** What is sent in place of a packet for one player. */
  extend(s: BattleState, player: string, packet: BattlePacket): BattlePacket;
  /** Whoever leaves gets everything anew when he comes back. */
  forget(player: string): void;
  clear(): void;
}

/** Lays something around a session that adds to its packets, and hands out the battle that it has started. */
export function wrapSession(
  create: CreateBattle,
  layer: Layer,
  model: BattleModel,
  context: SessionContext,
  options?: SessionOptions,
): { session: BattleSession; s: BattleState } {
  let s: BattleState | null = null;
  const start: BattleModel['network']['start'] = (...battle) => {
    s = model.network.start(...battle);
    return s;
  };
  const sendTo = (player: string, packet: BattlePacket) => {
    context.sendTo(player, s ? layer.extend(s, player, packet) : packet);
  };
  const session = create({ ...model, network: { ...model.network, start } }, { ...context, sendTo }, options);
  if (!s) throw new Error('The session has started no battle');
  return {
    s,
    session: {
      ...session,
      onLeave(player) {
        layer.forget(player);
        session.onLeave(player);
      },
      dispose() {
        layer.clear();
        session.dispose();
      },
    },
  };
}
