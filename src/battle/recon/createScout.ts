/*
 * Creates a single scout for either side, registers him with the scouts and requests his route.
 * Patrols from the barracks use it, while air drops build their scouts separately.
 */
import type { Actor, BattleState, Era, Point, Team } from '../../records/battleTypes';
import { routeTo } from '../motion/routeRequests';
import { ensureEra } from '../opening/formationGroups';
import { supplyEra } from '../research/supplyEra';
import { actor } from '../state/actorFactory';
import { activeFormations } from '../state/forces';

/** Puts a scout on the field and sends him to the place that he is to watch. */
export function addScout(
  s: BattleState,
  origin: Point,
  target: Point,
  source: Actor['source'],
  scoutEra: Era = supplyEra(s, 0),
  team: Team = 0,
): Actor {
  // Has to happen before the search for the era's main formation below. The right side's scouts
  // share one fixed formation id instead.
  if (team === 0) ensureEra(s, scoutEra);
  const scout = actor(s, {
    id: `scout_${s.actorSequence++}`,
    type: 'scout',
    era: scoutEra,
    team,
    faction: team === 1 ? s.enemyFaction : s.faction,
    x: origin.x,
    y: origin.y,
    members: 1,
    source,
    home: { x: target.x, y: target.y },
    formationId: team === 1 ? 'enemy_recon' : activeFormations(s, scoutEra).find((f) => f.main)?.id,
  });
  s.scouts.push(scout);
  routeTo(s, scout, target);
  scout.moveSpeed = 34;
  return scout;
}
