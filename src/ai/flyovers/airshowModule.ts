import { drawOverview } from './drawFlyovers';
import { FLEET } from './fleet';
import { flightPose, illuminated, planes, skyTrails } from './flightCourse';
import { scheduleFlyover, updateFlyovers } from './flyoverSchedule';

export const OrvaneRiVoAirshow = {
  FLEET,
  schedule: scheduleFlyover,
  update: updateFlyovers,
  illuminated,
  trails: skyTrails,
  planes,
  flightPose,
  drawOverview,
};
