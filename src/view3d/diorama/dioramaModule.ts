/*
 * Gathers the builders of the diorama, and the canvas of the camouflage net, into one object.
 */
import { camouflageCanvas } from '../../view/camouflageNet';
import { box, clearCache } from './boxes';
import { building } from './buildings';
import { classroom } from './classroom';
import { felt } from './felt';

export const OrvaneRiVoDiorama = { box, clearCache, classroom, felt, building, camouflageCanvas };
