import { drawOverview } from './drawFlyovers';
import { FLEET } from './fleet';
import { flightPose, illuminated, planes, trails } from './flightCourse';
import { schedule, update } from './flyoverSchedule';

export const OrvaneRiVoAirshow = {
  FLEET,
  schedule,
  update,
  illuminated,
  trails,
  planes,
  flightPose,
  drawOverview,
};
