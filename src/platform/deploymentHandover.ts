import { deviceStorage } from '../page/deviceStorage';
import { findElement } from '../page/pageElements';
import type { PlatformPage } from './platformPage';
import { HANDOVER, preferences } from './preferenceMirror';

type Choices = Readonly<Record<string, unknown>>;

const FORCES = ['artillery', 'rocket', 'scouts', 'modernWaves'];
const ERAS = ['ownEra', 'enemyEra'];

/** Each choice by the buttons that make it, and the attribute that names the choice. The map itself bears some, too. */
const BUTTONS: readonly [field: string, buttons: string, attribute: string][] = [
  ['faction', 'button[data-faction]', 'data-faction'],
  ['mapId', 'button[data-map]', 'data-map'],
  ['count', 'button[data-deploy-count]', 'data-deploy-count'],
  ['persona', 'button[data-persona]', 'data-persona'],
  ['paint', '#paintChoices button[data-paint]', 'data-paint'],
  ...FORCES.map((force) => choice(force, `button[data-force-kind="${force}"]`, 'data-force-value')),
  ...ERAS.map((era) => choice(era, `button[data-era-side="${era}"]`, 'data-era-choice')),
];

/** Leaves the choices with the host alone: this page doesn't take them up again. */
export function leaveDeployment(platform: PlatformPage): void {
  try {
    const chosen = platform.bridge?.getPreferences() ?? {};
    preferences(platform, { [HANDOVER]: JSON.stringify(chosen) });
  } catch {
    // The next page starts with its own.
  }
}

/** Makes the choices again that another page has left, as if the player pressed the buttons. */
export function takeDeployment(platform: PlatformPage): void {
  try {
    const left = deviceStorage.getItem(HANDOVER);
    // Kept here, an empty one would be saved over what this page leaves for the next.
    if (left === '') deviceStorage.removeItem(HANDOVER);
    if (!left) return;
    const chosen: Choices = JSON.parse(left);
    enterName(chosen.name);
    for (const [field, buttons, attribute] of BUTTONS) {
      // A stock faction would put his own out of use.
      if (field === 'faction' && hasOwnFaction()) continue;
      if (field in chosen) press(buttons, attribute, String(chosen[field]));
    }
    deviceStorage.removeItem(HANDOVER);
    preferences(platform, { [HANDOVER]: '' });
  } catch (error) {
    console.warn('The choices of the last page stay behind:', error);
  }
}

function enterName(name: unknown): void {
  const field = findElement('playerName');
  if (typeof name !== 'string' || !(field instanceof HTMLInputElement)) return;
  field.value = name;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

function press(buttons: string, attribute: string, value: string): void {
  const all = [...document.querySelectorAll<HTMLButtonElement>(buttons)];
  const button = all.find((one) => one.getAttribute(attribute) === value);
  if (button && !button.disabled) button.click();
}

function hasOwnFaction(): boolean {
  return globalThis.OrvaneRiVoPersonal?.getAccount?.().useFaction === true;
}

function choice(field: string, buttons: string, attribute: string): [string, string, string] {
  return [field, buttons, attribute];
}
