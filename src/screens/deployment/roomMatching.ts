interface ListedRoom {
  id: string;
  /** How many players stand in it, or who they are. */
  members: number | readonly unknown[];
}

const CAPACITY = 6;

/** Named rooms first, and among equals those that were entered last. */
export function sortRooms<Room extends { named: boolean; joinedAt: number }>(rooms: readonly Room[]): Room[] {
  return [...rooms].sort((a, b) => Number(b.named) - Number(a.named) || b.joinedAt - a.joinedAt);
}

/** Whether the players of two rooms fit into one. */
export function canJoin(own: ListedRoom, other: ListedRoom, capacity = CAPACITY): boolean {
  return own.id !== other.id && size(own) + size(other) <= capacity;
}

function size({ members }: ListedRoom): number {
  return typeof members === 'number' ? members : members.length;
}
