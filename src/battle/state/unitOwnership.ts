import type { Actor, BattleState, OwnerId, RosterMember, Team } from '../../records/battleTypes';

/** The player of a team whose turn it is to get the next unit of a kind. */
export function nextOwner(s: BattleState, team: Team, kind: string): string | null {
  const cursors = s.networkFactionState?.cursors;
  const members = s.networkRoster?.filter((member) => member.team === team) ?? [];
  if (!cursors || members.length === 0) return null;
  const key = `${team}:${kind}`;
  const cursor = cursors[key] ?? 0;
  cursors[key] = cursor + 1;
  return members[cursor % members.length].player;
}

/**
 * Settles to which player a new unit belongs, and so its faction. An escort belongs to the player of its
 * vehicle; whoever has no owner yet is given to the next player of the team.
 */
export function birthIdentity<T extends Partial<Actor>>(s: BattleState, data: T): T {
  if (!s.networkFactionState) return data;
  const team = data.team ?? 0;
  const member =
    memberOf(s, team, data.networkOwner ?? leaderOwner(s, data)) ??
    memberOf(s, team, nextOwner(s, team, data.type ?? ''));
  if (member) return { ...data, networkOwner: member.player, faction: member.faction };
  return { ...data, faction: data.faction ?? (team === 1 ? s.enemyFaction : s.faction) };
}

/** A player's seat, if it is one of this team. */
export function memberOf(s: BattleState, team: Team, player: OwnerId): RosterMember | undefined {
  return s.networkRoster?.find((member) => member.team === team && member.player === player);
}

function leaderOwner(s: BattleState, data: Partial<Actor>): OwnerId {
  const leader = data.escortId || data.leaderId;
  return leader ? s.actorIndex.get(leader)?.networkOwner : null;
}
