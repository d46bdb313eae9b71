import type { Actor, BattleState, OwnerId } from '../../records/battleTypes';
import { clamp } from '../../rules/clamp';
import { vitals } from '../../rules/combat/unitVitals';
import { memberOf } from '../state/unitOwnership';

/** Hands a gun or a launcher to another player of its team. Its mission, ammunition and reload go on. */
export function reassignSupport(s: BattleState, a: Actor, owner: OwnerId): void {
  if (!s.networkFactionState || (a.type !== 'artillery' && a.type !== 'rocket')) return;
  const member = memberOf(s, a.team, owner);
  if (!member) return;
  a.networkOwner = member.player;
  if (a.faction === member.faction) return;
  const health = a.maxHp > 0 ? a.hp / a.maxHp : 0;
  const { hp, alive, aimHeading, targetId, initialMembers, ...equipment } = vitals({
    ...a,
    faction: member.faction,
  });
  Object.assign(a, equipment);
  a.hp = clamp(health * a.maxHp, 0, a.maxHp);
  a.faction = member.faction;
}
