/*
 * Gathers rendering functions and tables from several modules into one object, with no logic or
 * state of its own.
 */
import { drawMist, mistSites } from '../../view/groundMist';
import { styles } from '../../view/renderStyles';
import { capabilities, samples } from './capabilities';
import { terrainNormals } from './terrainNormals';
import { fogDensity } from './thickFog';

export const OrvaneRiVoRendering = {
  styles,
  capabilities,
  samples,
  mistSites,
  drawMist,
  terrainNormals,
  fogDensity,
};
