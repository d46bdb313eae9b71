import type { Point } from '../../records/battleTypes';

/** A rectangle of the map shell in its pixels. */
export interface ViewRect extends Point {
  w: number;
  h: number;
}

/** Map to screen: w = g·x + h·y + i, screen x = (a·x + c·y + e) / w, screen y = (b·x + d·y + f) / w. */
export interface ViewHomography {
  a: number;
  b: number;
  c: number;
  d: number;
  e: number;
  f: number;
  g: number;
  h: number;
  i: number;
}

export interface ScreenPoint extends Point {
  visible: boolean;
}

export type Projection = 'orthographic' | 'perspective';

/** A view as recordings keep it. Degrees; the pitch is 90 in the overview. */
export interface CameraSnapshot extends Point {
  zoom: number;
  pitch: number;
  yaw: number;
  focalLength: number;
  filmGauge: number;
  projection: Projection;
}

/** What a recording keeps of the view: of the battle on display its camera, of others a plain top view. Degrees. */
export interface RecordedCamera extends Point {
  zoom: number;
  pitch: number;
  yaw: number;
  focalLength?: number;
}

/** Where to look. Without a projection the zoom decides between the overview and the 3D view. */
export interface CameraPose extends Point {
  zoom?: number;
  pitch?: number;
  yaw?: number;
  projection?: Projection;
  /** The move that this pose belongs to is over. */
  done?: boolean;
}
