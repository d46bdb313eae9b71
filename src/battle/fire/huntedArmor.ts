import type { PerTeam, Team } from '../../records/battleTypes';
import {
  FIELD_PARTS,
  type FieldPart,
  fieldPartAt,
  squaredGap,
  squaredSpan,
} from '../../rules/battlefield/fieldParts';
import { activeTarget, armored, knownTo, teamOf } from './combatTargets';
import type { HuntedArmor, Target, TargetList } from './targetList';

const HUNTING_RANGE = 700;
/** Within this distance of all of a part, a vehicle is in range from anywhere in it, however one rounds. */
const SURE = 699;

/** Of the known enemy armour within range the first in the list, so that a pack goes for one vehicle. */
export function firstArmor(targets: TargetList, team: Team, x: number, y: number): Target | null {
  targets.armor ??= lineUpArmor(targets);
  const armor = targets.armor[team];
  const { places, xs, ys, near } = armor;
  const part = fieldPartAt(x, y);
  const candidates = near[part] ?? candidatesFrom(armor, FIELD_PARTS[part]);
  near[part] = candidates;
  for (const i of candidates) {
    const dx = xs[i] - x;
    const dy = ys[i] - y;
    if (dx * dx + dy * dy <= HUNTING_RANGE * HUNTING_RANGE) return targets.entries[places[i]];
  }
  return null;
}

function candidatesFrom({ xs, ys }: HuntedArmor, part: FieldPart): number[] {
  const candidates: number[] = [];
  for (let i = 0; i < xs.length; i++) {
    if (squaredGap(part, xs[i], ys[i]) > HUNTING_RANGE * HUNTING_RANGE) continue;
    candidates.push(i);
    if (squaredSpan(part, xs[i], ys[i]) <= SURE * SURE) break;
  }
  return candidates;
}

/** Asked for in every step in which a dog looks round, and so without a look at anybody but the vehicles. */
function lineUpArmor({ entries, firstActor, endOfActors }: TargetList): PerTeam<HuntedArmor> {
  const armor: PerTeam<HuntedArmor> = [noArmor(), noArmor()];
  for (let place = firstActor; place < endOfActors; place++) {
    const t = entries[place];
    if (t.type === 'infantry' || !armored(t)) continue;
    const team = teamOf(t) === 0 ? 1 : 0;
    if (!knownTo(t, team) || !activeTarget(t)) continue;
    const { places, xs, ys } = armor[team];
    places.push(place);
    xs.push(t.x);
    ys.push(t.y);
  }
  return armor;
}

function noArmor(): HuntedArmor {
  return { places: [], xs: [], ys: [], near: new Array(FIELD_PARTS.length) };
}
