import { setMarkup } from '../markup';
import type { Space, SpaceRequest } from './space';
import { refresh, type SpaceScreen, wireControls } from './spaceControls';
import { spaceMarkup } from './spaceDialog';
import { cleanSpace } from './spaceRules';
import { createSpaceView, type SpaceView } from './spaceScene';
import { turnSpace } from './turnSpace';

/** One room at a time, whichever lobby has opened it. */
let active: HTMLDialogElement | null = null;
/** Grows with every call: a later one goes before those that still load. */
let opening = 0;

/** Shows a player's own room with his trophies. He can arrange it, others look around. */
export async function openSpace(player: string, request: SpaceRequest): Promise<void> {
  opening += 1;
  const own = opening;
  active?.close();
  const record = cleanSpace(await request(`/spaces/${encodeURIComponent(player)}`));
  if (own !== opening) return;
  const { createView } = await loadSceneLibrary();
  if (own !== opening) return;
  const [first] = record.layout.cells;
  show(createView, {
    player,
    request,
    record,
    wall: 0,
    selected: first?.id ?? null,
    inside: false,
    dirty: false,
    edits: 0,
    angle: 0,
  });
}

interface SceneLibrary {
  createView(space: Space): SpaceView;
}

/** It came with the page. Were it to come on demand, it would come here. */
async function loadSceneLibrary(): Promise<SceneLibrary> {
  return { createView: createSpaceView };
}

function show(createView: SceneLibrary['createView'], space: Space): void {
  const view = createView(space);
  const dialog = document.createElement('dialog');
  dialog.className = 'orv-personal-space';
  setMarkup(dialog, spaceMarkup(space.record));
  const stage = dialog.querySelector('.space-stage');
  stage?.append(view.canvas);
  document.body.append(dialog);
  dialog.showModal();

  const screen: SpaceScreen = { space, dialog, view };
  const follow = () => view.resize(stage?.clientWidth ?? 0, stage?.clientHeight ?? 0);
  const observer = typeof ResizeObserver === 'undefined' ? null : new ResizeObserver(follow);
  if (stage) observer?.observe(stage);
  wireControls(screen);
  turnSpace(screen, () => refresh(screen));
  dialog.addEventListener('cancel', (event) => {
    event.preventDefault();
    dialog.querySelector<HTMLElement>('.close-space')?.click();
  });
  dialog.addEventListener('close', () => {
    observer?.disconnect();
    view.dispose();
    dialog.remove();
    if (active === dialog) active = null;
  });
  active = dialog;
  follow();
  refresh(screen);
}
