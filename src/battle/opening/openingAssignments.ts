import type { BattleState, Formation, Point, Team } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { commandView } from '../state/commandView';
import { centroid } from '../state/forces';
import { commandCenter } from '../stations/stationPlacement';

/**
 * Pairs the deployment points with the formations so that all of them together have the shortest way. With
 * `fill`, formations without a point go to the middle of the map.
 */
export function openingAssignments(
  s: BattleState,
  formations: readonly Formation[],
  points: readonly Point[],
  team: Team = s.commandTeam ?? 0,
  fill = false,
): { form: Formation; point: Point }[] {
  const forms = [...formations].sort(byNumber);
  const side = team === 1 && s.commandTeam === undefined ? commandView(s, 1) : s;
  const centers = forms.map((f) => centroid(side, f));
  const targets = points.slice(0, forms.length).map(commandCenter);
  targets.sort((a, b) => a.x - b.x || a.y - b.y);
  const chosen = shortestPairing(
    targets.map((point) => centers.map((center) => Math.hypot(point.x - center.x, point.y - center.y))),
  );
  const pairs = targets.map((point, i) => ({ form: forms[chosen[i]], point }));
  if (fill) {
    const middle = commandCenter({ x: WIDTH / 2, y: HEIGHT / 2 });
    forms.forEach((form, i) => {
      if (!chosen.includes(i)) pairs.push({ form, point: { ...middle } });
    });
  }
  return pairs;
}

/** Tries every pairing: there are never more than five formations. Of equal ones the first found wins. */
function shortestPairing(costs: readonly (readonly number[])[]): number[] {
  let best: number[] = [];
  let bestCost = Number.POSITIVE_INFINITY;
  const taken: number[] = [];
  const search = (cost: number) => {
    if (cost >= bestCost) return;
    if (taken.length === costs.length) {
      best = [...taken];
      bestCost = cost;
      return;
    }
    const row = costs[taken.length];
    for (let j = 0; j < row.length; j++) {
      if (taken.includes(j)) continue;
      taken.push(j);
      search(cost + row[j]);
      taken.pop();
    }
  };
  search(0);
  return best;
}

function byNumber(a: Formation, b: Formation): number {
  return (a.number ?? 0) - (b.number ?? 0) || (a.id < b.id ? -1 : 1);
}
