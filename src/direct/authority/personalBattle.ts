import type { BattlePacket, PersonalLook } from '../../network/wire/battlePackets';
import type { BattleState, Team } from '../../records/battleTypes';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { matchKey } from '../roomSettings';
import { createAirshowBattle } from './airshowBattle';
import { type CreateBattle, wrapSession } from './sessionLayer';

/** Lets players bring their own units and paints along, and tells everybody how these look. */
export const createPersonalBattle: CreateBattle = (model, context, options) => {
  const matchId = matchKey({ id: context.roomId, seed: context.metadata.seed });
  /** Counts the changes of looks; player → the one that he knows of. */
  let looks = 0;
  const sent = new Map<string, number>();
  /** Who has brought his units, which happens once, and whose are just coming with the command at hand. */
  const equipped = new Set<string>();
  let arriving: { player: string; personal: unknown } | null = null;

  const equip = (s: BattleState, player: string) => {
    if (arriving?.player !== player || equipped.has(player)) return;
    model.applyPersonal(s, teamOf(s, player) ?? 0, player, arriving.personal, true);
    equipped.add(player);
    looks++;
  };
  const extend = (s: BattleState, player: string, packet: BattlePacket): BattlePacket => {
    // The first target counts, and the view that follows already shows the units.
    if (packet.type === 'battle.ack' && isSelection(packet.result)) equip(s, player);
    if (packet.type === 'battle.snapshot') {
      sent.delete(player);
      const { state } = packet;
      return { ...packet, state: { ...state, network: { ...state.network, matchId } } };
    }
    if (packet.type !== 'battle.frame' || looks === 0 || sent.get(player) === looks) return packet;
    sent.set(player, looks);
    return { ...packet, display: { ...packet.display, personalActors: looksFor(s, teamOf(s, player)) } };
  };
  const layer = { extend, forget: (player: string) => sent.delete(player), clear: () => sent.clear() };
  const { session, s } = wrapSession(createAirshowBattle, layer, model, context, options);
  return {
    ...session,
    onCommand(player, command) {
      const { type, personal } = command;
      const paint = paintOf(s, player);
      arriving = type === 'battle.deploy' && personal ? { player, personal } : null;
      try {
        session.onCommand(player, command);
      } finally {
        arriving = null;
        // An order that is thrown out may have left its paint behind.
        if (type === 'battle.order' && paintOf(s, player) !== paint) looks++;
      }
    },
  };
};

function isSelection(result: unknown): boolean {
  return (result as { kind?: unknown } | undefined)?.kind === 'deployment_selected';
}

function teamOf(s: BattleState, player: string): Team | undefined {
  return s.networkRoster?.find((member) => member.player === player)?.team;
}

function paintOf(s: BattleState, player: string): string {
  return JSON.stringify(profileFor(s, player)?.paint ?? null);
}

function looksFor(s: BattleState, team: Team | undefined): PersonalLook[] {
  const looks: PersonalLook[] = [];
  for (const a of s.actorIndex.values()) {
    const isKnown = team === undefined || a.team === team || (team === 0 ? a.known : a.enemyKnown);
    if (a.alive === false || !isKnown) continue;
    const { id, faction, role, modernRole = null, label, flying = false, personalPaint = null } = a;
    looks.push({ id, faction, role, modernRole, label, flying, personalPaint });
  }
  return looks;
}
