import { flightPose } from '../ai/flyovers/flightCourse';
import type { BattleState } from '../records/battleTypes';
import { HEIGHT, WIDTH } from '../rules/battlefield/battlefieldLayout';
import { OrvaneRiVoTerrain } from '../rules/battlefield/terrainModule';
import { clamp } from '../rules/clamp';
import { pose } from '../rules/weapons/shotFlight';
import type { AudioEngine } from './audioEngine';
import { startJets } from './battleLoops';
import { isPageHidden } from './soundOutput';
import type { Voice } from './voices';

/** Page ms between two looks at the view, and between two moves of the voices. */
const VIEW_INTERVAL = 200;
const SPATIAL_INTERVAL = 100;

/** One look at the battle on display: what is new is heard, what goes on follows its place. */
export function pump(engine: AudioEngine): void {
  const s = engine.getState();
  if (engine.sleeping || engine.paused || !engine.enabled || isPageHidden()) {
    engine.forgetEvents();
    return;
  }
  if (engine.context?.state !== 'running') return;
  const now = performance.now();
  if (now >= engine.nextViewAt) {
    engine.nextViewAt = now + VIEW_INTERVAL;
    engine.updateView();
  }
  soundEvents(engine, s);
  attempt(engine, () => engine.detailSounds(s));
  startJets(engine, s);
  if (now < engine.nextSpatialAt) return;
  engine.nextSpatialAt = now + SPATIAL_INTERVAL;
  for (const voice of engine.voices) attempt(engine, () => follow(engine, s, voice));
}

function soundEvents(engine: AudioEngine, s: BattleState): void {
  for (const event of s.events) {
    if (event.id <= engine.cursor) continue;
    engine.cursor = event.id;
    attempt(engine, () => engine.event(event, s));
  }
}

/** One sound that fails takes no other with it. */
function attempt(engine: AudioEngine, work: () => void): void {
  try {
    work();
  } catch (error) {
    engine.fail(error);
  }
}

/** Replays and shared battles bring new records for everybody all the time: only ids stay. */
function follow(engine: AudioEngine, s: BattleState, voice: Voice): void {
  const { airshow, projectile, p } = voice;
  if (airshow) {
    voice.p = flightPose(airshow, s.elapsed - airshow.start, WIDTH, HEIGHT);
  } else if (projectile) {
    const shot = s.projectiles.find(({ id }) => id === projectile.id);
    const flown = shot ? clamp((s.elapsed - shot.start) / shot.duration, 0, 1) : 1;
    if (!shot || shot.impacted || flown >= 1) {
      engine.retireVoice(voice);
      return;
    }
    voice.p = pose(shot, flown, OrvaneRiVoTerrain);
  } else if (p.id) {
    voice.p = s.actorIndex.get(p.id) ?? p;
  }
  engine.position(voice);
}
