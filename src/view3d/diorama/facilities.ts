import type { Visible } from '../../page/handles/visible';
import { fogOwn } from '../../page/presentation/fogViews';
import type { Base, BattleState, Lab } from '../../records/battleTypes';
import { weaponPose } from '../../rules/weapons/weaponPose';
import { restingHeading } from '../../view/restingHeading';
import { releaseModel } from '../scene/release';
import type { Scene } from '../scene/scene';
import type { FacilityModel } from '../scene/sceneRecords';
import { updateGroundShadows } from './blobShadows';
import { building, TURRET_ASIDE } from './buildings';
import { dressModel } from './modelDress';
import { charBuilding, FLATTENED, isRuined } from './ruins';

/** Above the ground. */
const FLOOR = 2;

/** Shows barracks and laboratories as the battle has them now. */
export function updateFacilities(scene: Scene, state: BattleState, observed: Visible): void {
  if (scene.suspended || !scene.ready) return;
  let changed = false;
  for (const base of state.bases) {
    const model = facilityModel(scene, `base-${base.team}`, base, false);
    const visible = fogOwn(state, base) || observed(base);
    const ruined = isRuined(base, state);
    if (place(scene, model, base, visible, !ruined)) changed = true;
    charBuilding(model, ruined);
  }
  for (const lab of state.research) {
    const model = facilityModel(scene, `lab-${lab.id}`, lab, true);
    const visible = fogOwn(state, lab) || observed(lab);
    if (place(scene, model, lab, visible, lab.status === 'researching')) changed = true;
    charBuilding(model, lab.status === 'destroyed');
    aimBatteries(scene, model, lab);
  }
  if (changed && scene.renderer) scene.renderer.shadowMap.needsUpdate = true;
  updateGroundShadows(scene, state, observed);
}

function facilityModel(scene: Scene, key: string, { team }: Base | Lab, lab: boolean): FacilityModel {
  const known = scene.facilities.get(key);
  if (known?.userData.team === team) return known;
  // In another battle a site may be the other side's, with its colour and its gun on the other end of the roof.
  if (known) releaseModel(known);
  const model = building(lab, team);
  model.userData.team = team;
  // Until it stands in its place.
  model.visible = false;
  dressModel(scene, model);
  scene.facilities.set(key, model);
  scene.scene.add(model);
  return model;
}

/** Answers whether it looks different from before. */
function place(
  { T }: Scene,
  model: FacilityModel,
  { x, y }: Base | Lab,
  visible: boolean,
  built: boolean,
): boolean {
  const { position, scale } = model;
  const height = built ? 1 : FLATTENED;
  if (position.x === x && position.y === -y && scale.z === height && model.visible === visible) return false;
  position.set(x, -y, T.heightAt(x, y) + FLOOR);
  scale.z = height;
  model.visible = visible;
  return true;
}

/** Turns the gun on the roof to its target; without one it looks to the enemy's side, level. */
function aimBatteries({ T }: Scene, model: FacilityModel, lab: Lab): void {
  for (const [i, turret] of model.batteries.entries()) {
    const battery = lab.batteries?.[i];
    const resting = restingHeading(lab);
    turret.position.x = Math.cos(resting) * TURRET_ASIDE;
    turret.rotation.z = -(battery?.aimHeading ?? resting);
    if (!battery) continue;
    turret.gun.rotation.y = battery.aimPoint
      ? -weaponPose(battery, battery.aimPoint, T, 'lab_cannon').pitch
      : 0;
  }
}
