import type { JointSector, Point } from '../../records/battleTypes';
import { noise } from './stableNoise';

export interface LineGroup {
  readonly id: string;
  /** The main formation takes the middle of the line. */
  readonly main?: boolean;
  /** Mean y of its members, by which the groups keep their order from top to bottom. */
  readonly centerY: number;
}

export interface LineMember {
  readonly id: string;
  readonly type: string;
  readonly defense?: number;
  readonly escortId?: string | null;
  readonly escortSlot?: number;
}

export interface LineSlot extends Point {
  role: 'line_armor' | 'line_reserve' | 'line_infantry' | 'reserve_escort';
  /** Added to the facing of the line. */
  facing: number;
}

export interface LineLayout {
  slots: Map<string, LineSlot>;
  /** How far the layout reaches behind the line. */
  depth: number;
}

/** The line keeps this distance from the top and the bottom of the battlefield. */
const MARGIN = 60;
/** Room that one vehicle takes along the line, and behind it. */
const VEHICLE_WIDTH = 44;
const VEHICLE_DEPTH = 42;

/** One sector for each group, in the order of the groups. */
export function sectors(groups: readonly LineGroup[], height: number, lineX: number): JointSector[] {
  const span = (height - 2 * MARGIN) / groups.length;
  const slotOf = dealSlots(groups);
  return groups.map((group, i) => {
    const index = slotOf[i];
    return {
      id: group.id,
      index,
      lineX,
      startY: MARGIN + index * span,
      endY: MARGIN + (index + 1) * span,
      centerY: MARGIN + (index + 0.5) * span,
    };
  });
}

/** Main groups take the free slots nearest the middle; the others keep their order from top to bottom. */
function dealSlots(groups: readonly LineGroup[]): number[] {
  const free = groups.map((_, index) => index);
  const slotOf: number[] = [];
  const middle = (groups.length - 1) / 2;
  const others: number[] = [];
  for (let i = 0; i < groups.length; i++) {
    if (!groups[i].main) {
      others.push(i);
      continue;
    }
    let best = 0;
    for (let k = 1; k < free.length; k++) {
      if (Math.abs(free[k] - middle) < Math.abs(free[best] - middle)) best = k;
    }
    slotOf[i] = free.splice(best, 1)[0];
  }
  others.sort((a, b) => groups[a].centerY - groups[b].centerY);
  for (let k = 0; k < others.length; k++) slotOf[others[k]] = free[k];
  return slotOf;
}

/** Armour on a wavy line, a fifth of it in reserve behind, the infantry with its vehicles. */
export function layout(sector: JointSector, members: readonly LineMember[]): LineLayout {
  const slots = new Map<string, LineSlot>();
  const back = placeVehicles(slots, sector, members);
  placeInfantry(slots, sector, members);
  return { slots, depth: back + 160 };
}

/** Answers the depth of the armour in front. */
function placeVehicles(
  slots: Map<string, LineSlot>,
  sector: JointSector,
  members: readonly LineMember[],
): number {
  const { lineX, startY, centerY } = sector;
  const vehicles = members.filter((member) => member.type === 'vehicle').sort(strongestFirst);
  const reserve = vehicles.length >= 5 ? Math.max(1, Math.floor(vehicles.length * 0.2)) : 0;
  const front = vehicles.length - reserve;
  const span = sector.endY - startY;
  const rows = Math.max(1, Math.min(front, Math.floor((span - 40) / VEHICLE_WIDTH)));
  const back = VEHICLE_DEPTH * Math.max(0, Math.ceil(front / rows) - 1);
  const gap = (span - 44) / rows;
  for (let i = 0; i < vehicles.length; i++) {
    const { id } = vehicles[i];
    const mobile = i >= front;
    const j = mobile ? i - front : i;
    const row = j % rows;
    const baseY = mobile
      ? centerY + ((j + 0.5) / reserve - 0.5) * span * 0.65
      : startY + 22 + ((row + 0.5) / rows) * (span - 44);
    const y = baseY + (noise(id, 211) - 0.5) * Math.min(22, gap * 0.28);
    const behind = mobile ? back + 110 : Math.floor(j / rows) * VEHICLE_DEPTH;
    const inward = row < rows / 3 ? 0.12 : row > (2 * rows) / 3 ? -0.12 : 0;
    slots.set(id, {
      x: lineX + curve(y) - behind + (noise(id, 210) - 0.5) * 10,
      y,
      role: mobile ? 'line_reserve' : 'line_armor',
      facing: inward + (noise(id, 212) - 0.5) * 0.1,
    });
  }
  return back;
}

function placeInfantry(
  slots: Map<string, LineSlot>,
  sector: JointSector,
  members: readonly LineMember[],
): void {
  const infantry = members.filter((member) => member.type === 'infantry');
  const span = sector.endY - sector.startY;
  for (let i = 0; i < infantry.length; i++) {
    const { id, escortId, escortSlot = 0 } = infantry[i];
    const jitterX = (noise(id, 213) - 0.5) * 17;
    const jitterY = (noise(id, 214) - 0.5) * 19;
    const escort = escortId ? slots.get(escortId) : undefined;
    if (escort) {
      slots.set(id, {
        x: escort.x - 28 - Math.floor(escortSlot / 3) * 13 + jitterX,
        y: escort.y + ((escortSlot % 3) - 1) * 11 + jitterY,
        role: escort.role === 'line_reserve' ? 'reserve_escort' : 'line_infantry',
        facing: escort.facing,
      });
    } else {
      const y = sector.startY + 20 + ((i + 0.5) / infantry.length) * (span - 40);
      slots.set(id, {
        x: sector.lineX + curve(y) - 35 - (i % 3) * 18 + jitterX,
        y: y + jitterY,
        role: 'line_infantry',
        facing: 0,
      });
    }
  }
}

function strongestFirst(a: LineMember, b: LineMember): number {
  return (b.defense ?? 0) - (a.defense ?? 0) || a.id.localeCompare(b.id);
}

/** How far the line bends forward at a y of the map, so that neighbouring sectors join. */
function curve(y: number): number {
  return 22 * Math.sin(y / 260) + 9 * Math.sin(y / 113 + 0.7);
}
