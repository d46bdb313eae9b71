import type { Actor, Area, BattleState, Salvo } from '../../records/battleTypes';
import { bearing, wrap } from '../../rules/bearings';
import { clamp } from '../../rules/clamp';
import { distance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { emit } from '../events/eventLog';
import { aimReady } from '../fire/aiming';
import { launch } from '../fire/launchProjectile';
import { endJourney, isTravelling } from '../motion/journey';
import { routeTo } from '../motion/routeRequests';
import { setActiveEra } from '../opening/formationGroups';
import { ROCKET_DURATION, ROCKET_RELOAD, ROCKET_ROUNDS } from '../state/battleTables';
import { ownedSupport } from '../state/forces';
import { rearPosition } from './supportSupply';

/** Seconds in which a crew turns the launcher to an ordered area, and in which it doesn't run from enemies. */
const PREPARATION = 1.6;
const GRACE = 2.1;
/** A launcher that hasn't moved for this long on its way looks for another place. */
const STANDSTILL_SECONDS = 5;
const RETRY_PERIOD = 2;
/** The place that a launcher fires at, as its crew's aim knows it. */
const AIM_KEY = 'rocket-area';

type Preparation = NonNullable<Actor['manualPrepare']>;

/** One step of a launcher: reload, prepare, fire and move on. */
export function tickRocket(s: BattleState, u: Actor): void {
  if (!u.alive) return;
  const rounds = reloadLauncher(s, u);
  const { manualPrepare: order, pendingFireArea: area } = u;
  if (order && area && !finishPreparation(s, u, order, area, rounds)) return;
  if (u.salvo) standStill(s, u);
  if (u.reaction) return;
  if (isTravelling(u)) {
    if (isStuck(s, u)) {
      relocateRocket(s, u);
      // On the way to every new place it would wait for the guns around it again, and never get out.
      u.physicsProgressDistance = distance(u, u.goal);
    }
    return;
  }
  takePosition(s, u, rounds);
  if (!u.salvo && u.pendingFireArea && rounds >= 1) startRocketSalvo(s, u, u.pendingFireArea);
  if (u.salvo) fireSalvo(s, u, u.salvo);
  else if ((u.supportStage === 'waiting_position' || u.blocked) && due(s.elapsed, u.retryPositionAt)) {
    relocateRocket(s, u);
  }
}

/** Reloads the launcher up to now and answers the whole rounds in it. */
export function reloadLauncher(s: BattleState, u: Actor): number {
  const now = s.elapsed;
  let rounds = u.ammunition ?? ROCKET_ROUNDS;
  if (!u.salvo) {
    const reloaded = ((now - (u.ammoUpdatedAt ?? now)) * ROCKET_ROUNDS) / ROCKET_RELOAD;
    rounds = Math.min(ROCKET_ROUNDS, rounds + reloaded);
  }
  u.ammunition = rounds;
  u.ammoUpdatedAt = now;
  u.readyAt = now + ((ROCKET_ROUNDS - rounds) * ROCKET_RELOAD) / ROCKET_ROUNDS;
  return Math.floor(rounds + 1e-8);
}

/** A player's order: the launcher stops and prepares, or turns a running salvo to the new area. */
export function requestRocketFire(s: BattleState, u: Actor, area: Area): void {
  reloadLauncher(s, u);
  u.lastFireArea = copyArea(area);
  if (u.salvo) {
    retarget(s, u, u.salvo, area);
    return;
  }
  const now = s.elapsed;
  u.reaction = null;
  endJourney(s, u);
  u.goal = { x: u.x, y: u.y };
  u.pendingFireArea = copyArea(area);
  const readyAt = now + PREPARATION;
  u.manualPrepare = { start: now, readyAt, heading: u.aimHeading ?? u.heading ?? 0 };
  u.manualFireGraceUntil = now + GRACE;
  u.supportStage = 'preparing';
  emit(s, 'rocket_order_queued', { readyAt });
}

/** Fires all rounds in the launcher at an area, if it stands and isn't busy. */
export function startRocketSalvo(s: BattleState, u: Actor, area: Area): boolean {
  if (!u.alive || u.reaction || u.salvo || isTravelling(u)) return false;
  const total = reloadLauncher(s, u);
  if (total < 1) return false;
  u.pendingFireArea = null;
  u.salvo = {
    id: newSalvoId(s),
    start: s.elapsed,
    sent: 0,
    total,
    duration: ROCKET_DURATION,
    area: copyArea(area),
    nextShotAt: s.elapsed,
  };
  u.lastFireArea = copyArea(area);
  u.supportStage = 'firing';
  emit(s, 'rocket_salvo_started', { rounds: total, duration: ROCKET_DURATION });
  return true;
}

export function stopRocketFire(u: Actor): boolean {
  if (u?.type !== 'rocket' || !u.alive) return false;
  u.salvo = null;
  u.pendingFireArea = null;
  u.manualPrepare = null;
  return true;
}

/** Lets the player's next tap on the map aim one of his launchers. */
export function selectRocket(s: BattleState, id: string): boolean {
  if (s.phase !== 'running') return false;
  const launcher = ownedSupport(s).find((u) => u.id === id);
  if (launcher?.type !== 'rocket' || !launcher.alive) return false;
  if (launcher.era !== s.activeEra) setActiveEra(s, launcher.era);
  s.inputMode = { kind: 'rocket', id };
  return true;
}

/** Shoot and scoot: the enemy has seen where the rockets came from. */
function relocateRocket(s: BattleState, u: Actor): void {
  const from = { x: u.x, y: u.y };
  const target = rearPosition(s, u.id, from, u.team);
  u.retryPositionAt = s.elapsed + RETRY_PERIOD;
  u.relocationLastProgress = s.elapsed;
  if (!target) {
    u.supportStage = 'waiting_position';
    return;
  }
  u.supportStage = 'relocating';
  u.previousPosition = from;
  routeTo(s, u, target);
  u.moveSpeed = 34;
  emit(s, 'rocket_relocating', { from, target });
}

/** Turns the launcher to the ordered area; true when the order has been passed on to the salvo. */
function finishPreparation(
  s: BattleState,
  u: Actor,
  order: Preparation,
  area: Area,
  rounds: number,
): boolean {
  const now = s.elapsed;
  const wanted = bearing(u, area);
  const done = clamp((now - order.start) / (order.readyAt - order.start), 0, 1);
  u.aimHeading = order.heading + wrap(wanted - order.heading) * done;
  if (now < order.readyAt - 1e-8) return false;
  u.aimHeading = wanted;
  u.aimTargetKey = AIM_KEY;
  u.aimStableAt = now;
  if (u.reaction || rounds < 1) return false;
  u.manualPrepare = null;
  startRocketSalvo(s, u, area);
  return true;
}

function standStill(s: BattleState, u: Actor): void {
  u.reaction = null;
  if (isTravelling(u)) endJourney(s, u);
}

function isStuck(s: BattleState, u: Actor): boolean {
  return (
    u.supportStage === 'relocating' &&
    s.elapsed - (u.relocationLastProgress ?? s.elapsed) > STANDSTILL_SECONDS
  );
}

function takePosition(s: BattleState, u: Actor, rounds: number): void {
  const stage = u.supportStage;
  if (stage !== 'deploying' && stage !== 'relocating' && stage !== 'evading' && stage !== 'reloading') return;
  u.supportStage = rounds >= 1 ? 'ready' : 'reloading';
  if (stage === 'relocating') emit(s, 'rocket_relocated', { position: { x: u.x, y: u.y } });
}

function fireSalvo(s: BattleState, u: Actor, salvo: Salvo): void {
  const now = s.elapsed;
  const { area } = salvo;
  if (!aimReady(s, u, { id: AIM_KEY, x: area.x, y: area.y })) {
    salvo.nextShotAt = now;
    return;
  }
  while (salvo.sent < salvo.total && holdsRound(u) && now + 1e-8 >= salvo.nextShotAt) {
    launch(s, u, area, 'rocket', now);
    salvo.sent++;
    u.ammunition = Math.max(0, (u.ammunition ?? 0) - 1);
    salvo.nextShotAt += ROCKET_DURATION / Math.max(1, ROCKET_ROUNDS - 1);
  }
  if (salvo.sent >= salvo.total) finishSalvo(s, u, salvo);
}

/** The salvo's rounds were counted as whole ones; what they lack by rounding mustn't hold up the last. */
function holdsRound(u: Actor): boolean {
  return (u.ammunition ?? 0) >= 1 - 1e-6;
}

function finishSalvo(s: BattleState, u: Actor, salvo: Salvo): void {
  u.lastSalvo = { ...salvo, end: s.elapsed };
  u.salvo = null;
  u.ammoUpdatedAt = s.elapsed;
  reloadLauncher(s, u);
  u.salvosCompleted = (u.salvosCompleted ?? 0) + 1;
  emit(s, 'rocket_salvo_complete', { rounds: salvo.sent });
  relocateRocket(s, u);
}

function retarget(s: BattleState, u: Actor, salvo: Salvo, area: Area): void {
  salvo.area = copyArea(area);
  salvo.id = newSalvoId(s);
  salvo.nextShotAt = Math.min(salvo.nextShotAt, s.elapsed + 0.1);
  u.aimHeading = bearing(u, area);
  emit(s, 'rocket_retargeted', { area: copyArea(area) });
}

function newSalvoId(s: BattleState): string {
  return `salvo_${s.actorSequence++}`;
}

function copyArea({ x, y, radius }: Area): Area {
  return { x, y, radius };
}
