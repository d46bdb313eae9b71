import { color, roundRect } from '../screens/compatibility/canvasTools';
import { parachutePose, transportPose } from '../view3d/airlift';
import { camouflageCanvas } from '../view3d/camouflageNet';
import { sample } from '../view3d/defenseGuns';
import { drawMist, mistSites } from '../view3d/groundMist';
import { styles } from '../view3d/renderStyles';
import { terrainMarkup } from '../view3d/terrainMarkup';
import { wreckKind } from '../view3d/wreckKind';

/** What the flat map shares with the 3D view, and the canvas tools that older browsers need. */
export const sceneArt = {
  camouflageCanvas,
  color,
  /** The defence guns of a moment. */
  defenseGuns: sample,
  drawMist,
  mistSites,
  parachutePose,
  roundRect,
  styles,
  terrainMarkup,
  transportPose,
  wreckKind,
};

export type SceneArt = typeof sceneArt;
