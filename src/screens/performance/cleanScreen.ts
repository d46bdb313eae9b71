import { isScreenClean, onCleanScreen, setScreenClean } from '../../page/cleanScreen';
import { openDialogs } from '../../page/dialogs';
import { element } from '../../page/pageElements';
import { toolButton } from './toolButton';

/** ms for which the way back is plain to see. */
const SHOWN = 1800;
/** Widths of the button over which a press brings everything back. */
const HOTSPOT = 3;

/** The player's own clean screen. Commands that ask for a point of the map clear it too; the body's class tells both. */
export interface CleanScreen {
  readonly button: HTMLButtonElement;
  restore(): void;
}

interface CleanTools {
  button: HTMLButtonElement;
  /** Shown at first, then fading, but still there for a press. */
  wayBack: HTMLButtonElement;
  /** Over the place of the button, which is not seen in a clean screen. */
  hotspot: HTMLButtonElement;
  dialogs: MutationObserver;
  fading: ReturnType<typeof setTimeout> | undefined;
  /** The screen was cleared from here. */
  entered: boolean;
}

/** `closePanel`: whatever the panel shows would be hidden. */
export function cleanScreen(closePanel: () => void): CleanScreen {
  const tools: CleanTools = {
    button: toolButton('cleanScreen', '清屏', '清屏，再次点击原位置恢复'),
    wayBack: toolButton('cleanRestore', '取消清屏', '恢复清屏前的界面'),
    hotspot: toolButton('cleanHotspot', ''),
    dialogs: new MutationObserver(() => keepWayBackInReach(tools)),
    fading: undefined,
    entered: false,
  };
  const { button, wayBack, hotspot } = tools;
  const restore = () => setScreenClean(false);
  hotspot.className = '';
  hotspot.setAttribute('aria-label', '取消清屏');
  putAway(tools);

  button.addEventListener('click', () => {
    if (isScreenClean()) {
      restore();
      return;
    }
    enter(tools);
    closePanel();
  });
  wayBack.addEventListener('click', restore);
  hotspot.addEventListener('click', restore);
  document.addEventListener('fullscreenchange', () => {
    if (tools.entered) keepWayBackInReach(tools);
  });
  // A command that has its point brings the controls back as well.
  onCleanScreen((clean) => {
    if (clean || !tools.entered) return;
    putAway(tools);
    globalThis.OrvaneRiVoMobile?.showActions?.();
  });
  return { button, restore };
}

function enter(tools: CleanTools): void {
  const { button, wayBack, hotspot, dialogs } = tools;
  const { left, top, width, height } = button.getBoundingClientRect();
  tools.entered = true;
  button.setAttribute('aria-pressed', 'true');
  setScreenClean(true);
  Object.assign(hotspot.style, {
    left: `${left}px`,
    top: `${top}px`,
    width: `${Math.min(width * HOTSPOT, window.innerWidth - left)}px`,
    height: `${height}px`,
  });
  dialogs.observe(document.body, { childList: true });
  for (const dialog of document.querySelectorAll('dialog')) {
    dialogs.observe(dialog, { attributeFilter: ['open'] });
  }
  keepWayBackInReach(tools);
  hotspot.hidden = false;
  hotspot.classList.add('clean-flash');
  wayBack.hidden = false;
  tools.fading = setTimeout(() => wayBack.classList.add('restore-fade'), SHOWN);
}

/** Beside a modal dialog, or beside what fills the screen, nothing can be pressed. */
function keepWayBackInReach({ wayBack, hotspot }: CleanTools): void {
  const full = document.fullscreenElement;
  const filled = full && full !== document.documentElement ? full : document.body;
  const home = openDialogs().at(-1) ?? filled;
  // Moving what stands there already would call the observer again.
  if (hotspot.parentElement !== home) home.append(hotspot);
  if (wayBack.parentElement !== home) home.append(wayBack);
}

function putAway(tools: CleanTools): void {
  const { button, wayBack, hotspot, dialogs } = tools;
  tools.entered = false;
  clearTimeout(tools.fading);
  dialogs.disconnect();
  button.setAttribute('aria-pressed', 'false');
  wayBack.hidden = true;
  wayBack.classList.remove('restore-fade');
  hotspot.hidden = true;
  hotspot.classList.remove('clean-flash');
  document.body.append(hotspot);
  element('mapShell').append(wayBack);
}
