import { hazardObstacles } from '../../ai/danger/hazards';
import type { Actor, BattleState } from '../../records/battleTypes';
import type { Zone } from '../../rules/battlefield/zoneFootprints';
import { knownTo } from '../fire/combatTargets';
import { BASES } from '../state/battleTables';
import { formationOf } from '../state/formationOf';
import { BARRACKS_RADIUS, isForbidden } from './barracksGround';
import { restingGuns } from './gunSpacing';

/** Sight of an actor that has no range of its own. */
const USUAL_SIGHT = 280;
const SIGHT_MARGIN = 180;
const SIGHT_CELL = 160;

/** What the actor's next route has to go round, in the order that also names the planner's search graph. */
export function avoidList(s: BattleState, a: Actor, barracksOpen: boolean): Zone[] {
  const avoid: Zone[] = [];
  if (a.avoidVision) {
    for (const contact of s.contacts) if (contact.active && contact.known) avoid.push(contact);
  }
  if (shunsBattle(s, a)) avoidEnemySight(s, a, avoid);
  for (const zone of hazardObstacles(s, a)) avoid.push(zone);
  for (const zone of restingGuns(s, a)) avoid.push(zone);
  if (!barracksOpen) {
    for (const base of BASES) {
      if (isForbidden(a, base)) avoid.push({ x: base.x, y: base.y, radius: BARRACKS_RADIUS });
    }
  }
  return avoid;
}

/** Whether the actor marches in a formation that keeps out of the enemy's sight. */
export function shunsBattle(s: BattleState, a: Actor): boolean {
  return formationOf(s, a)?.shape === '避战';
}

/** One circle per cell of known enemies, as wide as the farthest sight in it. */
function avoidEnemySight(s: BattleState, a: Actor, avoid: Zone[]): void {
  const cells = new Map<number, Zone>();
  const enemies = a.team === (s.commandTeam ?? 0) ? s.enemies : s.units;
  for (const enemy of enemies) {
    if (!enemy.alive || !knownTo(enemy, a.team)) continue;
    const column = Math.round(enemy.x / SIGHT_CELL);
    const row = Math.round(enemy.y / SIGHT_CELL);
    const sight = Math.max(enemy.visionRange ?? USUAL_SIGHT, a.visionRange ?? USUAL_SIGHT);
    const radius = sight + SIGHT_MARGIN;
    const cell = cells.get(column * 4096 + row);
    if (cell) cell.radius = Math.max(cell.radius, radius);
    else cells.set(column * 4096 + row, { x: column * SIGHT_CELL, y: row * SIGHT_CELL, radius });
  }
  avoid.push(...cells.values());
}
