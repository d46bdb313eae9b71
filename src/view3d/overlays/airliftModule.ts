/*
 * Bundles the airlift overlay with the two functions that pose it.
 */
import { parachutePose, transportPose } from '../../view/airlift';
import { Airlift } from './airlift';

export const OrvaneRiVoAirlift = { Airlift, transportPose, parachutePose };
