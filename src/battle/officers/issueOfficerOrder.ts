import type { BattleState, Formation, OfficerOrder } from '../../records/battleTypes';
import { mapClick } from '../orders/mapClick';
import { sync } from '../players/commandView';
import { BASES, COMMANDS } from '../state/battleTables';
import { viewOver } from '../state/battleView';

/** Gives a formation its officer's order, in the same way as a player's. */
export function officerOrder(s: BattleState, f: Formation, plan: OfficerOrder): void {
  const { goal, command } = plan;
  const [, hostile] = s.commandBases ?? BASES;
  const view = viewOver(s);
  view.formations = [f];
  view.activeEra = f.era;
  view.inputMode = { kind: 'formation', id: f.id };
  // Defined, because an assignment would reach the player's own march shape.
  Object.defineProperty(view, 'marchShape', { value: COMMANDS[command].default, writable: true });
  const heading = Math.atan2(hostile.y - goal.y, hostile.x - goal.x);
  mapClick(view, goal.x, goal.y, { command, heading, officer: true });
  sync(s, view);
  f.officerTactics = plan.tactics;
  f.officerStrategy = plan.strategy;
  f.officerRouteStage = plan.routeStage;
}
