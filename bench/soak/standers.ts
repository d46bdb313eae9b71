import { hazardObstacles } from '../../src/ai/danger/hazards';
import type { Actor, BattleState, Point } from '../../src/records/battleTypes';
import { movementProfile } from '../../src/rules/battlefield/movementProfile';
import { navigator } from '../../src/rules/battlefield/routePlanner';
import { isWithin } from '../../src/rules/distances';
import { safePlan } from '../../src/rules/navigation/safeRoutes';

/** Whoever hasn't come further than this in so many seconds stands. */
const STEP = 10;
const STANDSTILL_SECONDS = 12;
/** Dangers come and go: whoever has lost his way looks for another every few seconds. */
const FINDS_HIS_WAY = 4;
/** This near to his goal he has as good as arrived. */
const ARRIVED = 60;
/** A goal that moves further than this is another order. */
const SAME_ORDER = 100;
/** Guns and launchers stand still in all others. */
const ON_THE_MOVE: readonly Actor['supportStage'][] = ['deploying', 'relocating', 'evading'];

interface Stand extends Point {
  since: number;
  /** Since when he is known to have a free way. */
  freeSince: number | null;
  told: boolean;
  goal: Point;
  orders: number;
}

/** Somebody who stands although he has an order and a free way. */
export interface Stander {
  id: string;
  kind: string;
  at: Point;
  goal: Point;
  time: number;
  /** How many orders he got while he stood: an officer in two minds holds up his armour, which has to turn each time. */
  orders: number;
}

/** Watches everybody on the field. */
export class Watch {
  readonly standers: Stander[] = [];
  /** Seconds that actors have spent on the field, and those that they stood. */
  private present = 0;
  private stood = 0;
  private readonly stands = new WeakMap<Actor, Stand>();
  private readonly nav = navigator();

  get share(): number {
    return this.stood / Math.max(1, this.present);
  }

  /** Called once a second. */
  look(s: BattleState): void {
    // Nobody moves any more while the last barracks falls.
    if (s.finale) return;
    for (const list of [s.units, s.enemies, s.scouts, s.supportUnits]) {
      for (const a of list) if (a.alive !== false) this.lookAt(s, a);
    }
    for (const { status, engineer } of s.research) if (status === 'travelling') this.lookAt(s, engineer);
  }

  private lookAt(s: BattleState, a: Actor): void {
    this.present++;
    const stand = this.stands.get(a);
    if (!stand || !wantsToGo(s, a) || !isWithin(a, stand, STEP)) {
      const { x, y, goal } = a;
      const since = s.elapsed;
      this.stands.set(a, { x, y, since, freeSince: null, told: false, goal: { ...goal }, orders: 1 });
      return;
    }
    if (!isWithin(a.goal, stand.goal, SAME_ORDER)) {
      stand.goal = { ...a.goal };
      stand.orders++;
    }
    if (s.elapsed - stand.since < STANDSTILL_SECONDS) return;
    if (stand.told) {
      this.stood++;
      return;
    }
    if (stand.freeSince !== null && s.elapsed - stand.freeSince < FINDS_HIS_WAY) return;
    if (!this.hasFreeWay(s, a)) {
      stand.since = s.elapsed;
      stand.freeSince = null;
      return;
    }
    if (stand.freeSince === null) {
      stand.freeSince = s.elapsed;
      return;
    }
    stand.told = true;
    this.stood += STANDSTILL_SECONDS + FINDS_HIS_WAY;
    const { id, x, y, goal } = a;
    const { orders } = stand;
    this.standers.push({ id, kind: kindOf(a), at: { x, y }, goal: { ...goal }, time: s.elapsed, orders });
  }

  private hasFreeWay(s: BattleState, a: Actor): boolean {
    if (a.flying) return true;
    const type = s.collisionMode === 'none' ? 'ghost' : movementProfile(a);
    return safePlan(this.nav, a, a.goal, type, hazardObstacles(s, a)).reachable;
  }
}

function wantsToGo(s: BattleState, a: Actor): boolean {
  if (!a.goal || isWithin(a, a.goal, ARRIVED)) return false;
  if (a.airborne || a.type === 'aircraft' || a.reaction || a.coverState) return false;
  if (a.type === 'artillery' || a.type === 'rocket') return ON_THE_MOVE.includes(a.supportStage);
  return !fightsWhereHeIs(s, a);
}

/** He has stopped for a fight or for work of his own. */
function fightsWhereHeIs(s: BattleState, a: Actor): boolean {
  if (a.demolition?.startedAt != null || a.armorAssault?.startedAt != null) return true;
  const inFight = a.combatUntil !== undefined && s.elapsed < a.combatUntil;
  if (a.type === 'infantry' && inFight) return true;
  return a.battleSupport?.mode === 'front_defense' && a.stage === 'defend_hold';
}

function kindOf({ modernRole, role, type }: Actor): string {
  return modernRole ?? role ?? type;
}
