/*
 * Gathers noise, layout and the shape tables into one object.
 */
import { layout } from './formationLayout';
import { descriptions, dimensions } from './shapeCatalogue';
import { noise } from './stableNoise';

export const OrvaneRiVoFormations = { noise, layout, dimensions, descriptions };
