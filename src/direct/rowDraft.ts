import type { FrameCell, PatchRow } from '../battle/players/frameColumns';

// Rows are put together here and leave as copies of the right length. There are thousands in a second, and a list that
// grows cell by cell leaves twice its size behind.

const draft: [string, ...FrameCell[]] = [''];
let length = 1;

export function beginRow(id: string): void {
  draft[0] = id;
  length = 1;
}

export function addCell(column: number, value: FrameCell): void {
  draft[length] = column;
  draft[length + 1] = value;
  length += 2;
}

/** Cells of the row at hand, its id among them. */
export function rowLength(): number {
  return length;
}

export function finishRow(): PatchRow {
  return draft.slice(0, length) as PatchRow;
}
