import type { BattlePage } from '../../page/pageState';
import { COMMANDER } from '../../rules/commander';
import { mapSignal, removeMapSignal } from '../signals/mapSignals';

const MARKER = 'commander-plan';

/** The plan last mirrored, empty for none. */
let commanderSignal = '';

/** Shows the commander's plan among the markers of the players. */
export function syncCommanderMarker(page: BattlePage): void {
  const { formations, isReplay } = page.state;
  const plan = formations.find((formation) => formation.officerId === COMMANDER)?.officerSignal;
  const signal = plan ? `${plan.kind}|${plan.x}|${plan.y}|${plan.endX}|${plan.endY}` : '';
  if (signal === commanderSignal && (signal === '' || page.mapSignals.has(MARKER))) return;
  commanderSignal = signal;
  removeMapSignal(page, MARKER);
  if (!plan || isReplay) return;
  mapSignal(page, { ...plan, markerId: MARKER, color: 'blue', player: 'commander', from: '军长' });
}
