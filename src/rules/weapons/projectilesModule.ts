/*
 * Gathers the functions for aiming, mounting, styling and flying shots into one object;
 * `shotStyle` goes by the name `profile` there.
 */
import { defend, markStrength, pose } from './shotFlight';
import { shotStyle, smoky } from './shotStyles';
import { weaponMount } from './weaponMounts';
import { actorHeight, personnelAiming, personnelArmPose, targetPoint, weaponPose } from './weaponPose';

export const OrvaneRiVoProjectiles = {
  actorHeight,
  targetPoint,
  weaponMount,
  weaponPose,
  personnelAiming,
  personnelArmPose,
  profile: shotStyle,
  pose,
  defend,
  smoky,
  markStrength,
};
