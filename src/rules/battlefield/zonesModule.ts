/*
 * Bundles the functions for zone outlines into one object, unchanged.
 */
import { contains, footprint, points, radiusAt, segmentClear } from './zoneFootprints';

export const OrvaneRiVoZones = { footprint, radiusAt, contains, points, segmentClear };
