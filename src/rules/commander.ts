/** The commander's id as an officer. A player's officers have the ids below it. */
export const COMMANDER = 6;
