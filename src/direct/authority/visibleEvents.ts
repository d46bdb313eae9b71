import { turnSide } from '../../battle/players/turnSide';
import type { BattleEvent, BattleEventType } from '../../records/battleEvents';
import type { BattleState, Point } from '../../records/battleTypes';
import { clean } from './publicCopy';
import { maySee } from './seatDisplay';
import type { Viewer } from './seatViews';
import type { Session } from './session';

/** They tell where guns and launchers stand and where they will fire, and name none of them. No page needs them. */
const SECRET: ReadonlySet<BattleEventType> = new Set<BattleEventType>([
  'support_deployed',
  'rocket_relocating',
  'rocket_relocated',
  'rocket_retargeted',
]);

/**
 * The entries of a battle's log that a viewer may read: what concerns units that he sees, and what concerns nobody.
 * `sees` answers for the actors that frames list.
 */
export function visibleEvents(
  session: Session,
  viewer: Viewer,
  after: number,
  sees: (unitId: string) => boolean,
): BattleEvent[] {
  const { s, model } = session;
  let inSight: ((point: Point) => boolean) | null = null;
  const seesPlace = (point: Point) => {
    // A whole look around: hardly any shot needs it.
    inSight ??= model.visibilityQuery(s, viewer.team);
    return inSight(point);
  };
  const visible: BattleEvent[] = [];
  for (const event of s.events) {
    if (event.id <= after || SECRET.has(event.type)) continue;
    const unitId = 'unitId' in event ? event.unitId : null;
    if (!unitId || sees(unitId) || seesLabShot(event, viewer, seesPlace) || seesEngineer(s, unitId, viewer)) {
      visible.push(publicEvent(session, event, viewer));
    }
  }
  return visible;
}

/** The guns of laboratories are no actors: their shots are seen where they are fired. */
function seesLabShot(
  event: BattleEvent,
  { team, spectator }: Viewer,
  seesPlace: (point: Point) => boolean,
): boolean {
  if (event.type !== 'weapon_fired' || event.sourceType !== 'lab_battery') return false;
  return spectator || event.sourceTeam === team || seesPlace(event.position);
}

/** Engineers are in no list of actors: they are seen where they build. */
export function seesEngineer(s: BattleState, id: string, viewer: Viewer): boolean {
  const lab = s.research.find(({ engineer }) => engineer.id === id);
  return lab !== undefined && maySee(s, lab, viewer);
}

function publicEvent({ model }: Session, event: BattleEvent, { team }: Viewer): BattleEvent {
  const copy = clean(event);
  // Whoever fired it may stand where nobody sees him.
  if (copy.type === 'missile_intercepted') delete copy.from;
  if (team === 0) return copy;
  if (copy.type === 'match_finished') Object.assign(copy, model.network.resultForTeam(copy, 1));
  return turnSide(copy);
}
