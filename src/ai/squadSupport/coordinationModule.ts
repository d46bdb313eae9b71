import { cancelSupport, supportFormations } from './supportTick';

export const OrvaneRiVoCoordination = { supportFormations, cancelSupport };
