import type { Lobby } from '../lobby';
import { render } from '../service/render';

const PRESSES = ['pointerdown', 'touchstart', 'mousedown'];
const ENDS = ['pointerup', 'touchend', 'mouseup', 'pointercancel', 'touchcancel', 'click'];
/** ms in which the click of a release comes. */
const CLICK = 450;

export interface PressDeferral {
  /** What was put off is dropped. */
  rest(): void;
  dispose(): void;
}

/** A button under a finger stays where it is: what would paint it anew waits until the press has done its work. */
export function deferWhilePressed(lobby: Lobby, roots: readonly HTMLElement[]): PressDeferral {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const press = ({ target }: Event) => {
    if (!(target instanceof Element) || !target.closest('button')) return;
    clearTimeout(timer);
    lobby.pressing = true;
  };
  const end = ({ type }: Event) => {
    if (!lobby.pressing) return;
    clearTimeout(timer);
    if (type === 'click') lobby.pressing = false;
    const isOver = type === 'click' || type.endsWith('cancel');
    timer = setTimeout(() => flushPress(lobby), isOver ? 0 : CLICK);
  };
  for (const root of roots) for (const type of PRESSES) root.addEventListener(type, press, true);
  for (const type of ENDS) document.addEventListener(type, end, true);
  return {
    rest: () => clearTimeout(timer),
    dispose() {
      clearTimeout(timer);
      for (const root of roots) for (const type of PRESSES) root.removeEventListener(type, press, true);
      for (const type of ENDS) document.removeEventListener(type, end, true);
    },
  };
}

function flushPress(lobby: Lobby): void {
  lobby.pressing = false;
  const { deferredRender, directDeferred } = lobby;
  lobby.deferredRender = null;
  lobby.directDeferred = false;
  if (deferredRender && !lobby.disposed && deferredRender.epoch === lobby.refreshEpoch) {
    render(lobby, deferredRender.next, deferredRender.preview);
  }
  if (directDeferred) lobby.display.direct();
}
