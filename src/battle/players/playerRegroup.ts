import type {
  Actor,
  BattleState,
  Era,
  EraControls,
  Formation,
  PerEra,
  Team,
} from '../../records/battleTypes';
import { copiedFormation } from '../../rules/formations/copiedFormation';
import { isWhole } from '../../rules/outsideRecord';
import { commandView, sync } from '../state/commandView';
import { assignFormation } from '../stations/formationStations';
import { deployJointDefense } from '../stations/jointDefenseLine';
import { sideFormations } from './playerOrders';

export interface RegroupRequest {
  team: Team;
  /** The player's present formations, and his actors of all eras. */
  oldFormations: readonly Formation[];
  actors: Actor[];
  count: number;
  era: Era;
  /** The ids of the new formations begin with it. */
  prefix: string;
  controls: PerEra<EraControls>;
}

/**
 * Divides a player's units of one era into 1 to 5 formations. Answers the list that takes the place of
 * `oldFormations`.
 */
export function regroup(
  s: BattleState,
  { team, oldFormations, actors, count, era, prefix, controls }: RegroupRequest,
): Formation[] {
  if (!isWhole(count, 1, 5) || (era !== '1970' && era !== '2030')) throw new Error('无效编组');
  const retained = oldFormations.filter(isRetained);
  const members = unitsToRegroup(s, { team, oldFormations, actors, era });
  if (members.length === 0) throw new Error('没有可编组的兵团');

  const available = oldFormations.filter((f) => !retained.includes(f));
  const created = Array.from({ length: count }, (_, i) =>
    copiedFormation(available[i] ?? available[0] ?? oldFormations[0], {
      id: freeId(s, `${prefix}_${era}_${i}`, retained),
      era,
      number: i + 1,
      main: i === 0,
      officerId: null,
      officerTactics: null,
      baseGroups: [i],
      formationVersion: 0,
    }),
  );
  shareOut(members, created);
  const view = commandView(s, team, created, controls);
  view.units = actors;
  takeStations(view, era, created);
  sync(s, view);
  return [...retained, ...created];
}

/** On a line of defence they share all of it out anew, where it lies: their sectors were made for as many as before. */
function takeStations(view: BattleState, era: Era, formations: readonly Formation[]): void {
  const line = formations.find((f) => f.jointSector)?.jointTransform;
  if (line) {
    const { x, y, heading, scale } = line;
    deployJointDefense(view, x, era, { y, heading, pocketScale: scale });
  } else {
    for (const f of formations) assignFormation(view, f, f.defenseAnchor);
  }
}

/** The units that a regrouping would divide. */
export function unitsToRegroup(
  s: BattleState,
  { team, oldFormations, actors, era }: Pick<RegroupRequest, 'team' | 'oldFormations' | 'actors' | 'era'>,
): Actor[] {
  if (oldFormations.length === 0) return [];
  const formations = new Map([...sideFormations(s, team), ...oldFormations].map((f) => [f.id, f]));
  return actors.filter((u) => {
    if (u.alive === false || (u.type !== 'vehicle' && u.type !== 'infantry')) return false;
    const f = u.formationId ? formations.get(u.formationId) : undefined;
    if (f && (f.officerId || (f.incoming && oldFormations.includes(f)))) return false;
    return (f?.mixedEra ? f.era : u.era) === era;
  });
}

/** Officers' formations and arriving groups stay as they are. */
function isRetained(f: Formation): boolean {
  return Boolean(f.officerId || f.incoming);
}

function freeId(s: BattleState, id: string, retained: readonly Formation[]): string {
  return retained.some((f) => f.id === id) ? `${id}_player_${s.actorSequence++}` : id;
}

/** Deals the vehicles to the formations from the top of the map to the bottom; escorts go with theirs. */
function shareOut(members: readonly Actor[], formations: readonly Formation[]): void {
  const ids = new Set(members.map((u) => u.id));
  const leaders = members.filter((u) => !u.escortId || !ids.has(u.escortId));
  leaders.sort((a, b) => a.y - b.y || a.x - b.x);
  const formationOf = new Map<string, Formation>();
  for (let i = 0; i < leaders.length; i++) {
    const lane = Math.min(formations.length - 1, Math.floor((i * formations.length) / leaders.length));
    formationOf.set(leaders[i].id, formations[lane]);
  }
  for (const u of members) {
    const f = formationOf.get(u.escortId ?? '') ?? formationOf.get(u.id) ?? formations[0];
    u.formationId = f.id;
    u.reinforcementJoining = false;
    u.joiningNeedsSlot = false;
    u.orphan = false;
    if (u.era !== f.era) f.mixedEra = true;
  }
}
