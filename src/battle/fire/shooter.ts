import type { ShotTarget } from '../../ai/battleServices';
import type { Actor, GroundPoint, LabBattery, Point } from '../../records/battleTypes';

/** Whoever fires: an actor, the gun of a laboratory, a strongpoint. */
export type Shooter = Point &
  Pick<Actor, 'id'> &
  Partial<Omit<Actor, 'type'>> & { type?: Actor['type'] | LabBattery['type']; labUpgraded?: boolean };

/** What it fires at: a target, a barracks, a laboratory, or a zone on the ground. */
export type Aim = GroundPoint & Partial<ShotTarget> & { radius?: number };
