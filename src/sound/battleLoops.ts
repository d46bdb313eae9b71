import { flightPose, isWitnessed } from '../ai/flyovers/flightCourse';
import type { Actor, BattleState } from '../records/battleTypes';
import { HEIGHT, WIDTH } from '../rules/battlefield/battlefieldLayout';
import { OrvaneRiVoTerrain } from '../rules/battlefield/terrainModule';
import { sample } from '../view/defenseGuns';
import type { AudioEngine } from './audioEngine';
import type { SoundKind } from './soundKinds';
import type { Voice } from './voices';

export interface Motor {
  voice: Voice;
  /** Battle time at which its vehicle was last seen moving. */
  lastMovingAt: number;
}

/** Battle seconds between two looks at all who move. */
const SCAN_INTERVAL = 0.5;
/** A motor runs on for a moment while its vehicle stands. */
const IDLING = 0.7;
const DRIVING = 1;
/** Part of all voices that motors may take: a column on the march would leave none for the shots. */
const MOTORS_SHARE = 2 / 3;
const WALKING = 0.5;
/** Seconds after which an air-show wave is gone. */
const JET_GONE = 11;

/** Whatever sounds for as long as something goes on. */
export function detailSounds(engine: AudioEngine, s: BattleState): void {
  engine.defenseSounds(s);
  if (s.elapsed >= engine.nextMotorScan) {
    engine.nextMotorScan = s.elapsed + SCAN_INTERVAL;
    stopMotors(engine, s);
    startMotors(engine, s);
    stopFoley(engine, s);
    startFoley(engine);
  }
  soundRockets(engine, s);
}

/** The guns that defend barracks and laboratories fire without events of their own. */
export function defenseSounds(engine: AudioEngine, s: BattleState): void {
  const { defenseVoices } = engine;
  const guns = s.phase === 'running' && !s.result ? sample(s, OrvaneRiVoTerrain) : [];
  const firing = new Set<string>();
  for (const { id, active, from } of guns) {
    if (!active) continue;
    firing.add(id);
    const voice = defenseVoices.get(id);
    if (voice && !voice.ended) {
      voice.p = from;
      continue;
    }
    keep(defenseVoices, id, engine.play('ciws', from, { loop: true }));
  }
  for (const [id, voice] of defenseVoices) if (!firing.has(id)) retire(engine, defenseVoices, id, voice);
}

function keep(voices: Map<string, Voice>, key: string, voice: Voice | null): void {
  if (voice) voices.set(key, voice);
  else voices.delete(key);
}

function retire(engine: AudioEngine, voices: Map<string, Voice>, key: string, voice: Voice): void {
  engine.retireVoice(voice);
  voices.delete(key);
}

function speed({ currentSpeed = 0 }: Actor): number {
  return Math.abs(currentSpeed);
}

function hasFreeMotor({ motors, maxConcurrentVoices }: AudioEngine): boolean {
  return motors.size < maxConcurrentVoices * MOTORS_SHARE;
}

function stopMotors(engine: AudioEngine, s: BattleState): void {
  for (const [id, { voice, lastMovingAt }] of engine.motors) {
    const vehicle = s.actorIndex.get(id);
    const stands = vehicle && speed(vehicle) < DRIVING && s.elapsed - lastMovingAt > IDLING;
    // One that drove out of earshot makes room for those who are near.
    const outOfPlace = !hasFreeMotor(engine) && voice.loudness === 0 && !engine.disabledKinds.has('engine');
    if (!voice.ended && vehicle?.alive && !stands && !engine.view.global && !outOfPlace) continue;
    engine.retireVoice(voice);
    engine.motors.delete(id);
  }
}

function startMotors(engine: AudioEngine, s: BattleState): void {
  for (const actor of s.actorIndex.values()) {
    if (speed(actor) <= DRIVING) continue;
    const motor = engine.motors.get(actor.id);
    if (motor) {
      motor.lastMovingAt = s.elapsed;
      continue;
    }
    if (!actor.alive || actor.type !== 'vehicle' || !hasFreeMotor(engine)) continue;
    if (engine.mix('engine', actor).gain <= 0) continue;
    const voice = engine.play('engine', actor, { loop: true, level: 0.35 });
    if (voice) engine.motors.set(actor.id, { voice, lastMovingAt: s.elapsed });
  }
}

function isMoving(actor: Actor): boolean {
  return speed(actor) > WALKING || actor.flying === true;
}

const BREATH = ':detailBreath';

function stopFoley(engine: AudioEngine, s: BattleState): void {
  for (const [key, voice] of engine.details) {
    const id = key.slice(0, key.lastIndexOf(':'));
    const actor = s.actorIndex.get(id);
    const goesOn = key.endsWith(BREATH) || (actor && isMoving(actor));
    if (!voice.ended && actor?.alive && engine.subjects.has(id) && goesOn) continue;
    retire(engine, engine.details, key, voice);
  }
}

/** What one hears of those whom the view shows in close-up. */
function startFoley(engine: AudioEngine): void {
  for (const { actor } of engine.subjects.values()) {
    if (!actor.alive) continue;
    if (isMoving(actor)) startDetail(engine, actor, movementOf(actor));
    if (actor.type === 'infantry' && !actor.modernRole) startDetail(engine, actor, 'detailBreath');
  }
}

function movementOf(actor: Actor): SoundKind {
  if (actor.flying) return 'detailRotor';
  if (actor.type === 'vehicle') return 'detailTracks';
  return actor.modernRole ? 'detailMotor' : 'detailSteps';
}

function startDetail(engine: AudioEngine, actor: Actor, kind: SoundKind): void {
  const key = `${actor.id}:${kind}`;
  if (!engine.details.has(key)) keep(engine.details, key, engine.play(kind, actor, { loop: true }));
}

/** One sound for the whole flight; a rocket that found no room for it stays silent. */
function soundRockets(engine: AudioEngine, s: BattleState): void {
  const { flybys } = engine;
  const rockets = new Set<number>();
  for (const projectile of s.projectiles) {
    if (projectile.kind !== 'rocket') continue;
    const { id, era, from, start } = projectile;
    rockets.add(id);
    if (projectile.impacted || flybys.has(id)) continue;
    flybys.add(id);
    const duration = Math.max(0.02, projectile.duration - (s.elapsed - start));
    engine.play(era === '2030' ? 'rocketJet2030' : 'rocketFlyby', from, { loop: true, duration, projectile });
  }
  for (const id of flybys) if (!rockets.has(id)) flybys.delete(id);
}

/** One that found no room is tried again while it flies. */
export function startJets(engine: AudioEngine, s: BattleState): void {
  for (const wave of s.airshow?.waves ?? []) {
    const age = s.elapsed - wave.start;
    if (age < 0 || age >= JET_GONE || engine.jetWaves.has(wave.id) || !isWitnessed(s, wave)) continue;
    const level = wave.id.endsWith('-0') ? 0.6 : 1;
    const place = flightPose(wave, age, WIDTH, HEIGHT);
    const voice = engine.play(`jet${wave.era}`, place, { airshow: wave, offset: age, level });
    if (voice) engine.jetWaves.set(wave.id, voice);
  }
}
