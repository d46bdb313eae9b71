/*
 * Passes the class for gusts on under another name.
 */
import { Cinematic } from './particleGusts';

export const OrvaneRiVoCinematic = Cinematic;
