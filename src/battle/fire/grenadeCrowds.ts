import type { Point, Team } from '../../records/battleTypes';
import { columnAt, type PlaceGrid, rowAt, rowEnd, rowStart } from '../../rules/collision/placeGrid';
import { fileActors, opponentGrid, opponentsOf, TargetKind } from './opponents';
import type { CrowdGrid, Target, TargetList } from './targetList';

const BLAST = 20;
const THROW = 400;
/** Up to this distance a throw reaches everybody whom its blast would catch. */
const SURE = 379;
/** A soldier who lies this close is worth a grenade whatever stands around him. */
const CLOSE = 120;
const PRONE_BONUS = 6;
/** Three soldiers, or one who lies close by. */
const WORTH_IT = 6;

/** Cells that a search has put off: the throw doesn't reach all of them, or somebody lies there. */
const putOff: number[] = [];

/**
 * The soldier most worth a grenade from (x, y): two points for everybody it would catch, six if he lies close.
 * Crowds are compared cell by cell, so that a soldier who faces a whole army looks at a few of its men only:
 * at those who could still beat the best of the cells that need no second look.
 */
export function bestCrowd(targets: TargetList, team: Team, x: number, y: number): Target | null {
  const grid = crowdGrid(targets, team);
  if (!grid) return null;
  const { people, crowds, largest, firstPlaces, prone } = grid;
  const { starts, places, columns, cellSize } = people;
  let best = Number.POSITIVE_INFINITY;
  let bestScore = WORTH_IT;
  putOff.length = 0;
  const firstColumn = columnAt(people, x - THROW);
  const lastColumn = columnAt(people, x + THROW);
  const lastRow = rowAt(people, y + THROW);
  for (let row = rowAt(people, y - THROW); row <= lastRow; row++) {
    for (let column = firstColumn; column <= lastColumn; column++) {
      const cell = row * columns + column;
      if (starts[cell] === starts[cell + 1]) continue;
      if (largest[cell] === 0) countCrowds(grid, targets.entries, cell);
      const score = 2 * largest[cell];
      const better = score > bestScore || (score === bestScore && firstPlaces[cell] < best);
      const left = column * cellSize - x;
      const top = row * cellSize - y;
      const lies = prone[cell] === 1 && isClose(left, top, cellSize);
      if (!better && !lies) continue;
      if (lies || !isWithinThrow(left, top, cellSize)) {
        putOff.push(cell);
        continue;
      }
      best = firstPlaces[cell];
      bestScore = score;
    }
  }
  for (const cell of putOff) {
    if (2 * largest[cell] + prone[cell] * PRONE_BONUS < bestScore) continue;
    for (let slot = starts[cell]; slot < starts[cell + 1]; slot++) {
      const dx = people.xs[slot] - x;
      const dy = people.ys[slot] - y;
      const distance = dx * dx + dy * dy;
      if (distance > THROW * THROW) continue;
      const t = targets.entries[places[slot]];
      const bonus = distance <= CLOSE * CLOSE && t.posture === 'prone' ? PRONE_BONUS : 0;
      let score = 2 * crowds[slot] + bonus;
      if (score < bestScore || (score === bestScore && places[slot] >= best)) continue;
      if (distance >= SURE * SURE) {
        // This near to the end of the throw it may not reach all of the crowd.
        score = 2 * countCrowd(grid.blasts, t, x, y);
        if (score < bestScore || (score === bestScore && places[slot] >= best)) continue;
      }
      best = places[slot];
      bestScore = score;
    }
  }
  return Number.isFinite(best) ? targets.entries[best] : null;
}

/** Whether somebody in the cell may be close; `left` and `top` are its corner as seen from the thrower. */
function isClose(left: number, top: number, size: number): boolean {
  const nearX = Math.max(0, left, -left - size);
  const nearY = Math.max(0, top, -top - size);
  return nearX * nearX + nearY * nearY <= CLOSE * CLOSE;
}

/** Whether the throw reaches everybody in the cell and everybody whom a blast there would catch. */
function isWithinThrow(left: number, top: number, size: number): boolean {
  const farX = Math.max(-left, left + size) + BLAST;
  const farY = Math.max(-top, top + size) + BLAST;
  return farX * farX + farY * farY <= THROW * THROW;
}

function crowdGrid(targets: TargetList, team: Team): CrowdGrid | null {
  const filed = targets.crowds[team];
  if (filed) return filed;
  const people = opponentGrid(targets, team, TargetKind.Person);
  if (!people) return null;
  const cells = people.columns * people.rows;
  const grid = {
    people,
    blasts: fileActors(targets.entries, opponentsOf(targets, team).listed[TargetKind.Person], 2 * BLAST),
    crowds: new Uint16Array(people.places.length),
    largest: new Uint16Array(cells),
    firstPlaces: new Int32Array(cells),
    prone: new Uint8Array(cells),
  };
  targets.crowds[team] = grid;
  return grid;
}

function countCrowds(grid: CrowdGrid, entries: readonly Target[], cell: number): void {
  const { people, blasts, crowds, largest, firstPlaces, prone } = grid;
  const { starts, places } = people;
  for (let slot = starts[cell]; slot < starts[cell + 1]; slot++) {
    const t = entries[places[slot]];
    const crowd = countCrowd(blasts, t, t.x, t.y);
    crowds[slot] = crowd;
    if (t.posture === 'prone') prone[cell] = 1;
    if (crowd < largest[cell] || (crowd === largest[cell] && places[slot] > firstPlaces[cell])) continue;
    largest[cell] = crowd;
    firstPlaces[cell] = places[slot];
  }
}

/** The soldiers within the blast at `center` whom a throw from (x, y) reaches. */
function countCrowd(grid: PlaceGrid, center: Point, x: number, y: number): number {
  const { xs, ys } = grid;
  let count = 0;
  const lastRow = rowAt(grid, center.y + BLAST);
  for (let row = rowAt(grid, center.y - BLAST); row <= lastRow; row++) {
    const end = rowEnd(grid, row, center.x, BLAST);
    for (let slot = rowStart(grid, row, center.x, BLAST); slot < end; slot++) {
      const dx = xs[slot] - center.x;
      const dy = ys[slot] - center.y;
      if (dx * dx + dy * dy > BLAST * BLAST) continue;
      const fromX = xs[slot] - x;
      const fromY = ys[slot] - y;
      if (fromX * fromX + fromY * fromY <= THROW * THROW) count++;
    }
  }
  return count;
}
