/*
 * Publishes the support tick and its cancellation as one object.
 */
import { cancelSupport, supportFormations } from './supportTick';

export const OrvaneRiVoCoordination = { tick: supportFormations, cancel: cancelSupport };
