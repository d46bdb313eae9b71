import type { FormationInput, FormationMember, FormationOffset } from '../../records/layoutTypes';
import { BAND_ROLES, band, dimensions } from './shapeCatalogue';
import { type Place, shapeRule } from './shapeRules';
import { noise } from './stableNoise';

/** One offset for each member, in the order of the list, by the plain rule of the shape. */
export function shapeOffsets(
  f: FormationInput,
  members: readonly FormationMember[],
  defending: boolean,
): FormationOffset[] {
  const rule = shapeRule(f.shape, defending);
  const offsets: FormationOffset[] = [];
  if (members.length === 0) return offsets;
  const place = survey(f, members);
  const ranks = [0, 0, 0, 0];
  let infantry = 0;
  let station = 0;
  for (let i = 0; i < members.length; i++) {
    const member = members[i];
    const onFoot = member.type === 'infantry';
    place.member = member;
    place.index = i;
    place.onFoot = onFoot;
    place.armIndex = onFoot ? infantry++ : i - infantry;
    place.band = band(member.role);
    place.rank = ranks[place.band]++;
    place.station = station;
    station += columnSpace(member);
    place.a = noise(member.id, 11);
    place.n = noise(member.id, 29);
    place.jitterX = (place.a - 0.5) * (onFoot ? 35 : 20);
    place.jitterY = (place.n - 0.5) * (onFoot ? 32 : 18);
    const offset = { x: 0, y: 0, sector: 0, role: BAND_ROLES[place.band], pace: pace(member.id) };
    rule(offset, place);
    offsets.push(offset);
  }
  return offsets;
}

/** Members of one formation differ a little in speed, so that it doesn't move like one block. */
export function pace(id: string): number {
  return 0.92 + noise(id, 53) * 0.16;
}

/** What holds for the whole formation; the fields of the single member are filled in on the way. */
function survey(f: FormationInput, members: readonly FormationMember[]): Place {
  const bandTotals = [0, 0, 0, 0];
  let infantryTotal = 0;
  let columnLength = 0;
  let sumX = 0;
  let sumY = 0;
  for (const member of members) {
    bandTotals[band(member.role)]++;
    if (member.type === 'infantry') infantryTotal++;
    columnLength += columnSpace(member);
    sumX += member.x;
    sumY += member.y;
  }
  const total = members.length;
  return {
    f,
    total,
    scale: dimensions(f.shape, total).scale,
    bandTotals,
    infantryTotal,
    columnLength,
    centerX: sumX / total,
    centerY: sumY / total,
    member: members[0],
    index: 0,
    onFoot: false,
    armIndex: 0,
    band: 0,
    rank: 0,
    station: 0,
    a: 0,
    n: 0,
    jitterX: 0,
    jitterY: 0,
  };
}

function columnSpace(member: FormationMember): number {
  return member.type === 'infantry' ? 12 : 40;
}
