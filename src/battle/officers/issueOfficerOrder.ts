/*
 * Turns an officer's plan into an ordinary order, given on a view narrowed to one formation and
 * then synced back to the battle.
 */
import type { BattleState, Formation, LayoutShape, OfficerOrder } from '../../records/battleTypes';
import { giveOrder } from '../orders/giveOrder';
import { BASES, COMMANDS } from '../state/battleTables';
import { viewOver } from '../state/battleView';
import { sync } from '../state/commandView';

/** Gives a formation its officer's order, in the same way as a player's. */
export function officerOrder(s: BattleState, f: Formation, plan: OfficerOrder): void {
  const { goal, command } = plan;
  const [, hostile] = s.commandBases ?? BASES;
  const view = viewOver(s);
  view.formations = [f];
  view.activeEra = f.era;
  const shape = COMMANDS[command].default as LayoutShape;
  // Faces from the goal to the hostile base: a base straight along +y gives a quarter turn, π/2.
  const heading = Math.atan2(hostile.y - goal.y, hostile.x - goal.x);
  giveOrder(view, { ids: [f.id], goal, command, shape, heading, officer: true });
  sync(s, view);
  // Written last, so the plan's values stand whatever the order did to these fields.
  f.officerTactics = plan.tactics;
  f.officerStrategy = plan.strategy;
  f.officerRouteStage = plan.routeStage;
}
