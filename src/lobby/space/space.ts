import type { SpaceCell, SpaceRecord } from './spaceRules';

export type SpaceRequest = (route: string, method?: string, data?: unknown) => Promise<unknown>;

/** A trophy room on screen. */
export interface Space {
  readonly player: string;
  readonly request: SpaceRequest;
  record: SpaceRecord;
  /** The one that is shown, from 0. */
  wall: number;
  /** The id of a cell, or null. */
  selected: string | null;
  /** The view is from within the selected cell. */
  inside: boolean;
  /** Not all changes are saved. */
  dirty: boolean;
  /** Changes since it was opened: some may come while others are being saved. */
  edits: number;
  /** How far the view is turned, in radians. */
  angle: number;
}

export function cellsOf({ record, wall }: Space): SpaceCell[] {
  return record.layout.cells.filter((cell) => cell.wall === wall);
}

export function selectedCell({ record, selected }: Space): SpaceCell | null {
  return record.layout.cells.find(({ id }) => id === selected) ?? null;
}

export function selectFirst(space: Space): void {
  space.selected = cellsOf(space)[0]?.id ?? null;
  space.inside = false;
}

export function noteEdit(space: Space): void {
  space.dirty = true;
  space.edits += 1;
}
