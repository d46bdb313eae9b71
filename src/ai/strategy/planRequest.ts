import type { Actor, Formation, Lab, MapSignal, OfficerIntent, Point } from '../../records/battleTypes';

export type KnownEnemy = Pick<Actor, 'x' | 'y' | 'type' | 'hp' | 'maxHp'>;
export type KnownLab = Pick<Lab, 'x' | 'y' | 'health' | 'research'> & { friendly: boolean };

/** What an officer knows when he plans for his formation. */
export interface PlanRequest {
  /** The middle of his formation. */
  center: Point;
  members: readonly Pick<Actor, 'hp' | 'maxHp'>[];
  enemies: readonly KnownEnemy[];
  labs: readonly KnownLab[];
  /** The formations of the same commander. */
  allies: readonly Formation[];
  signals?: readonly MapSignal[];
  /** The own barracks, then the opposing ones. */
  bases: readonly Point[];
  level: number;
  /** Which of the strategies 1 to 6 he may choose. */
  enabled: readonly boolean[];
  /** The officer's id, or the place of a computer group, from 1. */
  number?: number;
  now?: number;
  /** How many formations plan together. */
  cooperation?: number;
  /** Progress along his arrow: 0 before its start, 1 towards its end, 2 done. */
  routeStage?: number;
  previous?: OfficerIntent | null;
  alliedCenter?: ((f: Formation) => Point) | null;
}

/** The request with everything that may be left out. */
export type PlanBrief = PlanRequest &
  Required<Pick<PlanRequest, 'signals' | 'number' | 'now' | 'cooperation' | 'routeStage'>>;

export function briefOf(request: PlanRequest): PlanBrief {
  const { signals = [], number = 1, now = 0, cooperation = 1, routeStage = 0 } = request;
  return { ...request, signals, number, now, cooperation, routeStage };
}
