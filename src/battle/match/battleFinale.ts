import type { Actor, Base, BattleState, Finale, FinalePerformer, Team } from '../../records/battleTypes';
import { heightAt } from '../../rules/battlefield/groundHeight';
import { clamp } from '../../rules/clamp';
import { due } from '../../rules/dueTime';
import { emit } from '../events/eventLog';
import { fireUnit } from '../fire/unitFire';
import { random } from '../state/battleRandom';
import { livingActors } from '../state/forces';
import { evaluateMatch } from './matchResult';

/** Times are compared with this much to spare, so that the size of a step doesn't shift a scene. */
const SPARE = 1e-8;
/** Soldiers this close to the lost barracks can be called on to blow it up. */
const CALL_RANGE = 360;
const WALK_SECONDS = 2.5;

/** The closing scene at the losing barracks. While it plays nothing else moves. */
export function beginFinale(s: BattleState, team: Team | null, reason: Finale['reason']): void {
  const base = s.bases[team === 0 ? 1 : 0];
  const destroyed = reason === 'barracks_destroyed';
  s.finale = {
    baseId: base.id,
    team,
    reason,
    start: s.elapsed,
    performers: destroyed ? [] : choosePerformers(s, team, base),
    complete: false,
    stage: destroyed ? 'wreck' : 'planting',
  };
  if (destroyed) revealAll(s);
  emit(s, 'finale_started', { baseId: base.id, reason, position: { x: base.x, y: base.y } });
}

export function tickFinale(s: BattleState): void {
  const { finale } = s;
  const base = s.bases.find(({ id }) => id === finale?.baseId);
  if (!finale || !base) return;
  finale.age = s.elapsed - finale.start;
  if (finale.reason === 'barracks_destroyed') playDestruction(s, finale, base, finale.age);
  else playDemolition(s, finale, base, finale.age);
}

function revealAll(s: BattleState): void {
  for (const seen of [...livingActors(s), ...s.research, ...s.bases]) {
    seen.known = true;
    seen.enemyKnown = true;
  }
}

/** One to seven soldiers out of the sixteen nearest, drawn by chance. */
function choosePerformers(s: BattleState, team: Team | null, base: Base): FinalePerformer[] {
  const distance = (a: Actor) => Math.hypot(a.x - base.x, a.y - base.y);
  const candidates = livingActors(s)
    .filter((a) => a.team === team && canPerform(a) && distance(a) <= CALL_RANGE)
    .sort((a, b) => distance(a) - distance(b))
    .slice(0, 16);
  const count = Math.min(candidates.length, 1 + Math.floor(random(s) * 7));
  const performers: FinalePerformer[] = [];
  while (performers.length < count) {
    const [{ id, x, y }] = candidates.splice(Math.floor(random(s) * candidates.length), 1);
    const delay = random(s) * 0.6;
    performers.push({ id, x, y, delay, corner: Math.floor(random(s) * 4) });
  }
  return performers;
}

function canPerform(a: Actor): boolean {
  return a.type === 'infantry' && !a.flying && (!a.modernRole || a.modernRole === 'moto');
}

/** The winners shoot at the wreck for three seconds, then it blows up, then the dust settles. */
function playDestruction(s: BattleState, finale: Finale, base: Base, age: number): void {
  if (age < 3 - SPARE) {
    landShots(s);
    if (due(s.elapsed + SPARE, finale.nextFireAt)) {
      finale.nextFireAt = s.elapsed + 0.5;
      fireVolley(s, finale, base);
    }
    return;
  }
  if (finale.stage === 'wreck') {
    finale.stage = 'blast';
    for (let i = 0; i < 6; i++) {
      const x = base.x + (random(s) - 0.5) * 100;
      const y = base.y + (random(s) - 0.5) * 100;
      emit(s, 'impact', { kind: 'rocket', position: { x, y } });
    }
  }
  if (age >= 5 - SPARE) finale.stage = 'quiet';
  if (age >= 7 - SPARE) {
    finale.complete = true;
    base.capturedBy = finale.team;
    evaluateMatch(s);
  }
}

/** Shots still in the air are seen to strike, and harm nobody. */
function landShots(s: BattleState): void {
  for (const p of s.projectiles) {
    if (p.impacted || s.elapsed + SPARE < p.start + p.duration) continue;
    p.impacted = true;
    p.impactedAt = s.elapsed;
    emit(s, 'impact', { projectileId: p.id, kind: p.kind, era: p.era, position: p.target });
  }
}

function fireVolley(s: BattleState, finale: Finale, base: Base): void {
  const target = { ...base, active: true, known: true, enemyKnown: true };
  for (const a of livingActors(s)) {
    if (a.team !== finale.team || a.type === 'artillery' || a.type === 'rocket' || a.modernRole) continue;
    fireUnit(s, a, target);
  }
}

/** Soldiers walk to the corners of the barracks and plant their charges there. */
function playDemolition(s: BattleState, finale: Finale, base: Base, age: number): void {
  for (const performer of finale.performers) {
    const a = s.actorIndex.get(performer.id);
    if (a) walkToCorner(s, a, performer, base, age);
  }
  if (age < 5 - SPARE) return;
  finale.complete = true;
  if (finale.team === null) for (const lost of s.bases) lost.capturedBy = lost.team === 0 ? 1 : 0;
  else base.capturedBy = finale.team;
  base.captureState = 'captured';
  evaluateMatch(s);
}

function walkToCorner(s: BattleState, a: Actor, performer: FinalePerformer, base: Base, age: number): void {
  const dx = base.x + (performer.corner % 2 === 1 ? 60 : -60) - performer.x;
  const dy = base.y + (performer.corner < 2 ? -50 : 50) - performer.y;
  const t = clamp((age - performer.delay) / WALK_SECONDS, 0, 1);
  a.x = performer.x + dx * t;
  a.y = performer.y + dy * t;
  a.z = heightAt(a.x, a.y);
  a.heading = Math.atan2(dy, dx);
  a.posture = t === 1 ? 'crouched' : 'standing';
  if (t === 1 && !performer.planted) {
    performer.planted = true;
    emit(s, 'demolition_installing', { unitId: a.id, position: { x: a.x, y: a.y } });
  }
}
