/*
 * Keeps the shaking, the airlift and the flyovers in step with the battle, one call before each
 * frame. The old shake fades first, then a due echo, new impacts, flights and flyovers may start
 * another through `impulse`. `effectTime` remembers the battle time of the last step and
 * `effectCursor` the last event dealt with; a pause or a reset moves the cursor on, so that
 * nothing is felt late.
 */
import { planes } from '../../ai/flyovers/flightCourse';
import { renderOptions } from '../../page/renderOptions';
import type { BattleState } from '../../records/battleTypes';
import { poseFlyover, removeFlyover } from '../sky/flyoverJets';
import { impulse } from './cameraShake';
import type { Scene } from './scene';

/** Impacts that one feels, with the strength of the jolt. The finale's blasts arrive as rockets. */
const JOLTS: ReadonlyMap<string, number> = new Map([
  ['cannon', 1],
  ['defense_cannon', 1],
  ['artillery', 1],
  ['rocket', 1.2],
  ['demolition', 1],
  ['antitank', 1],
]);
/**
 * Right at the focus these give a shake of 0.4 × 0.75 = 0.3 and 0.65 × 0.75 = 0.49.
 */
const RECON_JOLT = 0.4;
const FLYOVER_JOLT = 0.65;
/** Longest step, in battle seconds. */
const STEP = 0.15;

/** Before each frame: what flies, and what shakes the view. */
export function updateEffects(scene: Scene, state: BattleState, paused: boolean): void {
  if (!scene.ready || scene.suspended) return;
  if (scene.units) scene.units.paused = paused;
  if (renderOptions().effects === false) dropUnitEffects(scene, state);
  if (isDecided(state)) {
    // Only the first frame of a decided battle clears the effects; the later ones find the same
    // state object and just return.
    if (scene.terminalState !== state) resetEffects(scene, state.eventSequence);
    scene.terminalState = state;
    return;
  }
  scene.terminalState = null;
  scene.airlift?.update(state);
  // The first step after a reset has length 0, and so has one where battle time runs backwards. A
  // leap of 2 seconds counts as 0.15, so a single step leaves at least 35% of the shake.
  const dt = scene.effectTime === null ? 0 : Math.min(STEP, Math.max(0, state.elapsed - scene.effectTime));
  scene.effectTime = state.elapsed;
  // Fades before new jolts are added, so that a jolt shows its full strength in its first frame.
  scene.shake *= Math.exp(-7 * dt);
  if (paused || state.phase !== 'running' || document.hidden) {
    scene.shake = 0;
    scene.secondImpulse = null;
    scene.effectCursor = state.eventSequence;
    scene.camera.displayLens = null;
    return;
  }
  feelEcho(scene, state.elapsed);
  // The order is a ranking: a jolt that gets through blocks the others for at least ten seconds,
  // so impacts go before flights, and flights before flyovers.
  feelImpacts(scene, state);
  for (const flight of state.flights) impulse(scene, flight, RECON_JOLT);
  moveFlyovers(scene, state);
}

/** Nothing that is under way shows any more. Battle events up to `cursor` have no effects. */
export function resetEffects(scene: Scene, cursor: number): void {
  scene.airlift?.reset();
  scene.units?.reset();
  scene.frozenUnitsState = null;
  scene.effectCursor = cursor;
  scene.shake = 0;
  scene.effectTime = null;
  // Battle time may start again from 0, and a time left from the battle before would hold back its
  // jolts.
  scene.nextImpulseAt = 0;
  scene.secondImpulse = null;
  scene.camera.displayLens = null;
  for (const flyover of [...scene.flyovers]) removeFlyover(scene, flyover);
}

function isDecided({ phase }: BattleState): boolean {
  return phase === 'victory' || phase === 'defeat' || phase === 'draw';
}

function dropUnitEffects({ units, cinematic }: Scene, state: BattleState): void {
  if (units) {
    units.effectEvents.length = 0;
    units.eventCursor = state.eventSequence;
  }
  cinematic?.cancel();
}

function feelEcho(scene: Scene, now: number): void {
  const { secondImpulse } = scene;
  if (!secondImpulse || now < secondImpulse.at) return;
  // An echo never weakens a stronger shake. After a jolt of 0.75 it brings 0.36, when the first
  // has faded to about 0.08.
  scene.shake = Math.max(scene.shake, secondImpulse.strength);
  scene.secondImpulse = null;
}

function feelImpacts(scene: Scene, state: BattleState): void {
  for (const event of state.events) {
    // Ids up to the cursor were dealt with in earlier frames. Impacts of a kind that `JOLTS` lacks
    // pass without a jolt.
    if (event.id <= scene.effectCursor || event.type !== 'impact') continue;
    const strength = JOLTS.get(event.kind);
    if (strength !== undefined) impulse(scene, event.position, strength);
  }
  scene.effectCursor = state.eventSequence;
}

function moveFlyovers(scene: Scene, state: BattleState): void {
  const flying = planes(state, scene.T.WIDTH, scene.T.HEIGHT);
  for (const plane of flying) {
    if (!scene.flyovers.some(({ id }) => id === plane.id)) scene.addFlyover(plane);
  }
  // Read anew after the adding, so a plane that has just joined the list is posed in this same
  // frame. The copy keeps the loop whole while flyovers are removed.
  for (const flyover of [...scene.flyovers].reverse()) {
    const plane = flying.find(({ id }) => id === flyover.id);
    if (plane) {
      poseFlyover(scene, flyover, plane);
      impulse(scene, flyover, FLYOVER_JOLT);
    } else {
      removeFlyover(scene, flyover);
    }
  }
}
