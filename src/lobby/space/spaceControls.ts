/*
 * Ties the dialog's buttons and fields to the shared `Space`. A button changes that state, and
 * `refresh` then paints the controls and draws the view from it, so the state comes first and the
 * dialog follows. A changed field writes into the selected cell and draws the view alone.
 * `wireControls` adds listeners and looks up the fields just once, so it needs the finished markup
 * and one call for each dialog.
 */
import { reasonOf } from '../../rules/reasonOf';
import { part } from '../frame/lobbyFrame';
import { markup, setMarkup } from '../markup';
import { addCell, removeCell, saveSpace } from './arrangeCells';
import { cellsOf, noteEdit, type Space, selectedCell, selectFirst } from './space';
import { NUMBERS } from './spaceDialog';
import type { SpaceView } from './spaceScene';

type Field = HTMLInputElement | HTMLSelectElement;

/** Everything around the view of a trophy room. */
export interface SpaceScreen {
  space: Space;
  dialog: HTMLDialogElement;
  view: SpaceView;
}

/** Shows the room and its fields as they are now. */
export function refresh(screen: SpaceScreen): void {
  paintControls(screen);
  screen.view.draw();
}

export function wireControls(screen: SpaceScreen): void {
  const { space, dialog, view } = screen;
  const press = (name: string, work: () => unknown) =>
    part(dialog, name).addEventListener('click', () => {
      work();
      refresh(screen);
    });
  press('previous-wall', () => turnToWall(space, -1));
  press('next-wall', () => turnToWall(space, 1));
  press('enter-cell', () => Object.assign(space, { inside: true }));
  press('leave-cell', () => Object.assign(space, { inside: false }));
  // `addCell` answers '' when it has worked, and that also wipes an older message from the status
  // line.
  press('add-cell', () => say(screen, addCell(space)));
  press('remove-cell', () => removeCell(space));
  // Not through `press`, which would refresh before the service has answered: `save` does so
  // itself afterwards.
  part(dialog, 'save-space').addEventListener('click', () => void save(screen));
  part(dialog, 'open-portal').addEventListener('click', () => location.assign('/play'));
  const list = part<HTMLSelectElement>(dialog, 'cell-list');
  list.addEventListener('change', () => {
    Object.assign(space, { selected: list.value, inside: false });
    refresh(screen);
  });
  for (const field of fieldsIn(dialog)) {
    field.addEventListener('change', () => {
      if (takeProperty(space, field)) view.draw();
    });
  }
  // The count of edits that he was last warned of. With 3 unsaved edits the first press warns and
  // keeps 3, and a second one closes. If a fourth edit comes between them, 4 is not 3 and he is
  // warned again.
  let warnedOf = 0;
  part(dialog, 'close-space').addEventListener('click', () => {
    if (!space.dirty || warnedOf === space.edits) dialog.close();
    else say(screen, '有未保存的布置');
    warnedOf = space.edits;
  });
}

/**
 * Checks no bounds: `paintControls` disables the button at either end, which keeps `wall` from 0
 * to `walls - 1`.
 */
function turnToWall(space: Space, step: number): void {
  space.wall += step;
  selectFirst(space);
}

/** Answers whether the cell has changed. */
function takeProperty(space: Space, field: Field): boolean {
  const cell = selectedCell(space);
  const name = field.dataset.property ?? '';
  if (!cell || !space.record.editable) return false;
  const isNumber = NUMBERS.some(([known]) => known === name);
  // Names in `NUMBERS` are stored as numbers, with 0 for an empty field; the others stay text,
  // with null for ''. So "1.2" in `x` becomes 1.2, and the empty choice of `item` becomes null.
  Object.assign(cell, { [name]: isNumber ? Number(field.value) || 0 : field.value || null });
  noteEdit(space);
  return true;
}

async function save(screen: SpaceScreen): Promise<void> {
  const { space, dialog } = screen;
  if (!space.record.editable) return;
  const button = part<HTMLButtonElement>(dialog, 'save-space');
  button.disabled = true;
  try {
    await saveSpace(space);
    say(screen, '已保存');
    // The dialog may have been closed during the save, and its view is disposed of with it.
    if (dialog.open) refresh(screen);
  } catch (failure) {
    say(screen, reasonOf(failure));
  } finally {
    button.disabled = false;
  }
}

function paintControls({ space, dialog }: SpaceScreen): void {
  const { record, wall, selected, inside } = space;
  const { editable, layout } = record;
  const cell = selectedCell(space);
  const able = (name: string, isAble: boolean) => {
    part<HTMLButtonElement>(dialog, name).disabled = !isAble;
  };
  part(dialog, 'wall-number').textContent = `${wall + 1} / ${layout.walls}`;
  const list = part<HTMLSelectElement>(dialog, 'cell-list');
  setMarkup(
    list,
    markup`${cellsOf(space).map(({ id }, i) => markup`<option value="${id}">${i + 1}</option>`)}`,
  );
  // Has to follow the new options: a select takes only a value that one of them has.
  list.value = selected ?? '';
  for (const field of fieldsIn(dialog)) {
    const value = cell?.[field.dataset.property as keyof typeof cell];
    field.value = String(value ?? '');
    field.disabled = !editable || !cell;
  }
  able('add-cell', editable);
  able('remove-cell', editable);
  able('save-space', editable);
  able('enter-cell', cell !== null);
  able('previous-wall', wall > 0);
  able('next-wall', wall < layout.walls - 1);
  part(dialog, 'leave-cell').hidden = !inside;
  part(dialog, 'open-portal').hidden = !inside || !cell?.portal;
}

function fieldsIn(dialog: HTMLDialogElement): Field[] {
  return [...dialog.querySelectorAll<Field>('[data-property]')];
}

function say({ dialog }: SpaceScreen, text: string): void {
  part(dialog, 'dialog-status').textContent = text;
}
