import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import type { BattlePage } from '../../page/pageState';
import { viewerBases } from '../../page/presentation/viewerTeams';
import type { Base } from '../../records/facilityTypes';

/** Both barracks as the player counts them, his own first. */
export function localBases(page: BattlePage): [Base, Base] {
  return viewerBases(page.state, OrvaneRiVoDesignModel);
}

/** Degrees of a view that looks from the player's barracks to the enemy's. */
export function enemyFacingYaw(page: BattlePage): number {
  const [own, enemy] = localBases(page);
  return (Math.atan2(own.x - enemy.x, own.y - enemy.y) * 180) / Math.PI;
}
