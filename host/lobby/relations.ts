/*
 * Keeps in memory what players are to each other, as one record for each direction. A change gets
 * both records of a pair, so an action can touch the player's own side, the other's, or both; `of`
 * then reads them back for either player.
 */
import { Refusal } from '../route';

/** What one player is to another. */
export interface Relation {
  player: string;
  target: string;
  following: boolean;
  /** "pending": asked for, and not answered yet. */
  friend_state: 'pending' | 'accepted' | null;
}

export interface Relations {
  change(player: string, target: string, action: unknown): void;
  /** All that have to do with a player. */
  of(player: string): Relation[];
}

type Change = (own: Relation, theirs: Relation) => void;

const CHANGES = new Map<unknown, Change>([
  ['follow', (own) => Object.assign(own, { following: true })],
  ['unfollow', (own) => Object.assign(own, { following: false })],
  ['request', askForFriendship],
  ['accept', acceptFriendship],
  ['reject', (_, theirs) => Object.assign(theirs, { friend_state: null })],
  ['remove', part],
]);

export function createRelations(): Relations {
  const relations = new Map<string, Relation>();
  // The order matters: ann to ben and ben to ann are two records. Missing ones are created empty,
  // and `of` leaves out those that say nothing.
  const between = (player: string, target: string): Relation => {
    const key = `${player} ${target}`;
    const relation = relations.get(key) ?? { player, target, following: false, friend_state: null };
    relations.set(key, relation);
    return relation;
  };
  return {
    change(player, target, action) {
      const change = CHANGES.get(action);
      if (!change || player === target) throw new Refusal(400);
      change(between(player, target), between(target, player));
    },
    of: (player) =>
      [...relations.values()].filter(({ player: holder, target, following, friend_state }) => {
        return (holder === player || target === player) && (following || friend_state !== null);
      }),
  };
}

/** Two who ask each other need no answer. */
function askForFriendship(own: Relation, theirs: Relation): void {
  // Ann asks and her record is pending; when Ben asks too, he finds it and both become accepted.
  if (theirs.friend_state) befriend(own, theirs);
  else own.friend_state = 'pending';
}

function acceptFriendship(own: Relation, theirs: Relation): void {
  // Without a request from the other side nothing happens, so nobody can make himself a friend by
  // accepting.
  if (theirs.friend_state) befriend(own, theirs);
}

function befriend(own: Relation, theirs: Relation): void {
  own.friend_state = 'accepted';
  theirs.friend_state = 'accepted';
}

function part(own: Relation, theirs: Relation): void {
  own.friend_state = null;
  theirs.friend_state = null;
}
