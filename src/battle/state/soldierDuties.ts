import type { Actor, BattleState, Formation } from '../../records/battleTypes';

/** Whether a soldier belongs to a formation that holds its ground. Formations of the other side never count. */
export function defendingInfantry(s: BattleState, u: Actor): boolean {
  if (u.type !== 'infantry' || u.reinforcementJoining || !u.formationId) return false;
  if (u.escortId && s.actorIndex.get(u.escortId)?.battleSupport) return false;
  for (const f of s.formations) if (f.id === u.formationId) return holdsGround(f);
  return false;
}

export function holdsGround(f: Formation): boolean {
  // The computer's groups have neither task nor stage before their first plan.
  return f.task !== 'rush' && f.stage !== 'defend_move' && f.stage?.startsWith('defend') === true;
}

/** Whether a soldier still has a fight on his mind. */
export function isFighting(s: BattleState, u: Actor): boolean {
  return u.combatUntil !== undefined && s.elapsed < u.combatUntil;
}
