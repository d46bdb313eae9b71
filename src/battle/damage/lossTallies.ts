import type {
  Actor,
  BattleState,
  DamageContext,
  DamageResult,
  Losses,
  ScoreKind,
} from '../../records/battleTypes';

/** Machines whose loss counts as that of an ordinary robot or drone. */
const COMMON_MACHINES: readonly (string | undefined)[] = [undefined, 'moto', 'dog', 'combat_drone'];

/** Enters what a blow cost the victim's side, and what it is worth to the other side. */
export function tallyLosses(s: BattleState, a: Actor, result: DamageResult, context: DamageContext): void {
  if (a.team === 0) {
    addLosses(s.losses, result.losses);
    if (context.sourceTeam === 0) addLosses(s.friendlyLosses, result.losses);
  } else {
    addLosses(s.enemyLosses, result.losses);
  }
  if (context.sourceTeam === undefined || context.sourceTeam === a.team) return;
  s.defeatScoreLosses ??= [{}, {}];
  const score = s.defeatScoreLosses[a.team];
  for (const kind in result.losses) {
    const count = result.losses[kind];
    if (count === 0) continue;
    const key = scoreKind(a, kind as ScoreKind, result.killed);
    score[key] = (score[key] ?? 0) + count;
  }
}

function addLosses(tally: Losses, losses: Losses): void {
  for (const kind in losses) if (losses[kind]) tally[kind] = (tally[kind] ?? 0) + losses[kind];
}

function scoreKind(a: Actor, kind: ScoreKind, killed: boolean): ScoreKind {
  const machine = kind === 'robots' || kind === 'drones';
  if (machine && killed && !COMMON_MACHINES.includes(a.modernRole)) return 'specialUnits';
  if ((machine || kind === 'vehicles') && a.role === 'recon_vehicle') return 'scoutPeople';
  return kind;
}
