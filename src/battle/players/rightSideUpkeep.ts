import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import type { BattleOperations, NetworkModelHooks } from '../battleModel';
import { livingByFormation } from '../squads/livingByFormation';
import { joinArrivals } from './arrivingGroups';
import { commandView, sync } from './commandView';

/**
 * What the battle does for the left side by itself, done for a right side that players command: waves join
 * their formations, escorts follow, and formations review their tactics. Called once a second.
 */
export function tickEnemy(M: BattleOperations, hooks: NetworkModelHooks, s: BattleState): void {
  if (s.aiEnabled) return;
  const view = commandView(s, 1);
  joinArrivals(hooks, s, view);
  M.followEscorts(view);
  // Arrivals and merges have renewed the list, and officers add new detachments to the side's whole one.
  view.commandAllFormations = view.formations;
  hooks.tactics(view);
  sync(s, view);
  const groups = livingByFormation(s.enemies);
  for (const f of view.formations) if (f.incoming) marchOn(hooks, s, f, groups.get(f.id));
  s.networkEnemyFormations = view.formations.filter((f) => !f.incoming || groups.has(f.id));
}

/** Arrivals who have come to a stop go on to where their group is going. */
function marchOn(
  hooks: NetworkModelHooks,
  s: BattleState,
  f: Formation,
  members: readonly Actor[] = [],
): void {
  if (!f.goal || f.explicit) return;
  for (const u of members) {
    const stopped = !u.goal || u.blocked || u.pathIndex >= u.path.length;
    if (stopped && !u.needsPath) hooks.routeTo(s, u, f.goal, f.task === 'rush');
  }
}
