import { defend, markStrength, pose } from './shotFlight';
import { profile, smoky } from './shotStyles';
import { weaponMount } from './weaponMounts';
import { actorHeight, personnelAiming, personnelArmPose, targetPoint, weaponPose } from './weaponPose';

export const OrvaneRiVoProjectiles = {
  actorHeight,
  targetPoint,
  weaponMount,
  weaponPose,
  personnelAiming,
  personnelArmPose,
  profile,
  pose,
  defend,
  smoky,
  markStrength,
};
