import { cancel, tick } from './supportTick';

export const OrvaneRiVoCoordination = { tick, cancel };
