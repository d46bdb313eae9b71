/** The camera's vocabulary, for the rooms that meet the camera only on the page's record. */
export type { Camera } from '../../view/camera/camera';
export type * from '../../view/camera/cameraTypes';
