/*
 * Offers bake from the strata atlas as a member of one object.
 */
import { bake } from './strataAtlas';

export const OrvaneRiVoGeology = { bake };
