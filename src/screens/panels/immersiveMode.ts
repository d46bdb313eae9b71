import { iconify, iconPlace } from '../../page/icons';
import { lockOrientation } from '../../page/lockOrientation';
import { element, findElement } from '../../page/pageElements';

/** Below this, the shorter side of a touch screen is too short for a battle held upright. */
const SMALL_SCREEN = 900;

/** The map fills the window, and the command panel waits behind the right edge. The body's classes are the state. */
export function mountImmersiveMode(): void {
  const toggle = findElement('immersiveToggle');
  if (!toggle) return;
  // A phone's shell gives the map the whole screen anyway.
  if (globalThis.OrvaneRiVoMobile?.enabled) {
    toggle.remove();
    return;
  }
  element('app').append(commandEdge());
  toggle.addEventListener('click', () => (isImmersive() ? leave() : enter()));
  document.addEventListener('fullscreenchange', () => {
    if (!document.fullscreenElement) switchMode(false);
  });
  document.addEventListener('keydown', ({ key }) => {
    if (key === 'Escape') void leave();
  });
}

function commandEdge(): HTMLButtonElement {
  const edge = document.createElement('button');
  edge.id = 'commandEdge';
  edge.type = 'button';
  edge.title = '展开或收起作战菜单';
  edge.setAttribute('aria-label', edge.title);
  edge.setAttribute('aria-expanded', 'false');
  edge.append(iconPlace('chevrons-left'));
  iconify(edge);
  edge.addEventListener('click', () => {
    const open = document.body.classList.toggle('command-open');
    edge.setAttribute('aria-expanded', String(open));
  });
  return edge;
}

function isImmersive(): boolean {
  return document.body.classList.contains('immersive');
}

function switchMode(on: boolean): void {
  const { classList } = document.body;
  classList.toggle('immersive', on);
  const text = element('immersiveToggle').querySelector('span');
  if (text) text.textContent = on ? '退出全屏' : '全屏';
  if (!on) {
    classList.remove('command-open');
    element('commandEdge').setAttribute('aria-expanded', 'false');
  }
  requestAnimationFrame(() => window.dispatchEvent(new Event('resize')));
}

async function enter(): Promise<void> {
  switchMode(true);
  try {
    await element('app').requestFullscreen?.({ navigationUI: 'hide' });
    const small = Math.min(screen.width, screen.height) < SMALL_SCREEN;
    if (small && matchMedia('(pointer: coarse)').matches) await lockOrientation('landscape');
  } catch {
    // Refused: the map has the window to itself all the same.
  }
}

async function leave(): Promise<void> {
  switchMode(false);
  try {
    if (document.fullscreenElement) await document.exitFullscreen();
  } catch {
    // The player has left it already.
  }
  screen.orientation?.unlock?.();
}
