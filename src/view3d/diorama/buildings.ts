import { type BufferGeometry, CircleGeometry, Group, Mesh, SphereGeometry } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Team } from '../../records/battleTypes';
import type { BatteryModel, FacilityModel } from '../scene/sceneRecords';
import { type BoxRow, box, MIXED_PAINT, painted, paintedBox } from './boxes';
import { hangNet } from './buildingNet';
import { hideRubble } from './ruins';

/** By these one tells whose building it is. */
const ACCENTS = ['#628b99', '#ad6254'] as const;

/** A barracks or a laboratory on level ground, under its net. x points to the right of the map, y to its top. */
export function building(lab = false, team: Team = 0): FacilityModel {
  const batteries: BatteryModel[] = lab ? [createBattery(team)] : [];
  const model = Object.assign(new Group(), { batteries });
  const accent = ACCENTS[team];
  // What never moves is one shape: eight buildings of single boxes would take more draws than an army.
  const shapes = lab ? [...laboratory(accent).map(paintedBox), ...dish()] : barracks(accent).map(paintedBox);
  const body = new Mesh(mergeGeometries(shapes), MIXED_PAINT);
  body.castShadow = true;
  body.receiveShadow = true;
  model.add(body, ...batteries);
  hangNet(model, lab);
  hideRubble(model, lab);
  return model;
}

function barracks(accent: string): BoxRow[] {
  return [
    [0, 0, -12, 174, 130, 36, '#818a83'], // plinth, deep enough for a slope
    [0, 0, 23, 118, 76, 40, '#c2c5ba'], // hall
    [0, 0, 45, 130, 88, 7, '#65716b'], // roof
    [0, -39, 14, 16, 3, 26, '#384943'], // door
    ...[-43, -25, 25, 43].map((x): BoxRow => [x, -39, 27, 11, 3, 10, '#9bb8ba']), // windows
    [42, 12, 60, 3, 3, 30, '#d1d7cf'], // mast
    [51, 12, 69, 18, 2, 10, accent], // flag
    [-60, 44, 20, 22, 22, 34, '#9da89a'], // side blocks
    [60, 44, 20, 22, 22, 34, '#9da89a'],
    ...[-65, -43, -21, 1, 23].map((x): BoxRow => [x, -52, 7, 17, 9, 10, '#aaa891']), // crates
  ];
}

function laboratory(accent: string): BoxRow[] {
  return [
    [0, 0, -12, 90, 70, 36, '#818a83'], // plinth
    [0, 0, 23, 65, 48, 40, '#c2c5ba'], // hall
    [0, 0, 45, 74, 58, 7, '#65716b'], // roof
    [0, -25, 14, 16, 3, 26, '#384943'], // door
    [-22, -25, 27, 11, 3, 10, '#9bb8ba'], // windows
    [22, -25, 27, 11, 3, 10, '#9bb8ba'],
    [18, 12, 60, 3, 3, 30, '#d1d7cf'], // mast
    [0, -26, 28, 36, 3, 9, accent], // stripe, in front of the net
    [-14, 8, 51, 26, 23, 5, '#688790'], // housing on the roof
  ];
}

/** Half a ball on the mast. Its flat side is closed: one would see through it from behind. */
function dish(): BufferGeometry[] {
  const radius = 12;
  const half = new SphereGeometry(radius, 10, 6, 0, 2 * Math.PI, 0, Math.PI / 2).rotateX(Math.PI / 2);
  const back = new CircleGeometry(radius, 10).rotateX(Math.PI);
  return [half, back].map((shape) => painted(shape.rotateX(0.65).translate(18, 12, 74), '#d4dbd5'));
}

/** From the middle of the roof. */
export const TURRET_ASIDE = 23;

/** The turret stands on the side of the enemy and looks there. */
function createBattery(team: Team): BatteryModel {
  const gun = new Group();
  const turret = Object.assign(new Group(), { gun });
  turret.position.set(team === 1 ? -TURRET_ASIDE : TURRET_ASIDE, 0, 54);
  turret.rotation.z = team === 1 ? Math.PI : 0;
  box(turret, 0, 0, 0, 15, 14, 9, '#657783');
  gun.position.set(3, 0, 3);
  box(gun, 12, 0, 0, 24, 3, 3, '#3f4c50');
  turret.add(gun);
  return turret;
}
