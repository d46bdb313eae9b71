import { wreckKind } from '../../view/wreckKind';
import { motion } from './actorGait';
import { atlas, TILES } from './atlasPainter';
import { geometry, releaseGeometries, wreckGeometry } from './lowGeometry';
import { paintTexture, releaseTextures, texture, wreckTexture } from './modelTextures';

/** The textured miniatures. Their geometries and textures are shared, and belong to this table until `clear`. */
export const OrvaneRiVoLowModels = {
  TILES,
  geometry,
  texture,
  motion,
  wreckKind,
  wreckGeometry,
  wreckTexture,
  paintTexture,
  atlas,
  clear() {
    releaseGeometries();
    releaseTextures();
  },
};
