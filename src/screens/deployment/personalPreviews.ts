import type { DeploymentServices } from '../../page/handles/deploymentTypes';
import type { PersonalPaint } from '../../records/battleTypes';

const shownPaints = new WeakMap<HTMLCanvasElement, string>();

/** The emblem on the button of the player's own faction, or what says whether there is one. */
export function showFactionIcon(badge: HTMLElement, services: DeploymentServices): void {
  const { account, cleanIcon, iconify } = services;
  const preset = account.factionPresets[account.selectedFaction];
  const icon = cleanIcon(preset ? preset.icon : account.profile.factionIcon);
  const shown = badge.querySelector('img');
  if (icon !== null) {
    if (shown?.getAttribute('src') === icon) return;
    const picture = new Image();
    picture.alt = '';
    picture.src = icon;
    badge.replaceChildren(picture);
  } else {
    const place = document.createElement('i');
    place.dataset.icon = account.unlocks.personalFaction ? 'users' : 'lock-keyhole';
    badge.replaceChildren(place);
    iconify(badge);
  }
}

/** The player's own paint on its button. Without a paint the button has only its words. */
export function showPaint(
  button: HTMLElement,
  paint: PersonalPaint | undefined,
  drawPaint: DeploymentServices['drawPaint'],
): void {
  const shown = button.querySelector('canvas');
  if (!paint) {
    shown?.remove();
    return;
  }
  const canvas = shown ?? paintCanvas();
  if (!shown) button.prepend(canvas);
  const key = [paint.pattern, ...paint.colors].join();
  if (shownPaints.get(canvas) === key) return;
  shownPaints.set(canvas, key);
  drawPaint(canvas, paint);
}

function paintCanvas(): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = 80;
  canvas.height = 40;
  canvas.setAttribute('aria-hidden', 'true');
  return canvas;
}
