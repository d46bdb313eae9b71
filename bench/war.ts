import { regiment } from '../src/ai/opponent/regiments';
import { OrvaneRiVoDesignModel as M } from '../src/battle/battleModel';
import { addRegiment } from '../src/battle/reinforcement/addRegiment';
import { opponentApi } from '../src/battle/serviceTables';
import type { Actor, BattleState } from '../src/records/battleTypes';

const GROUPS = 5;
const MEN = 60;

/**
 * A match with so many regiments on either side, both in the hands of their officers. Each army begins by `advance`
 * nearer to the other than in a match, so that they soon meet.
 */
export function openedWar(regiments: number, modern: boolean, seed: number, advance = 650): BattleState {
  const s = M.create(seed);
  dismiss(s, s.units, regiments);
  for (let i = GROUPS; i < regiments; i++) addRegiment(s, i % GROUPS, false, '1970');
  for (const a of s.units) a.x += advance;
  s.setupEnemyFaction = 'usa';
  s.eraChoices = modern ? ['2030', '2030'] : ['cross', 'cross'];
  // Losses can be made up for as long as anybody wants.
  s.deploymentLimits.modernWaves = -1;
  M.start(s, GROUPS, 'china');
  for (let i = 0; i < GROUPS; i++) M.mapClick(s, M.WIDTH / 2, (M.HEIGHT * (i + 0.5)) / GROUPS);
  dismiss(s, s.enemies, regiments);
  for (let i = GROUPS; i < regiments; i++) regiment(s, s.enemyGroups[i % GROUPS], opponentApi, false);
  for (const a of s.enemies) a.x -= advance;
  M.delegate(s, '自动托管');
  return s;
}

/** Sends everybody home but the first regiments. */
function dismiss(s: BattleState, actors: Actor[], regiments: number): void {
  for (const a of actors.splice(regiments * MEN)) s.actorIndex.delete(a.id);
}
