/*
 * Checks which sounds a battle event asks the engine for, by kind and in order. Each case builds a
 * bare event, sends it through a new engine whose `play` is replaced by a spy, and compares the
 * recorded kinds. No output is opened, so neither loudness nor the limits on how many sounds play
 * at once are covered. The battle and its one tank are shared by all cases.
 */
import { expect, test, vi } from 'vitest';
import { create } from '../battle/state/createBattle';
import type { BattleEvent } from '../records/battleEvents';
import type { Actor } from '../records/battleTypes';
import { surfaceAt } from '../rules/battlefield/groundSurface';
import { Camera } from '../view/camera/camera';
import { AudioEngine } from './audioEngine';

const battle = create(1);
const at = { x: 2000, y: 1000 };
const TANK = { id: 'tank', type: 'vehicle', role: 'tank', era: '2030', faction: 'soviet', ...at } as Actor;
// Events with `unitId: 'tank'` find their actor here, and take from it what they leave out: role,
// type and faction. That is how the 2030 tank gets `cannon2030_soviet`, while a shot without an
// owner falls back to `china`.
battle.actorIndex.set(TANK.id, TANK);

/** What an event asks for, whether there is room for it or not. */
function soundsOf(event: object, closeUp = false): string[] {
  const engine = new AudioEngine(new Camera(4000, 2000), () => battle, { getItem: () => null, setItem() {} });
  const play = vi.spyOn(engine, 'play').mockReturnValue(null);
  if (closeUp) engine.subjects = new Map([[TANK.id, { actor: TANK, level: 1 }]]);
  // The event is spread last, so a case can bring its own position in place of the tank's.
  engine.event({ position: at, ...event } as BattleEvent, battle);
  return play.mock.calls.map(([kind]) => kind);
}

const shot = (kind: string, more = {}) => ({ type: 'weapon_fired', era: '1970', kind, ...more });
const hit = (kind: string, more = {}) => ({ type: 'impact', kind, ...more });

// The rows that expect `metal` depend on a new engine drawing 0.5 or more; a lower draw gives
// `ricochet`.
test.each<[string, object, string[]]>([
  ['a rifle', shot('direct', { sourceRole: 'rifle' }), ['rifle']],
  ['a machine gun', shot('direct', { sourceRole: 'machinegun' }), ['heavyGun']],
  ['a tank', shot('cannon', { sourceType: 'vehicle', sourceRole: 'tank' }), ['cannon']],
  ['a light tank', shot('vehicle_mg', { sourceType: 'vehicle', sourceRole: 'ifv' }), ['autocannon']],
  ['a tank of 2030', shot('cannon', { unitId: 'tank', era: '2030' }), ['cannon2030_soviet']],
  ['a gun of 2030 that nobody owns', shot('antitank', { era: '2030' }), ['cannon2030_china']],
  ['a howitzer', shot('cannon', { sourceType: 'artillery' }), ['artillery']],
  ['a howitzer of 2030', shot('cannon', { sourceType: 'artillery', era: '2030' }), ['artillery2030']],
  ['a grenade', shot('grenade'), ['reload']],
  ['a turret', shot('lab_cannon'), ['labCannon']],
  ['a turret of 2030', shot('lab_cannon', { labUpgraded: true, era: '2030' }), ['labCiws']],
  ['a machine', shot('small_missile', { era: '2030' }), ['microLaunch']],
  ['a rocket that strikes', hit('rocket'), ['barrage']],
  ['a shell that strikes armour', hit('artillery', { material: 'armor' }), ['metal', 'artilleryBlast']],
  ['a bullet that strikes armour', hit('direct', { material: 'armor' }), ['metal']],
  ['a turret that hits the ground', hit('lab_cannon'), ['labEarth']],
  ['a shell of a machine', hit('crawler_round'), ['earthBlast']],
  ['a lost vehicle', { type: 'unit_destroyed', unitType: 'vehicle' }, ['destruction']],
  ['a lost soldier', { type: 'unit_destroyed', unitType: 'infantry' }, []],
])('%s', (_, event, sounds) => {
  expect(soundsOf(event)).toEqual(sounds);
});

test.each([
  ['water', 'water'],
  ['stone', 'stone'],
  ['wet', 'mud'],
  ['dry', 'mud'],
])('a bullet on %s ground', (ground, sound) => {
  // A grid of 200 columns by 200 rows, from (0, 0) to (3980, 1990), searched for the first place
  // with the wanted ground.
  const places = Array.from({ length: 40_000 }, (_, i) => ({
    x: 20 * (i % 200),
    y: 10 * Math.floor(i / 200),
  }));
  const position = places.find(({ x, y }) => surfaceAt(x, y) === ground);
  expect(soundsOf(hit('direct', { position }))).toEqual([sound]);
});

test('beside a tank one hears its gun being served', () => {
  // The order is that of the calls, not of the delays. A vehicle gets `reload` whatever its role.
  const served = ['detailHeavyAction', 'detailBolt', 'detailHeavyCasing', 'reload'];
  expect(soundsOf(shot('cannon', { unitId: 'tank' }), true)).toEqual(['cannon', ...served]);
});
