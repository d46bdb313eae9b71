import { createCollisionRuntime } from './collisionRuntime';

/** The collision runtime of the phone profile: steers anew in every step. */
export const OrvaneRiVoMobilePhysics = createCollisionRuntime({
  keepsResult: false,
  fieldAtObstaclesOnly: false,
});
