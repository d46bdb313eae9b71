import type { BattleState, EraControls, Formation, PerEra, Team } from '../../records/battleTypes';
import { BASES } from './battleTables';
import { viewOver } from './battleView';
import { defineControlFields } from './eraControls';

/**
 * A view in which a side commands as if it were the left one: its actors are `units`, its barracks come first.
 * After an operation has run on it, `sync` brings the battle's counters up to date.
 */
export function commandView(
  s: BattleState,
  team: Team,
  formations?: Formation[],
  controls?: PerEra<EraControls>,
): BattleState {
  if (team === 0 && !formations) return s;
  const right = team === 1;
  const view = viewOver(s);
  view.commandTeam = team;
  view.commandBases = right ? [BASES[1], BASES[0]] : BASES;
  view.units = right ? s.enemies : s.units;
  view.enemies = right ? s.units : s.enemies;
  view.formations = formations ?? s.networkEnemyFormations ?? [];
  view.eraControls = controls ?? s.networkEnemyControls ?? s.eraControls;
  view.commandAllFormations = s.commandAllFormations ?? (right ? s.networkEnemyFormations : s.formations);
  if (s.personalProfiles) view.commandOtherFormations = right ? s.formations : s.networkEnemyFormations;
  defineControlFields(view);
  return view;
}

/**
 * Copies back the counters that an operation replaced on a view. Without it the next events and actors get
 * ids that are already taken. Everything else that was assigned to the view goes with it.
 */
export function sync(s: BattleState, view: BattleState): void {
  if (view === s) return;
  copyOwn(s, view, 'sequence');
  copyOwn(s, view, 'eventSequence');
  copyOwn(s, view, 'planQueue');
  copyOwn(s, view, 'randomState');
  copyOwn(s, view, 'actorSequence');
}

function copyOwn<K extends keyof BattleState>(s: BattleState, view: BattleState, key: K): void {
  if (Object.hasOwn(view, key)) s[key] = view[key];
}
