// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { SetupHandle, SetupMountOptions } from './deploymentTypes';

/** What the dialog needs of the player's account and of the paint editor; the page hands it over. */
export function mountDeployment(options: SetupMountOptions, services: unknown): SetupHandle {
  return {
    reset() {},
    get: () => {
      throw new Error('not built yet: the deployment dialog');
    },
  };
}
