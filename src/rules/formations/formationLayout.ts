import type { FormationInput, FormationMember, FormationOffset } from '../../records/layoutTypes';
import { shapeOffsets } from './shapeOffsets';
import { noise } from './stableNoise';

/** Side of the square that one squad, a vehicle with its soldiers, takes in a tight shape. */
const SQUAD_SPACE = 88;
const RING_SIZE = 6;
const RING_START = Math.PI * 0.45;
const RING_STEP = (Math.PI * 1.1) / 5;

/**
 * The members' places in the formation's own frame, by member id. Vehicles take the places of the shape, and
 * the infantry rings them; the order of the members decides who stands where.
 */
export function layout(
  f: FormationInput,
  members: readonly FormationMember[],
  defending: boolean,
): Map<string, FormationOffset> {
  const offsets = f.shape === '保持' ? keptPlaces(f, members, defending) : squadPlaces(f, members, defending);
  const size = Math.max(0.8, Math.min(2.5, f.pocketScale || 1));
  if (size !== 1) {
    for (const offset of offsets.values()) {
      offset.x *= size;
      offset.y *= size;
    }
  }
  return offsets;
}

function keptPlaces(f: FormationInput, members: readonly FormationMember[], defending: boolean) {
  const places = shapeOffsets(f, members, defending);
  const offsets = new Map<string, FormationOffset>();
  for (let i = 0; i < members.length; i++) offsets.set(members[i].id, places[i]);
  return offsets;
}

function squadPlaces(f: FormationInput, members: readonly FormationMember[], defending: boolean) {
  const vehicles = members.filter((member) => member.type !== 'infantry');
  const anchors = vehicles.length > 0 ? vehicles : members;
  const places = shapeOffsets(f, anchors, defending);
  const offsets = new Map<string, FormationOffset>();
  const growth = Math.sqrt(Math.max(1, members.length / 60));
  for (let i = 0; i < anchors.length; i++) {
    const { id } = anchors[i];
    const offset = places[i];
    spreadAnchor(offset, f.shape, i, anchors.length, growth);
    offset.x += (noise(id, 813) - 0.5) * 10;
    offset.y += (noise(id, 814) - 0.5) * 10;
    offsets.set(id, offset);
  }
  if (vehicles.length > 0) ringInfantry(offsets, members, vehicles, places);
  return offsets;
}

/** Makes room for the soldiers round each vehicle. */
function spreadAnchor(o: FormationOffset, shape: string, index: number, total: number, growth: number): void {
  if (shape === '聚集') {
    const columns = Math.ceil(Math.sqrt(total));
    o.x = (Math.floor(index / columns) - Math.floor(total / columns) / 2) * SQUAD_SPACE;
    o.y = ((index % columns) - (columns - 1) / 2) * SQUAD_SPACE;
  } else if (shape === '避战') {
    o.x = -Math.floor(index / 2) * SQUAD_SPACE;
    o.y = index % 2 ? 48 : -48;
  } else {
    o.x *= growth;
    o.y *= growth;
  }
}

interface Ring {
  vehicle: FormationOffset;
  soldiers: number;
}

/** Six soldiers fill a ring round the rear of their vehicle, the next six a wider one. */
function ringInfantry(
  offsets: Map<string, FormationOffset>,
  members: readonly FormationMember[],
  vehicles: readonly FormationMember[],
  places: readonly FormationOffset[],
): void {
  const rings = places.map((vehicle): Ring => ({ vehicle, soldiers: 0 }));
  const ringOf = new Map<string, Ring>();
  for (let i = 0; i < vehicles.length; i++) ringOf.set(vehicles[i].id, rings[i]);
  let index = 0;
  for (const member of members) {
    if (member.type !== 'infantry') continue;
    const spare = rings[index++ % rings.length];
    const ring = (member.escortId && ringOf.get(member.escortId)) || spare;
    const rank = ring.soldiers++;
    const angle = RING_START + (rank % RING_SIZE) * RING_STEP;
    const radius = 30 + Math.floor(rank / RING_SIZE) * 13;
    offsets.set(member.id, {
      x: ring.vehicle.x + Math.cos(angle) * radius,
      y: ring.vehicle.y + Math.sin(angle) * radius,
      sector: 0,
      role: 'escort',
      pace: ring.vehicle.pace,
    });
  }
}
