import type { BattleState, Formation, MovementCommand, Point } from '../../records/battleTypes';
import { bearing, offset } from '../../rules/bearings';
import { distance } from '../../rules/distances';
import type { PersonalTacticalApi } from '../battleServices';

/** A formation in contact with an enemy. */
export interface Engagement {
  s: BattleState;
  f: Formation;
  command: MovementCommand;
  center: Point;
  /** Where the enemy stood when contact was made. */
  enemy: Point;
}

/** Sends the formation where the tactic's stage wants it. False when the tactic has no such stage: it is over. */
export function moveOnContact(
  tactic: string,
  stage: number,
  engagement: Engagement,
  api: PersonalTacticalApi,
): boolean {
  const move = (MOVES.get(tactic) ?? PINCER)[stage];
  if (!move) return false;
  const direction = bearing(engagement.center, engagement.enemy);
  const { to, wings, hold } = move(engagement, (from, along, side) => {
    const { x, y } = api.nearest(offset(from, direction, along, side));
    return { x, y };
  });
  const { s, f } = engagement;
  // Whoever holds behind the enemy turns round.
  if (tactic === 'rear' && hold) f.defenseFacing = direction + Math.PI;
  api.move(s, f, to, wings, hold);
  return true;
}

interface Destination {
  to: Point;
  /** Two points between which the squads are shared out. */
  wings?: [Point, Point];
  hold?: boolean;
}

/** A passable point `along` the direction of the enemy and `side` to its right. */
type Place = (from: Point, along: number, side?: number) => Point;
type Move = (engagement: Engagement, place: Place) => Destination;

const standFast: Move = ({ center }) => ({ to: center, hold: true });
const holdBeforeLab: Move = (engagement, place) => ({ to: place(ownLab(engagement), 120), hold: true });
const fallBack: Move = ({ center }, place) => ({ to: place(center, -180) });
const closeIn: Move = ({ enemy }, place) => ({
  to: enemy,
  wings: [place(enemy, 40, -110), place(enemy, 40, 110)],
});
const swingOut: Move = ({ enemy }, place) => ({
  to: enemy,
  wings: [place(enemy, -100, -240), place(enemy, -100, 240)],
});
const spreadWings: Move = ({ center }, place) => ({
  to: center,
  wings: [place(center, 60, -170), place(center, 60, 170)],
});
const strikePast: Move = ({ enemy, command }, place) => ({ to: place(enemy, command === 'rush' ? 220 : 90) });
const goRound: Move = ({ enemy, f }, place) => {
  const odd = (f.number || f.officerId || 1) % 2 === 1;
  return { to: place(enemy, 0, odd ? -280 : 280) };
};
const goBehind: Move = ({ enemy }, place) => ({ to: place(enemy, 240) });
const holdThere: Move = ({ enemy }) => ({ to: enemy, hold: true });

const PINCER: readonly Move[] = [swingOut, closeIn];

/** What each tactic does stage by stage; behind its last stage the formation takes up its own order again. */
const MOVES: ReadonlyMap<string, readonly Move[]> = new Map([
  ['hold', [standFast]],
  ['research', [holdBeforeLab]],
  ['retreat', [fallBack]],
  ['retreat-pincer', [fallBack, closeIn]],
  ['screen', [spreadWings]],
  ['counter', [strikePast]],
  ['rear', [goRound, goBehind, holdThere]],
]);

/** The side's nearest laboratory at work, else its barracks. */
function ownLab({ s, center }: Engagement): Point {
  const team = s.commandTeam ?? 0;
  let nearest: Point | null = null;
  for (const lab of s.research) {
    if (lab.owner !== team || lab.status !== 'researching') continue;
    if (!nearest || distance(lab, center) < distance(nearest, center)) nearest = lab;
  }
  return nearest ?? s.bases[team];
}
