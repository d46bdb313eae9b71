import type { BattleState, EraControls, Formation, PerEra, Point, Team } from '../../records/battleTypes';
import { ERAS } from '../../rules/eras';
import { openingAssignments } from '../opening/openingAssignments';
import { openingShape } from '../opening/openingOrder';
import { order, sideFormations } from './playerOrders';

export interface OpeningChoice {
  team: Team;
  /** The formations that the player may send. */
  owned: (f: Formation) => boolean;
  /** The points that he has chosen; they serve the formations of either era. */
  targets: readonly Point[];
  controls: PerEra<EraControls>;
  heading: (f: Formation, point: Point) => number;
}

/** Sends a player's formations off when a shared battle begins; those without a target go to the middle of the map. */
export function giveOpeningOrders(
  s: BattleState,
  { team, owned, targets, controls, heading }: OpeningChoice,
): void {
  for (const era of ERAS) {
    const formations = sideFormations(s, team).filter((f) => f.era === era && owned(f));
    for (const { form, point } of openingAssignments(s, formations, targets, team, true)) {
      const { id } = form;
      const goal = { x: point.x, y: point.y, heading: heading(form, point) };
      const manner = { command: 'advance', shape: openingShape(), era, sequence: 0 };
      order(s, team, [id], { ids: [id], ...goal, ...manner }, controls);
    }
  }
}
