import type { Era } from '../battle/state/battleTypes';

export const ERAS: readonly Era[] = ['1970', '2030'];
