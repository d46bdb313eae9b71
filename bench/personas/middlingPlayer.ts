import { OrvaneRiVoDesignModel as M } from '../../src/battle/battleModel';
import type { Actor, BattleState, Formation, Point } from '../../src/records/battleTypes';
import { distance, middleOf, nearestTo } from '../../src/rules/distances';

/** Seconds from one look at a regiment to the next, and between two calls for artillery and rockets. */
const LOOK = 12;
const SHELLING = 40;
/** Enemies this near to the barracks are everybody's business. */
const HOME = 1100;

/**
 * Somebody who knows the game a little: he looks at one regiment at a time, attacks what is near unless it is too
 * much, comes home when the barracks are in danger, and shells the enemies he sees.
 */
export class MiddlingPlayer {
  private nextLook = 20;
  private nextShelling = SHELLING;
  private looks = 0;

  play(s: BattleState): void {
    if (s.finale || s.elapsed < this.nextLook) return;
    this.nextLook = s.elapsed + LOOK;
    const seen = s.enemies.filter((a) => a.alive && a.known);
    const regiments = s.formations.filter((f) => !f.incoming && membersOf(s, f).length > 0);
    if (regiments.length > 0) command(s, regiments[this.looks++ % regiments.length], seen);
    if (s.elapsed < this.nextShelling || seen.length < 6) return;
    this.nextShelling = s.elapsed + SHELLING;
    shell(s, seen[Math.floor(seen.length / 2)]);
  }
}

function command(s: BattleState, f: Formation, seen: readonly Actor[]): void {
  const [own, hostile] = s.bases;
  const members = membersOf(s, f);
  const center = middleOf(members) ?? own;
  const raiders = seen.filter((enemy) => distance(enemy, own) < HOME);
  const threat = middleOf(raiders);
  if (threat && raiders.length > 8) {
    order(s, f, 'defend', { x: (threat.x + own.x) / 2, y: (threat.y + own.y) / 2 });
    return;
  }
  const enemy = nearestTo(seen, center);
  const opposing = enemy ? seen.filter((other) => distance(other, enemy) < 500).length : 0;
  if ((opposing > 0 && members.length < 40) || opposing > 1.3 * members.length) {
    order(s, f, 'defend', { x: Math.max(own.x + 500, center.x - 300), y: center.y });
  } else {
    const ahead = { x: Math.min(center.x + 700, hostile.x), y: center.y + 0.3 * (hostile.y - center.y) };
    order(s, f, 'advance', enemy ?? ahead);
  }
}

function order(s: BattleState, { id }: Formation, what: 'advance' | 'defend', { x, y }: Point): void {
  M.mapClick(s, x, y, { ids: [id], command: what });
}

function shell(s: BattleState, { x, y }: Point): void {
  M.issue(s, 'fire', '火炮齐射');
  for (let i = 0; i < 6; i++) M.mapClick(s, x + 60 * ((i % 3) - 1), y + 60 * Math.floor(i / 3) - 30);
  M.cancelInput(s);
  M.issue(s, 'fire', '火箭炮');
  for (let i = 0; i < 3 && s.inputMode.kind.startsWith('rocket'); i++) M.mapClick(s, x, y);
  M.cancelInput(s);
}

function membersOf(s: BattleState, { id }: Formation): Actor[] {
  return s.units.filter((u) => u.alive && u.formationId === id);
}
