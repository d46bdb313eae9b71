/** The camera's vocabulary, for the rooms that meet the camera only on the page's record. */
export type { Camera } from '../../view3d/camera/camera';
export type * from '../../view3d/camera/cameraTypes';
