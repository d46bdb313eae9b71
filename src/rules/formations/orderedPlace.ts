import type { Formation, Point } from '../../records/battleTypes';

/** Where a formation belongs. Whoever digs in on the march keeps his goal, for when he is told to go on. */
export function orderedPlace({ hold, defenseAnchor, goal }: Formation): Point | null {
  return (hold && defenseAnchor) || goal;
}
