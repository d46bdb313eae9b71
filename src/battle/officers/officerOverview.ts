import type { Actor, BattleState, Formation, Lab, MapSignal, Team } from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { knownTo } from '../fire/combatTargets';

/** A laboratory as an officer sees it. */
export type KnownSite = Lab & { friendly: boolean };

/** What all officers of an owner know. */
export interface Overview {
  allies: Formation[];
  enemies: Actor[];
  labs: KnownSite[];
  signals: MapSignal[];
}

export function overviewFor(s: BattleState, f: Formation, marks: readonly MapSignal[]): Overview {
  const side = s.commandTeam ?? 0;
  // Compared exactly: for planning, a formation without an owner is no ally of one whose owner is null.
  const allies = (s.commandAllFormations ?? s.formations).filter((ally) => {
    return ally.networkOwner === f.networkOwner;
  });
  const enemies = s.enemies.filter((enemy) => enemy.alive && knownTo(enemy, side));
  const signals = [...marks];
  const commander =
    f.officerId === COMMANDER ? undefined : allies.find((a) => a.officerId === COMMANDER && a.era === f.era);
  if (commander?.officerSignal) signals.push(commander.officerSignal);
  return { allies, enemies, labs: knownLabs(s, side), signals };
}

export function knownLabs(s: BattleState, side: Team): KnownSite[] {
  const known = s.research.filter((lab) => lab.team === side || knownTo(lab, side));
  return known.map((lab) => ({ ...lab, friendly: lab.team === side }));
}
