import { cellsOf, noteEdit, type Space, selectedCell, selectFirst } from './space';
import { cleanSpace, MOST_CELLS, newCell, PLACES, type SpaceCell } from './spaceRules';

/** A cell that stands this near to a place of the wall has taken it. */
const NEAR = 0.2;

/** Puts a new cell into the lowest free place. Answers what keeps it from that. */
export function addCell(space: Space): string {
  const { record, wall } = space;
  const { cells } = record.layout;
  if (!record.editable || cells.length >= MOST_CELLS) return '';
  const taken = cellsOf(space);
  for (let index = 0; index < PLACES; index += 1) {
    const cell = newCell(newId(), wall, index);
    if (taken.some((other) => isNear(other, cell))) continue;
    cells.push(cell);
    space.selected = cell.id;
    noteEdit(space);
    return '';
  }
  return '此墙面已满';
}

export function removeCell(space: Space): void {
  const { layout, editable } = space.record;
  if (!editable || !selectedCell(space)) return;
  layout.cells = layout.cells.filter(({ id }) => id !== space.selected);
  selectFirst(space);
  noteEdit(space);
}

/** What comes while the room is being saved belongs to the next save. */
export async function saveSpace(space: Space): Promise<void> {
  const { player, request, record, edits } = space;
  const { revision, layout } = record;
  const answer = await request(`/spaces/${encodeURIComponent(player)}`, 'PUT', { revision, layout });
  const saved = cleanSpace(answer);
  if (space.edits === edits) {
    space.record = saved;
    space.dirty = false;
  } else {
    record.revision = saved.revision;
    record.inventory = saved.inventory;
  }
}

function isNear(a: SpaceCell, b: SpaceCell): boolean {
  // In hundredths: 1.2 and 1 are 0.2 apart, whatever their binary digits say.
  const apart = (from: number, to: number) => Math.round(Math.abs(from - to) * 100) / 100;
  return apart(a.x, b.x) < NEAR && apart(a.y, b.y) < NEAR;
}

function newId(): string {
  return `cell-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 9)}`;
}
