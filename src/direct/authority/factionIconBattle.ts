/*
 * Adds the icon of every roster member to what players receive, as one more layer around the
 * personal battle. A counter rises when a command leaves its sender with another icon, and each
 * player's last sent count decides whether his next frame has to carry the icons again. Snapshots
 * carry them regardless.
 */
import type { BattlePacket } from '../../network/wire/battlePackets';
import type { BattleState } from '../../records/battleTypes';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { createPersonalBattle } from './personalBattle';
import { type CreateBattle, wrapSession } from './sessionLayer';

/** The whole battle as hosts create it: it also shows the pictures that players have put in place of their flags. */
export const createFactionIconBattle: CreateBattle = (model, context, options) => {
  /** Counts the changes of icons; player → the one that he knows of. */
  let icons = 0;
  const sent = new Map<string, number>();
  const extend = (s: BattleState, player: string, packet: BattlePacket): BattlePacket => {
    if (packet.type === 'battle.snapshot') {
      sent.set(player, icons);
      return { ...packet, state: { ...packet.state, personalFactions: iconsOf(s) } };
    }
    // A player who is not in the map yet gets undefined here, which differs even from a count of
    // 0, so his first frame carries the icons.
    if (packet.type !== 'battle.frame' || sent.get(player) === icons) return packet;
    sent.set(player, icons);
    return { ...packet, display: { ...packet.display, personalFactions: iconsOf(s) } };
  };
  const layer = { extend, forget: (player: string) => sent.delete(player), clear: () => sent.clear() };
  const { session, s } = wrapSession(createPersonalBattle, layer, model, context, options);
  return {
    ...session,
    onCommand(player, command) {
      const icon = iconOf(s, player);
      try {
        session.onCommand(player, command);
      } finally {
        // Compared in `finally`, as a command may change the icon and still throw.
        if (iconOf(s, player) !== icon) icons++;
      }
    },
  };
};

function iconOf(s: BattleState, player: string): string | null {
  return profileFor(s, player)?.factionIcon ?? null;
}

function iconsOf(s: BattleState): Record<string, string | null> {
  return Object.fromEntries((s.networkRoster ?? []).map(({ player }) => [player, iconOf(s, player)]));
}
