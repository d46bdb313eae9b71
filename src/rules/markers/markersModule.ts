import { transform } from './dragMarker';
import { atLimit, colors, definitions } from './mapMarkers';
import { shape } from './markerShapes';
import { triangles } from './markerTriangles';
import { hit } from './pickMarker';
import { validate } from './validateMarker';

/** What pages and the battle worker know as `OrvaneRiVoMarkers`. */
export const markersModule = { definitions, colors, validate, shape, triangles, atLimit, hit, transform };
