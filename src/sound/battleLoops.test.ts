/*
 * Checks the sounds that last as long as something goes on in the battle: motors, rockets, jets
 * and the queue of machine weapons. Each test edits the battle's records by hand, then lets listen
 * advance battle and output and pump the engine. The engine's own timer is stopped, so nothing is
 * looked at between those steps.
 */
import { beforeEach, expect, test } from 'vitest';
import { create } from '../battle/state/createBattle';
import type { Actor, BattleState, FlyoverWave, Projectile } from '../records/battleTypes';
import { Camera } from '../view/camera/camera';
import { AudioEngine } from './audioEngine';
import { type SilentOutput, silentDevice } from './testing/silentOutput';

const MIDDLE = { x: 2000, y: 1000 };
const JET_SECONDS = 11;
/**
 * Two bytes a sample at 8000 samples a second give a clip of 11 seconds, long enough to outlast
 * the jet test.
 */
const samples = Buffer.alloc(2 * 8000 * JET_SECONDS, 1);
globalThis.OrvaneRiVoRecordings = { jet1970: [{ rate: 8000, pcm: samples.toString('base64') }] };

let battle: BattleState;
let output: SilentOutput;
let engine: AudioEngine;

beforeEach(async () => {
  battle = create(1);
  battle.phase = 'running';
  battle.actorIndex.clear();
  // Somebody out of view: a view of everybody is heard as from far away.
  for (let i = 0; i < 20; i++) drive(`waiting ${i}`, { x: 50, currentSpeed: 0 });
  output = silentDevice();
  const camera = new Camera(4000, 2000);
  camera.layout({ x: 0, y: 0, w: 1000, h: 500 });
  camera.focus({ ...MIDDLE, projection: 'perspective', yaw: 0, pitch: 60 }, 12);
  engine = new AudioEngine(camera, () => battle);
  await engine.unlock();
  // These tests run on real timers; a pump from the interval would come at moments the test
  // doesn't control.
  clearInterval(engine.audioTimer);
});

/** Lets the battle go on; the engine looks at it as often as ever. */
function listen(seconds: number): void {
  for (let i = 0; i < Math.round(seconds * 20); i++) {
    battle.elapsed += 0.05;
    output.play(0.05);
    // Both limits are in page time, which hardly moves while the loop runs. Without setting them
    // back, most pumps would skip the view and the positions.
    Object.assign(engine, { nextViewAt: 0, nextSpatialAt: 0 });
    engine.pump();
  }
}

function drive(id: string, more: Partial<Actor> = {}): void {
  // Each call makes a new record under the same id, as a replay does, so a voice that held on to
  // the old object would stay behind.
  const tank = { id, type: 'vehicle', team: 0, alive: true, currentSpeed: 20, z: 0, ...MIDDLE, ...more };
  battle.actorIndex.set(id, tank as Actor);
}

const heard = () => engine.voices.filter(({ retiring }) => !retiring).map(({ kind }) => kind);

test('a motor follows its vehicle through the new records of a replay, and stops a moment after it', () => {
  drive('a');
  listen(0.1);
  drive('a', { x: 2080 });
  listen(0.1);
  expect(engine.voices[0]).toMatchObject({ kind: 'engine', p: { x: 2080 } });
  drive('a', { currentSpeed: 0 });
  // The scan half a second after the first finds the vehicle standing for 0.5 s, less than the 0.7
  // s a motor idles. The next one finds about 1 s and retires it.
  listen(0.5);
  expect(heard()).toEqual(['engine']);
  listen(1);
  expect(heard()).toEqual([]);
});

test('a column on the march leaves voices for the shots, and those in earshot are heard', () => {
  for (let i = 0; i < 30; i++) drive(`far ${i}`);
  listen(10);
  // Motors may take two thirds of the 15 voices, which is 10 of the 30 vehicles.
  expect(heard()).toHaveLength(10);
  // With all 10 places taken, a scan retires one silent motor; 9 is below the limit, so the other
  // silent ones stay. The free place goes to the near vehicle, because those out of earshot mix to
  // a gain of 0.
  for (let i = 0; i < 30; i++) drive(`far ${i}`, { x: 50 });
  drive('near');
  listen(3);
  expect(engine.motors.has('near')).toBe(true);
});

test('a rocket is heard until it arrives or is shot down', () => {
  const rocket = { id: 1, kind: 'rocket', era: '2030', from: MIDDLE, target: MIDDLE, start: 0, duration: 4 };
  battle.projectiles = [{ ...rocket, impacted: false } as Projectile];
  listen(1);
  expect(heard()).toEqual(['rocketJet2030']);
  // The flight would last 4 seconds, so silence now comes from the missing projectile and not from
  // the end of its duration.
  battle.projectiles = [];
  listen(0.2);
  expect(heard()).toEqual([]);
});

test('jets of the own side drown the battle until they leave, and a spectator hears both sides', () => {
  const wave = { era: '1970', start: 0, latitude: 0.5, faction: 'china', direction: 1 } as const;
  const waves: FlyoverWave[] = [
    { ...wave, id: 'own-0', team: 0 },
    { ...wave, id: 'enemy-0', team: 1 },
  ];
  battle.airshow = { opening: true, modern: false, waves };
  listen(1);
  expect([...engine.jetWaves.keys()]).toEqual(['own-0']);
  // The room beside a jet stays 0 until the last 1.2 seconds of its clip, and this one has played
  // for about one of its 11.
  expect(engine.play('cannon', MIDDLE)).toBeNull();
  battle.network = { spectator: true };
  // The enemy wave was passed over without being marked, so the next look takes it up in
  // mid-flight.
  listen(0.2);
  expect([...engine.jetWaves.keys()]).toEqual(['own-0', 'enemy-0']);
});

test('of the weapons of machines two are heard at a time, and the next when one ends', () => {
  for (let i = 0; i < 4; i++) {
    engine.playSpecial('machineSniper', MIDDLE);
    output.play(0.05);
  }
  expect([heard().length, engine.specialQueue.length]).toEqual([2, 2]);
  // The first shot was asked for 0.52 s ago and the second 0.47 s ago; just the first has ended.
  // Nothing here calls pump, so the end of a voice itself brings on the next in the queue.
  output.play(0.32);
  expect([heard().length, engine.specialQueue.length]).toEqual([2, 1]);
});
