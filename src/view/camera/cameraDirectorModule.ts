/*
 * Gathers the director class and its shot order in one exported object.
 */
import { Director, MODES } from './cameraDirector';

export const OrvaneRiVoCameraDirector = { Director, MODES };
