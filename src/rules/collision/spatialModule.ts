/*
 * Wraps the grid index class in one object for importers.
 */
import { SpatialIndex } from './spatialIndex';

export const OrvaneRiVoSpatial = { SpatialIndex };
