/*
 * Lists the two eras in order of time, as readonly.
 */
import type { Era } from '../records/battleTypes';

export const ERAS: readonly Era[] = ['1970', '2030'];
