import type { NavigationProfile } from '../../records/battleTypes';
import type { CollisionRuntime } from '../../records/collisionTypes';
import { createCollisionRuntime } from './collisionRuntime';

/** Saves work on every actor that it steers. */
export const desktopRuntime = createCollisionRuntime({ keepSeconds: 0.15 });

/** Steers anew in every step. */
export const phoneRuntime = createCollisionRuntime({ keepSeconds: 0 });

export function runtimeFor(profile: NavigationProfile | undefined): CollisionRuntime {
  return profile === 'mobile-reserved' ? phoneRuntime : desktopRuntime;
}
