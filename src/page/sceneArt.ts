import { OrvaneRiVoAirshow } from '../ai/flyovers/airshowModule';
import { patternIndex } from '../profile/loadout/paintPattern';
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
  /** Jets over the battlefield, and the ground that they light. */
  airshow: OrvaneRiVoAirshow,
  camouflageCanvas,
  color,
  /** The defence guns of a moment. */
  defenseGuns: sample,
  drawMist,
  mistSites,
  parachutePose,
  /** Which colour of a player's paint covers a point. */
  patternIndex,
  roundRect,
  styles,
  terrainMarkup,
  transportPose,
  wreckKind,
};

export type SceneArt = typeof sceneArt;
