import { toolButton } from './toolButton';

/** Gives the page the whole screen, or takes it back. A host that has a screen of its own does it itself. */
export function fullscreenButton(): HTMLButtonElement {
  const button = toolButton('screenFullscreen', '');
  const show = () => {
    const full = Boolean(document.fullscreenElement);
    button.textContent = full ? '退出全屏' : '全屏';
    button.setAttribute('aria-pressed', `${full}`);
  };
  button.addEventListener('click', async () => {
    await toggleFullscreen();
    show();
  });
  document.addEventListener('fullscreenchange', show);
  show();
  return button;
}

async function toggleFullscreen(): Promise<void> {
  const host = globalThis.OrvScreenHost;
  try {
    if (host?.toggleFullscreen) await host.toggleFullscreen();
    else if (document.fullscreenElement) await document.exitFullscreen();
    else await document.documentElement.requestFullscreen({ navigationUI: 'hide' });
  } catch {
    // Refused: the page stays as it is, and the button says so.
  }
}
