// With these the world server closes a page's line to a battle.

export const BATTLE_CLOSED = 4002;
/** The player has another page in the battle: this one must not come back by itself. */
export const REPLACED = 4001;
/**
 * The page comes back at once, to what is fought in the room by then, and leaves its orders behind. A code of our own:
 * after 1012, with which servers say that they start anew, the same battle may go on.
 */
export const NEXT_BATTLE = 4003;

/** With this one a page closes it: its player has left the battle for good, and nobody has to wait for him. */
export const LEFT_FOR_GOOD = 4004;
