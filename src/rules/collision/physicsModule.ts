import { createCollisionRuntime } from './collisionRuntime';

/** The collision runtime of an ordinary battle: saves work on every actor that it steers. */
export const OrvaneRiVoPhysics = createCollisionRuntime({ keepsResult: true, fieldAtObstaclesOnly: true });
