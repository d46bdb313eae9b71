import type { Actor, BattleState, PersonalProfile } from '../../records/battleTypes';
import { ownEntry, setOwnEntry } from '../outsideRecord';
import { unitChoice } from './unitChoice';
import { rosterKey } from './unitTables';

type ProfileHolder = Pick<BattleState, 'personalProfiles'>;
type PersonalBattle = Pick<BattleState, 'personalProfiles' | 'formations' | 'networkEnemyFormations'>;

/** What the personal rules read of an actor, created or about to be. */
type PersonalActor = Partial<
  Pick<
    Actor,
    | 'team'
    | 'era'
    | 'formationId'
    | 'networkOwner'
    | 'originalBaseGroup'
    | 'personalBaseGroup'
    | 'baseGroup'
    | 'personalIndex'
    | 'personalPaint'
  >
>;

/** The loadout that an owner brought into the battle; owners are player ids, "$local" or "$enemy". */
export function profileFor(s: ProfileHolder, owner?: string | null): PersonalProfile | undefined {
  return ownEntry(s.personalProfiles, owner || '$local');
}

export function storeProfile(s: ProfileHolder, owner: string, profile: PersonalProfile): void {
  s.personalProfiles ??= {};
  setOwnEntry(s.personalProfiles, owner, profile);
}

/** The number, 1 to 5, of the regiment whose roster an actor belongs to. */
export function rosterNumber(s: PersonalBattle, actor: PersonalActor): number {
  const formations = actor.team === 1 ? s.networkEnemyFormations : s.formations;
  let main = 0;
  for (const formation of formations ?? []) {
    const number = formation.number ?? 0;
    if (number < 1 || number > 5 || formation.incoming || formation.era !== actor.era) continue;
    if (actor.networkOwner && formation.networkOwner !== actor.networkOwner) continue;
    if (formation.id === actor.formationId) return number;
    if (formation.main && main === 0) main = number;
  }
  const baseGroup = actor.originalBaseGroup ?? actor.personalBaseGroup ?? actor.baseGroup ?? 0;
  return main || (baseGroup % 5) + 1;
}

/** Gives the data of a new actor the unit and the paint that its owner has chosen. */
export function birth<Data extends PersonalActor>(s: PersonalBattle, data: Data): Data {
  const profile = profileFor(s, data.networkOwner || (data.team === 1 ? '$enemy' : '$local'));
  if (!profile) return data;
  const born = { ...data };
  const index = data.personalIndex;
  if (typeof index === 'number' && Number.isInteger(index)) {
    const era = data.era ?? '1970';
    const roster = profile.roster[rosterKey(rosterNumber(s, data), era)];
    Object.assign(born, unitChoice(roster?.[index], era, index));
  }
  if (profile.paint) born.personalPaint = profile.paint;
  return born;
}
