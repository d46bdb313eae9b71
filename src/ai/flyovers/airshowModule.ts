import { FLEET } from './fleet';
import { flightPose, illuminated, planes, skyTrails } from './flightCourse';
import { scheduleFlyover, updateFlyovers } from './flyoverSchedule';

/** The flights without their look from above, which a page joins to this table. */
export const OrvaneRiVoAirshow = {
  FLEET,
  schedule: scheduleFlyover,
  update: updateFlyovers,
  illuminated,
  trails: skyTrails,
  planes,
  flightPose,
};
