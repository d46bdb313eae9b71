/*
 * Checks the miniatures through their two public tables: models are well formed and cached,
 * muzzles agree with the weapon poses, atlases are shared by paint, designer pictures are accepted
 * or refused, and clearing disposes of everything made. Canvas drawing and picture loading are
 * replaced, so no browser is needed. The stores outlive a single call, so they are emptied after
 * each test.
 */
import { type BufferGeometry, ImageLoader, type Texture, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Actor } from '../../records/battleTypes';
import { modelTextures } from '../../rules/settings/gameSettings';
import { weaponPose } from '../../rules/weapons/weaponPose';
import { OrvaneRiVoLowModels as L } from './lowModels';
import { OrvaneRiVoMiniatures as M } from './miniatures';
import type { DrawnActor } from './modelTypes';

const PAINT = {
  colors: ['#4f7e8c', '#bfe8e2', '#2d4b55'],
  pattern: 'stripe',
  accessories: { heavy: 'ears' },
};

beforeEach(() => {
  // Any property read from this proxy is a function that returns the proxy again, so chained
  // canvas calls run without drawing anything.
  const surface: object = new Proxy({}, { get: () => () => surface });
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => surface }) });
});

afterEach(() => {
  // Clearing comes before the stubs go, so no texture made with the fake canvas is left for the
  // next test.
  L.clear();
  M.clear();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

function lookOf(actor: Partial<DrawnActor>) {
  // The given fields are spread last and override the defaults, so a test names just what differs
  // from a 1970 vehicle of the USA.
  return M.appearance({ type: 'vehicle', era: '1970', faction: 'usa', ...actor }, true);
}

const TANK = lookOf({ role: 'heavy' });
const SOLDIER = lookOf({ type: 'infantry', role: 'rifle' });
const GUN = lookOf({ type: 'artillery' });
const LAUNCHER = lookOf({ type: 'rocket' });
const MACHINE = lookOf({ type: 'infantry', modernRole: 'dog', era: '2030' });

test.each([
  ['tank', TANK, ['hull', 'turret', 'barrel', 'machineGun']],
  ['gun', GUN, ['artillery', 'artilleryTurret', 'artilleryBarrel']],
  ['launcher', LAUNCHER, ['rocket']],
  [
    'soldier',
    SOLDIER,
    ['prone', 'crouched', 'personFar', 'torso', 'helmet', 'leg', 'armL', 'armR', 'weapon'],
  ],
  [
    'flying machine',
    MACHINE,
    ['helicopter', 'drone', 'scoutDrone', 'rotor', 'droneGun', 'dog', 'dogBody', 'dogLeg', 'dogGun'],
  ],
  [
    'crawling machine',
    MACHINE,
    ['frogBody', 'frogLeg', 'ball', 'moto', 'crawler', 'crawlerGun', 'shield', 'shieldPlate'],
  ],
])('every piece of a %s has a sound model', (_, look, kinds) => {
  for (const kind of kinds) {
    for (const distant of [false, true]) {
      const model = L.geometry(kind, look, distant);
      // The second request must return the same object, which shows that near and far models are
      // both kept under their own keys.
      expect(L.geometry(kind, look, distant)).toBe(model);
      expect(model.attributes.position.count, kind).toBeGreaterThan(0);
      // A missing bounding sphere fails here too, since undefined is not a number below 30.
      expect(model.boundingSphere?.radius, kind).toBeLessThan(30);
      // The share is exactly 1 when no triangle is turned inwards or has collapsed to a line.
      expect(outwardFaces(model), kind).toBe(1);
      const places = Array.from(model.attributes.uv.array);
      // Strictly between 0 and 1: no corner may lie on the very edge of the atlas.
      expect(
        places.every((place) => place > 0 && place < 1),
        kind,
      ).toBe(true);
    }
  }
});

/** The share of triangles whose corners turn the way their normals say. */
function outwardFaces({ attributes: { position, normal } }: BufferGeometry): number {
  const [a, b, c, n] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  let outward = 0;
  // Takes three corners in a row as one triangle, so the geometry must carry no index.
  for (let at = 0; at < position.count; at += 3) {
    a.fromBufferAttribute(position, at);
    b.fromBufferAttribute(position, at + 1).sub(a);
    c.fromBufferAttribute(position, at + 2).sub(a);
    // The cross product follows the winding of the corners; a positive dot product means it points
    // to the same side as the stored normal. A triangle without area gives 0 and isn't counted.
    if (b.cross(c).dot(n.fromBufferAttribute(normal, at)) > 0) outward++;
  }
  return (outward * 3) / position.count;
}

test.each<[string, Partial<Actor>, string]>([
  ['barrel', { type: 'vehicle', role: 'heavy', era: '2030', faction: 'europe' }, 'cannon'],
  ['barrel', { type: 'vehicle', role: 'heavy', era: '1970', faction: 'soviet' }, 'cannon'],
  ['artilleryBarrel', { type: 'artillery', era: '1970', faction: 'india' }, 'artillery'],
  ['weapon', { type: 'infantry', role: 'antitank', era: '1970', faction: 'usa' }, 'direct'],
  ['weapon', { type: 'infantry', role: 'machinegun', era: '1970', faction: 'usa' }, 'direct'],
])('shots leave the muzzle of the drawn %s', (kind, fields, weapon) => {
  const actor = { x: 0, y: 0, z: 0, heading: 0, ...fields } as Actor;
  const look = M.appearance(actor, true);
  const { mount } = weaponPose(actor, null, { heightAt: () => 0 }, weapon, 'low', look);
  const model = L.geometry(kind, look);
  model.computeBoundingBox();
  expect(mount.geometry).toBe(kind);
  // With 0 digits toBeCloseTo allows a difference below 0.5 model units between the drawn muzzle
  // and the end of the mount.
  expect(model.boundingBox?.max.x).toBeCloseTo(mount.gx + mount.length, 0);
});

test('an atlas is shared by all who are painted alike, and by nobody else', () => {
  const painted = { role: 'heavy', personalPaint: PAINT } as const;
  // A rifleman and a tank of the same faction and era get the same atlas, although type and role
  // differ.
  expect(L.texture(SOLDIER)).toBe(L.texture(TANK));
  expect(L.texture(lookOf({ ...painted, role: 'ifv' }))).toBe(L.texture(lookOf(painted)));
  const different = [
    {},
    { faction: 'india' },
    { era: '2030' },
    { paint: 'ember' },
    { cinematic: true },
    painted,
  ];
  // Six looks, each with its own change, must give six textures; one shared by mistake would make
  // the set smaller.
  expect(new Set(different.map((actor) => L.texture(lookOf(actor as DrawnActor)))).size).toBe(6);
});

test.each([
  ['textures/models/low/usa/heavy.png', 1024, { loaded: true }],
  ['textures/models/low/usa/heavy.png', 512, { error: '贴图必须为1024×1024 PNG' }],
  ['textures/models/low/../../secret.png', 1024, {}],
  ['https://elsewhere.example/textures/models/low/a.png', 1024, {}],
])('of the picture %s with %d pixels only a fitting one covers a model', async (path, size, told) => {
  vi.spyOn(ImageLoader.prototype, 'load').mockImplementation((_, onLoad) => {
    const picture = { width: size, height: size } as HTMLImageElement;
    // The callback has to come after `texture` has stored its result: a picture that arrives
    // earlier finds no entry under its key and is dropped.
    queueMicrotask(() => onLoad?.(picture));
    return picture;
  });
  const roles = modelTextures.usa['1970'];
  roles.heavy = path;
  const { userData } = L.texture(TANK);
  // The path was read during the call above, so the shared settings can be put back before the
  // picture arrives.
  roles.heavy = '';
  // Lets the queued callback run before the outcome is compared.
  await Promise.resolve();
  expect(userData).toEqual({ sharedLowModel: true, ...told });
});

test('clearing frees everything that was made', () => {
  const painted = lookOf({ role: 'heavy', personalPaint: PAINT });
  const made: (BufferGeometry | Texture)[] = [
    L.geometry('hull', painted),
    L.wreckGeometry('tank'),
    L.texture(painted),
    L.wreckTexture(),
    L.paintTexture(painted),
    M.personalHull(painted),
    M.primitive('brick'),
  ];
  const freed = new Set<unknown>();
  // Geometries and textures both send a dispose event, so the cast to one type is enough to listen
  // to either.
  for (const one of made as BufferGeometry[]) one.addEventListener('dispose', () => freed.add(one));
  L.clear();
  M.clear();
  expect(freed.size).toBe(made.length);
  expect(L.geometry('hull', painted)).not.toBe(made[0]);
});

test('a gait follows the way, and a recoil the shot', () => {
  const walker = { x: 0, y: 0 };
  L.motion(walker, 10);
  walker.x = 5;
  // 5 units in 0.1 seconds make a speed of 50.
  expect(L.motion(walker, 10.1, 10.03)).toMatchObject({
    speed: expect.closeTo(50),
    phase: 1.2,
    recoil: expect.closeTo(1),
  });
  walker.x = 500;
  // A jump of 495 units in 0.9 seconds is expected to count as no speed, while the phase still
  // moves on from 1.2 to 13.2.
  expect(L.motion(walker, 11, 10.5)).toMatchObject({ speed: 0, phase: expect.closeTo(13.2), recoil: 0 });
  // A replay was wound back.
  expect(L.motion(walker, 3, Number.NEGATIVE_INFINITY)).toMatchObject({ speed: 0, phase: 0, recoil: 0 });
});
