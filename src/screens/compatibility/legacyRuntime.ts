import { hostViewport } from '../phone/legacyViewport';
import { isLegacyPage } from './legacyRouting';

/** These fill the screen, the others only keep to it. */
const WHOLE = ['deploymentDialog', 'gameLobbyDialog'];
/** Between a dialog and both edges of the screen together. */
const MARGIN = 16;

/** What only the page for old engines needs, while its head is read. */
export function startLegacyPage(): void {
  if (!isLegacyPage(location)) return;
  if (!window.CSS?.supports?.('display', 'grid')) document.documentElement.classList.add('legacy-grid');
  if (!('hasPointerCapture' in Element.prototype)) {
    const { prototype } = Element as { prototype: Element };
    prototype.hasPointerCapture = () => false;
  }
  document.addEventListener('DOMContentLoaded', prepareBody);
}

function prepareBody(): void {
  ['mapShell', 'mobileRotation'].forEach((id) => {
    // The supplement for pointer events knows no styles.
    document.getElementById(id)?.setAttribute('touch-action', 'none');
  });
  const dialogs: HTMLDialogElement[] = Array.prototype.slice.call(document.querySelectorAll('dialog'));
  dialogs.filter((dialog) => !('showModal' in dialog)).forEach(addPlainOpening);
  const refit = () => fitDialogs(dialogs);
  refit();
  window.addEventListener('resize', refit);
  window.addEventListener('orvane-native-resize', refit);
}

function addPlainOpening(dialog: HTMLDialogElement): void {
  dialog.showModal = () => {
    dialog.setAttribute('open', '');
    dialog.style.zIndex = '1000';
  };
  dialog.close = () => {
    dialog.removeAttribute('open');
    dialog.dispatchEvent(new Event('close'));
  };
}

function fitDialogs(dialogs: HTMLDialogElement[]): void {
  const viewport = hostViewport() ?? { width: window.innerWidth, height: window.innerHeight };
  const width = `${Math.max(0, viewport.width - MARGIN)}px`;
  const height = `${Math.max(0, viewport.height - MARGIN)}px`;
  dialogs.forEach(({ id, style }) => {
    if (id === 'launchDialog') return;
    style.maxWidth = width;
    style.maxHeight = height;
    if (WHOLE.indexOf(id) < 0) return;
    style.width = width;
    style.height = height;
  });
}
