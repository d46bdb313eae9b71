import type { Point } from '../../records/battleTypes';
import type { CameraSnapshot } from '../../view/camera/cameraTypes';
import type { SceneHandle } from '../handles/sceneHandles';

/** CSS pixels, and buffer pixels per unit. */
export interface LayerSize {
  w: number;
  h: number;
  dpr: number;
}

/** World units to CSS pixels of the map shell for the flat layers; the identity in 3D. */
export interface FlatProjection {
  scale: number;
  a: number;
  b: number;
  c: number;
  d: number;
  x: number;
  y: number;
}

/** A place worth a look. `time` in battle seconds. */
export interface HotSpot extends Point {
  label: string;
  priority: number;
  time: number;
}

/** How the view lies in the map shell, and who has the camera. */
export interface ViewState {
  size: LayerSize;
  renderSize: LayerSize;
  fogSize: LayerSize;
  projection: FlatProjection;
  viewLayoutKey: string;
  commandPanelWidth: number;
  /** Where the camera goes when nothing is selected. */
  viewFocus: Point;
  /** The next frame lays the view out again. */
  viewDirty: boolean;
  /** The camera was in 3D when the drawing was last fitted to it. */
  activeView: boolean;
  /** The 3D view of that time. */
  activeViewScene: SceneHandle | null;

  /** The request for the frame that prepares the first 3D view of a battle. */
  openingPreparationFrame: number | null;
  openingCamera: { elapsed: number; from: CameraSnapshot } | null;
  /** Battle time at which events are followed by themselves. */
  openingAutoAt: number | null;
  openingHadInput: boolean;
  battleViewStarted: boolean;
  autoEventsCancelled: boolean;
  manualEventFollow: boolean;
  eventCursor: number;
  latestEvent: HotSpot | null;
  cameraReturn: CameraSnapshot | null;
  mapReturn: CameraSnapshot | null;
  lastEventJump: number;
  lastCameraInput: number;
}

export function viewState(center: Point): ViewState {
  return {
    size: { w: 0, h: 0, dpr: 1 },
    renderSize: { w: 0, h: 0, dpr: 1 },
    fogSize: { w: 0, h: 0, dpr: 1 },
    projection: { scale: 1, a: 1, b: 0, c: 0, d: 1, x: 0, y: 0 },
    viewLayoutKey: '',
    commandPanelWidth: 0,
    viewFocus: center,
    viewDirty: false,
    activeView: false,
    activeViewScene: null,
    openingPreparationFrame: null,
    openingCamera: null,
    openingAutoAt: null,
    openingHadInput: false,
    battleViewStarted: false,
    autoEventsCancelled: false,
    manualEventFollow: false,
    eventCursor: 0,
    latestEvent: null,
    cameraReturn: null,
    mapReturn: null,
    lastEventJump: Number.NEGATIVE_INFINITY,
    lastCameraInput: 0,
  };
}
