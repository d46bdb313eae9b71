import type { Actor, Base, BattleState, PerTeam, Point, Team, WeaponKind } from '../../records/battleTypes';
import { isReconnaissance } from '../../rules/combat/reconnaissance';
import { emit } from '../events/eventLog';
import { isAtWork, supplyAvailable } from '../research/supplyEra';
import { engineersAtWork } from '../state/forces';
import { count, isSpent, nobody, type Strength } from '../state/sideStrength';
import { beginFinale } from './battleFinale';
import { evaluateMatch } from './matchResult';

/** Hit points that a damaged barracks regains per second. */
const REPAIR = 5;
const STALEMATE_SECONDS = 30;

/** Decides whether a side has been wiped out, has taken a barracks, or whether nobody can win any more. */
export function updateCapture(s: BattleState, dt: number): void {
  if (!s.matchEnabled || s.phase !== 'running' || s.finale) return;
  const census = countForces(s);
  const [left, right] = census.sides;
  if (left.alive === 0 || right.alive === 0) {
    beginFinale(s, left.alive > 0 ? 0 : right.alive > 0 ? 1 : null, 'annihilation');
    return;
  }
  for (let i = 0; i < s.bases.length; i++) {
    const base = s.bases[i];
    repair(base, dt);
    if (base.capturedBy != null) continue;
    besiege(s, base, census.sieges[i], dt);
    if (s.finale) return;
  }
  watchStalemate(s, census);
}

export function damageBase(s: BattleState, id: string, damage: number, kind?: WeaponKind): boolean {
  const base = s.bases.find((candidate) => candidate.id === id);
  if (!base?.active || s.finale || s.phase !== 'running') return false;
  if (!Number.isFinite(damage) || damage <= 0) return false;
  base.health = Math.max(0, base.health - (kind === 'demolition' ? damage / 5 : damage));
  base.lastHitAt = s.elapsed;
  if (base.health === 0) {
    base.active = false;
    beginFinale(s, otherTeam(base.team), 'barracks_destroyed');
  }
  return true;
}

/** The capture circle of a barracks and who stands in it. */
interface Siege extends Point {
  team: Team;
  reach: number;
  attackers: number;
  defenders: number;
}

interface Census {
  sides: PerTeam<Strength>;
  sieges: Siege[];
}

/** Looks at everybody in every step: numbers only, and no list of its own. */
function countForces(s: BattleState): Census {
  const sides: Census['sides'] = [nobody(), nobody()];
  const sieges = s.bases.map(({ x, y, team, captureRadius }) => {
    return { x, y, team, reach: captureRadius * captureRadius, attackers: 0, defenders: 0 };
  });
  countList(s.units, sides, sieges);
  countList(s.enemies, sides, sieges);
  countList(s.scouts, sides, sieges);
  countList(s.supportUnits, sides, sieges);
  countList(s.autonomous, sides, sieges);
  countList(s.airborneTeams, sides, sieges);
  for (const engineer of engineersAtWork(s)) countInCircles(engineer, sieges);
  return { sides, sieges };
}

function countList(actors: readonly Actor[], sides: Census['sides'], sieges: Siege[]): void {
  for (const a of actors) {
    if (a.alive === false || a.type === 'aircraft') continue;
    count(sides[a.team], a);
    if (!a.airborne) countInCircles(a, sieges);
  }
}

function countInCircles(a: Actor, sieges: Siege[]): void {
  const { x } = a;
  for (const siege of sieges) {
    const dx = x - siege.x;
    // Nearly everybody is too far away in this direction alone.
    if (dx * dx > siege.reach) continue;
    const dy = a.y - siege.y;
    if (dx * dx + dy * dy > siege.reach) continue;
    if (a.flying && a.modernRole !== 'combat_drone' && a.modernRole !== 'helicopter') continue;
    if (a.team === siege.team) siege.defenders++;
    else if (!isReconnaissance(a)) siege.attackers++;
  }
}

function repair(base: Base, dt: number): void {
  if (base.active && base.health < base.maxHealth) {
    base.health = Math.min(base.maxHealth, base.health + REPAIR * dt);
  }
}

/** Progress stops while defenders are about or nobody attacks, and is never lost. */
function besiege(s: BattleState, base: Base, { attackers, defenders }: Siege, dt: number): void {
  const before = base.captureState;
  base.attackers = attackers;
  base.defenders = defenders;
  base.staffBlocked = attackers > 0;
  if (attackers === 0) base.captureState = base.captureProgress > 0 ? 'contested' : 'idle';
  else if (defenders > 0) base.captureState = 'contested';
  else occupy(s, base, dt);
  if (base.captureState !== before) {
    emit(s, 'capture_state', {
      baseId: base.id,
      state: base.captureState,
      progress: base.captureProgress,
    });
  }
}

function occupy(s: BattleState, base: Base, dt: number): void {
  base.captureState = 'capturing';
  base.captureProgress = Math.min(base.captureSeconds, base.captureProgress + dt);
  if (base.captureProgress < base.captureSeconds - 1e-8) return;
  base.captureProgress = base.captureSeconds;
  base.captureState = 'demolition';
  beginFinale(s, otherTeam(base.team), 'barracks_capture');
}

/** Scores a match in which both sides have hardly anybody left and get no more waves. */
function watchStalemate(s: BattleState, { sides }: Census): void {
  if (!sides.every(isSpent) || isSupplied(s) || isBuilding(s)) {
    s.stalemateAt = null;
    return;
  }
  s.stalemateAt ??= s.elapsed + STALEMATE_SECONDS;
  if (s.elapsed + 1e-8 >= s.stalemateAt) evaluateMatch(s, 'stalemate');
}

function isSupplied(s: BattleState): boolean {
  if (s.pendingOwnReinforcement || s.pendingEnemyReinforcement) return true;
  return supplyAvailable(s, 0) || supplyAvailable(s, 1);
}

/** Whether a laboratory has still to be built, also once more. One that was destroyed never comes back. */
function isBuilding({ research }: BattleState): boolean {
  return !research.every((lab) => lab.status === 'destroyed' || isAtWork(lab));
}

function otherTeam(team: Team): Team {
  return team === 0 ? 1 : 0;
}
