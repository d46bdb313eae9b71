import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import { routeTo } from '../motion/routeRequests';
import { followEscorts } from '../squads/followEscorts';
import { livingByFormation } from '../squads/livingByFormation';
import { commandView, sync } from '../state/commandView';
import { tactics } from '../tactics/reviewFormations';
import { joinArrivals } from './arrivingGroups';

/**
 * What the battle does for the left side by itself, done for a right side that players command: waves join
 * their formations, escorts follow, and formations review their tactics. Called once a second.
 */
export function tickEnemy(s: BattleState): void {
  if (s.aiEnabled) return;
  const view = commandView(s, 1);
  joinArrivals(s, view);
  followEscorts(view);
  // Arrivals and merges have renewed the list, and officers add new detachments to the side's whole one.
  view.commandAllFormations = view.formations;
  tactics(view);
  sync(s, view);
  const groups = livingByFormation(s.enemies);
  for (const f of view.formations) if (f.incoming) marchOn(s, f, groups.get(f.id));
  s.networkEnemyFormations = view.formations.filter((f) => !f.incoming || groups.has(f.id));
}

/** Arrivals who have come to a stop go on to where their group is going. */
function marchOn(s: BattleState, f: Formation, members: readonly Actor[] = []): void {
  if (!f.goal || f.explicit) return;
  for (const u of members) {
    const stopped = !u.goal || u.blocked || u.pathIndex >= u.path.length;
    if (stopped && !u.needsPath) routeTo(s, u, f.goal, f.task === 'rush');
  }
}
