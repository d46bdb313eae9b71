/*
 * Lists the collision modes as values, for use at run time.
 */
import type { CollisionMode } from '../../records/battleTypes';

export const COLLISION_MODES: readonly CollisionMode[] = ['none', 'basic', 'spatial'];
