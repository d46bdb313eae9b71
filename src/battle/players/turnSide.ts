/** Fields that name a side of the battle. A laboratory has a side for an owner, actors have a player. */
const SIDES = ['team', 'sourceTeam', 'targetTeam', 'capturedBy', 'owner'] as const;

interface OfASide {
  team?: unknown;
  sourceKnown?: unknown;
  known?: unknown;
  enemyKnown?: unknown;
  engineer?: object | null;
  batteries?: readonly object[] | null;
}

/**
 * Players on the right side see themselves as team 0: this turns a copy round that was made for them. Places on the
 * map stay as they are.
 */
export function turnSide<Copy extends object>(copy: Copy): Copy {
  const record = copy as Record<string, unknown> & OfASide;
  for (const name of SIDES) {
    const side = record[name];
    if (side === 0 || side === 1) record[name] = 1 - side;
  }
  // A shot notes only whether the left side knew who fired it. Of his own every player does.
  if (record.sourceKnown !== undefined) record.sourceKnown = record.team === 0;
  const { known, enemyKnown, engineer, batteries } = record;
  if (known !== undefined || enemyKnown !== undefined) {
    record.known = enemyKnown ?? false;
    record.enemyKnown = known ?? false;
  }
  if (engineer) turnSide(engineer);
  for (const battery of batteries ?? []) turnSide(battery);
  return copy;
}
