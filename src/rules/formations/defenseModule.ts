/*
 * Bundles the defence line's layout and sectors into one object.
 */
import { layout, sectors } from './defenseLineLayout';

export const OrvaneRiVoDefense = { sectors, layout };
