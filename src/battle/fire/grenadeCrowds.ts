import type { Team } from '../state/battleTypes';
import type { Target, TargetList } from './combatTargets';
import { opponentGrid, TargetKind } from './opponentGrid';
import {
  COLUMNS,
  columnAt,
  filePlaces,
  PLACE_CELL,
  type PlaceGrid,
  rowAt,
  rowEnd,
  rowStart,
} from './placeGrid';

/** Seen enemy soldiers by place, with how many a grenade at each of them would catch. */
export interface CrowdGrid extends PlaceGrid {
  /** Per slot: the soldiers within the blast, himself included. */
  crowds: Uint16Array;
  /** Per cell: its largest crowd, and the place of the first soldier who stands in one. */
  largest: Uint16Array;
  firstPlaces: Int32Array;
}

const BLAST = 20;
const THROW = 400;
/** Soldiers who lie this close are worth a grenade whatever stands around them. */
const CLOSE = 120;
const PRONE_BONUS = 6;
/** Three soldiers, or one who lies close by. */
const WORTH_IT = 6;

/** The soldier whose crowd is most worth a grenade from (x, y): two points a head, six for lying close. */
export function bestCrowd(targets: TargetList, team: Team, x: number, y: number): Target | null {
  const grid = crowdGrid(targets, team);
  const { starts, places, largest, firstPlaces } = grid;
  if (places.length === 0) return null;
  let best = Number.POSITIVE_INFINITY;
  let bestScore = WORTH_IT;
  const lastRow = rowAt(y + THROW);
  const lastColumn = columnAt(x + THROW);
  for (let row = rowAt(y - THROW); row <= lastRow; row++) {
    for (let column = columnAt(x - THROW); column <= lastColumn; column++) {
      const cell = row * COLUMNS + column;
      const people = 2 * largest[cell];
      if (people + PRONE_BONUS < bestScore) continue;
      const nearX = gap(column * PLACE_CELL - x);
      const nearY = gap(row * PLACE_CELL - y);
      const close = nearX * nearX + nearY * nearY <= CLOSE * CLOSE;
      if (!close && people < bestScore) continue;
      if (!close && isWithinThrow(column * PLACE_CELL - x, row * PLACE_CELL - y)) {
        if (people > bestScore || firstPlaces[cell] < best) {
          best = firstPlaces[cell];
          bestScore = people;
        }
        continue;
      }
      for (let slot = starts[cell]; slot < starts[cell + 1]; slot++) {
        const score = scoreOf(grid, slot, targets.entries[places[slot]], x, y);
        if (score < bestScore || (score === bestScore && places[slot] >= best)) continue;
        best = places[slot];
        bestScore = score;
      }
    }
  }
  return Number.isFinite(best) ? targets.entries[best] : null;
}

/** Distance from 0 to the span of a cell that begins at `start`. */
function gap(start: number): number {
  return Math.max(0, start, -start - PLACE_CELL);
}

/** Whether a grenade reaches the whole cell and everybody whom a blast in it would catch. */
function isWithinThrow(left: number, top: number): boolean {
  const farX = Math.max(-left, left + PLACE_CELL) + BLAST;
  const farY = Math.max(-top, top + PLACE_CELL) + BLAST;
  return farX * farX + farY * farY <= THROW * THROW;
}

function scoreOf(grid: CrowdGrid, slot: number, t: Target, x: number, y: number): number {
  const dx = grid.xs[slot] - x;
  const dy = grid.ys[slot] - y;
  const distance = dx * dx + dy * dy;
  if (distance > THROW * THROW) return 0;
  const people = distance < 379 * 379 ? grid.crowds[slot] : countCrowd(grid, slot, x, y, THROW);
  return 2 * people + (t.posture === 'prone' && distance <= CLOSE * CLOSE ? PRONE_BONUS : 0);
}

function crowdGrid(targets: TargetList, team: Team): CrowdGrid {
  const crowds = targets.crowds[team] ?? countCrowds(targets, team);
  targets.crowds[team] = crowds;
  return crowds;
}

function countCrowds(targets: TargetList, team: Team): CrowdGrid {
  const { places: opponents, kinds } = opponentGrid(targets, team);
  const people: number[] = [];
  for (let slot = 0; slot < kinds.length; slot++) {
    if (kinds[slot] === TargetKind.Person) people.push(opponents[slot]);
  }
  const { starts, places, xs, ys } = filePlaces(targets.entries, people);
  const cells = starts.length - 1;
  const grid: CrowdGrid = {
    starts,
    places,
    xs,
    ys,
    crowds: new Uint16Array(places.length),
    largest: new Uint16Array(cells),
    firstPlaces: new Int32Array(cells),
  };
  const { crowds, largest, firstPlaces } = grid;
  for (let cell = 0; cell < cells; cell++) {
    for (let slot = starts[cell]; slot < starts[cell + 1]; slot++) {
      crowds[slot] = countCrowd(grid, slot, xs[slot], ys[slot], BLAST);
      if (crowds[slot] < largest[cell]) continue;
      if (crowds[slot] === largest[cell] && places[slot] > firstPlaces[cell]) continue;
      largest[cell] = crowds[slot];
      firstPlaces[cell] = places[slot];
    }
  }
  return grid;
}

/** The soldiers within the blast of a slot's who are also within `reach` of (x, y). */
function countCrowd(grid: PlaceGrid, slot: number, x: number, y: number, reach: number): number {
  const { xs, ys } = grid;
  const centerX = xs[slot];
  const centerY = ys[slot];
  let count = 0;
  const lastRow = rowAt(centerY + BLAST);
  for (let row = rowAt(centerY - BLAST); row <= lastRow; row++) {
    const end = rowEnd(grid, row, centerX, BLAST);
    for (let other = rowStart(grid, row, centerX, BLAST); other < end; other++) {
      const dx = xs[other] - centerX;
      const dy = ys[other] - centerY;
      if (dx * dx + dy * dy > BLAST * BLAST) continue;
      const fromX = xs[other] - x;
      const fromY = ys[other] - y;
      if (fromX * fromX + fromY * fromY <= reach * reach) count++;
    }
  }
  return count;
}
