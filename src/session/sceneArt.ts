import { OrvaneRiVoAirshow } from '../ai/flyovers/airshowModule';
import { color, roundRect } from '../page/canvasTools';
import { patternIndex } from '../rules/loadout/paintPattern';
import { parachutePose, transportPose } from '../view/airlift';
import { camouflageCanvas } from '../view/camouflageNet';
import { sample } from '../view/defenseGuns';
import { drawMist, mistSites } from '../view/groundMist';
import { styles } from '../view/renderStyles';
import { terrainMarkup } from '../view/terrainMarkup';
import { wreckKind } from '../view/wreckKind';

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
