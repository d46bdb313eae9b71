/*
 * Runs the deployment dialog around one shared object that holds the current draft, the services
 * and the editor. `reset` makes a new draft and builds all buttons anew; a click goes through
 * `press`, which changes the draft or the account, stores the choice where needed and calls
 * `render`. `render` derives every mark on the buttons from the draft and the account, so no state
 * lives in the buttons themselves. Edits of personal items come back through `onEdited`, and the
 * caller collects the result with `get`.
 */
import type {
  DeploymentPreferences,
  DeploymentServices,
  PersonalEditor,
  SetupHandle,
  SetupMountOptions,
} from '../../page/handles/deploymentTypes';
import { expandChoices } from './choiceExpansion';
import {
  countChoices,
  factionChoices,
  forceRows,
  mapChoices,
  paintChoices,
  personaChoices,
} from './deploymentChoices';
import {
  chooseFaction,
  chooseMap,
  type DeploymentDraft,
  draftDeployment,
  ERA_CHOICES,
  FORCE_CHOICES,
  type ForceKind,
  rememberForces,
  rememberSelection,
  type SelectionKey,
} from './deploymentPreferences';
import { showFactionIcon, showPaint } from './personalPreviews';
import { DEFAULT_NAME, wireNameField } from './playerNameField';

interface DeploymentDialog extends SetupMountOptions {
  services: DeploymentServices;
  editor: PersonalEditor;
  /**
   * `reset` puts a new object here, so callbacks must read it from the dialog each time instead of
   * keeping it.
   */
  draft: DeploymentDraft;
  /** The personal paint that its button shows, also while another paint is chosen. */
  previewedPaint: number;
  markExpanded(): void;
}

/** Fills the deployment dialog of the page and keeps the player's choices. */
export function mountDeployment(options: SetupMountOptions, services: DeploymentServices): SetupHandle {
  const { account, storage, mountEditor } = services;
  // The editor's callback refers to this constant, so `mountEditor` must not call it before the
  // whole object is built.
  const dialog: DeploymentDialog = {
    ...options,
    services,
    editor: mountEditor(() => onEdited(dialog)),
    draft: draft(options, services, false),
    previewedPaint: Math.max(0, account.selectedPaint),
    markExpanded: expandChoices(part('factionChoices'), part('mapChoices')),
  };
  const name = part('playerName', HTMLInputElement);
  wireNameField(name, storage, () => dialog.changed(dialog.draft.chosen));
  // One listener on the whole dialog also serves the buttons that `reset` puts in later.
  part('deploymentDialog').addEventListener('click', ({ target }) => {
    const button = target instanceof Element ? target.closest('button') : null;
    if (button && !button.disabled) press(dialog, button.dataset);
  });
  part('mapChoices').addEventListener('keydown', walkMaps);
  reset(dialog);
  // What is bought in an editor or in the shop is shown at once.
  window.addEventListener('orv-points-changed', () => showPersonal(dialog));
  return {
    reset: ({ quick = false } = {}) => reset(dialog, quick),
    get: () => preferences(dialog, name.value),
  };
}

function reset(dialog: DeploymentDialog, quick = false): void {
  const { model, services } = dialog;
  // The draft comes first and `render` last: the new buttons carry no marks until they are
  // rendered from this draft.
  dialog.draft = draft(dialog, services, quick);
  const name = part('playerName', HTMLInputElement);
  if (!name.value) name.value = DEFAULT_NAME;
  part('mapChoices').replaceChildren(...mapChoices());
  part('paintChoices').replaceChildren(...paintChoices());
  part('factionChoices').replaceChildren(...factionChoices(model.FACTIONS, model));
  part('deploymentCounts').replaceChildren(...countChoices());
  part('deploymentForces').replaceChildren(...forceRows());
  part('difficultyChoices').replaceChildren(...personaChoices(model.opponent.PERSONAS));
  render(dialog);
}

function draft({ model }: SetupMountOptions, services: DeploymentServices, quick: boolean): DeploymentDraft {
  const contestants = { factions: model.FACTIONS, personas: model.opponent.PERSONAS };
  // A negative index means that no personal paint is selected.
  const hasPersonalPaint = services.account.selectedPaint >= 0;
  return draftDeployment(contestants, { quick, hasPersonalPaint }, services.storage, Math.random);
}

function preferences({ draft, model, services }: DeploymentDialog, name: string): DeploymentPreferences {
  const { chosen, factionFixed } = draft;
  const { account } = services;
  // The later fields win over those of the draft. `factionSelection` says `random` if the faction
  // was merely drawn by chance, while the drawn faction itself stays in `faction`.
  return {
    ...chosen,
    personal: account.loadout(),
    factionSelection: account.useFaction || factionFixed ? chosen.faction : 'random',
    name: model.displayName(name),
  };
}

/** One press of any button of the dialog; those of other screens carry none of these values. */
function press(dialog: DeploymentDialog, values: DOMStringMap): void {
  const { draft, editor, model, services } = dialog;
  const { account, storage } = services;
  const { chosen } = draft;
  const { personal, eraSide, eraChoice, forceKind, forceValue } = values;
  const { faction, map, deployCount, persona, paint } = values;
  if (personal === 'paint' || personal === 'faction') {
    // Nothing is chosen yet at this point; the editor reports back through `onEdited`.
    editor.open(personal);
  } else if (eraSide === 'ownEra' || eraSide === 'enemyEra') {
    // Looking the text up in the list narrows it to a known era; anything else counts as `cross`.
    chosen[eraSide] = ERA_CHOICES.find((era) => era === eraChoice) ?? 'cross';
    render(dialog);
  } else if (isForce(forceKind)) {
    chosen[forceKind] = Number(forceValue);
    rememberForces(storage, chosen);
    render(dialog);
  } else if (faction) {
    // The personal faction is switched off first, or `render` would go on marking its card instead
    // of the pressed one.
    account.selectFaction(false);
    chooseFaction(draft, faction, model.FACTIONS, Math.random);
    // What was pressed is stored, not what was drawn: after a press on the random card that is
    // `random`.
    settle(dialog, 'faction', faction);
  } else if (map) {
    chooseMap(draft, map, Math.random);
    settle(dialog, 'mapId', map);
  } else if (deployCount) {
    chosen.count = Number(deployCount);
    settle(dialog, 'count', chosen.count);
  } else if (persona) {
    chosen.persona = persona;
    settle(dialog, 'persona', persona);
  } else if (paint) {
    // Gives up the personal paint, so that its button is no longer shown as pressed.
    account.selectPaint(-1);
    chosen.paint = paint;
    settle(dialog, 'paint', paint);
  }
}

function settle(dialog: DeploymentDialog, key: SelectionKey, value: string | number): void {
  rememberSelection(dialog.services.storage, key, value);
  render(dialog);
}

function render(dialog: DeploymentDialog): void {
  const { draft, services } = dialog;
  const { chosen, factionFixed, mapFixed } = draft;
  const { useFaction } = services.account;
  // A faction drawn by chance is not given away: the random card is marked in its place.
  const faction = factionFixed ? chosen.faction : 'random';
  const map = mapFixed ? chosen.mapId : 'random';
  // While the personal faction is in use, its card is the one that gets checked, whatever the
  // draft says.
  mark('factionChoices', 'aria-checked', ({ personal, faction: id }) =>
    personal ? useFaction : !useFaction && id === faction,
  );
  mark('mapChoices', 'aria-checked', (values) => values.map === map);
  mark('deploymentCounts', 'aria-pressed', ({ deployCount }) => Number(deployCount) === chosen.count);
  mark('difficultyChoices', 'aria-pressed', ({ persona }) => persona === chosen.persona);
  mark('deploymentForces', 'aria-pressed', ({ eraSide, eraChoice, forceKind, forceValue }) => {
    if (eraSide === 'ownEra' || eraSide === 'enemyEra') return chosen[eraSide] === eraChoice;
    return isForce(forceKind) && chosen[forceKind] === Number(forceValue);
  });
  // An empty paint counts as `default`. The personal button has no `paint` value and is marked
  // false here; `showPersonal` then sets its true state, so it has to come afterwards.
  mark('paintChoices', 'aria-pressed', ({ paint }) => paint === (chosen.paint || 'default'));
  showPersonal(dialog);
  const start = part('deployButton', HTMLButtonElement);
  start.disabled = false;
  start.title = '';
  dialog.changed(chosen);
  // Reads `aria-checked` of the faction cards, so they must be marked before.
  dialog.markExpanded();
}

function showPersonal(dialog: DeploymentDialog): void {
  const { account, drawPaint } = dialog.services;
  const badge = document.querySelector<HTMLElement>('[data-personal="faction"] .faction-badge');
  if (badge) showFactionIcon(badge, dialog.services);
  // Keeps the last personal paint in view: if the selection goes from 2 to -1, the button still
  // shows paint 2 but is not pressed.
  if (account.selectedPaint >= 0) dialog.previewedPaint = account.selectedPaint;
  const button = part('paintChoiceLabel');
  button.setAttribute('aria-pressed', `${account.selectedPaint >= 0}`);
  showPaint(button, account.paints[dialog.previewedPaint], drawPaint);
}

function onEdited(dialog: DeploymentDialog): void {
  const { draft, services } = dialog;
  if (services.account.selectedPaint >= 0) {
    draft.chosen.paint = 'personal';
  } else if (draft.chosen.paint === 'personal') {
    // The personal paint was given up in the editor, so the draft falls back to the stock one. The
    // choice is stored before the event tells others of it.
    draft.chosen.paint = 'default';
    rememberSelection(services.storage, 'paint', 'default');
    document.dispatchEvent(new Event('orv-deployment-preference'));
  }
  render(dialog);
}

/** The arrow keys, Home and End choose a map. */
function walkMaps(event: KeyboardEvent): void {
  const buttons = [...part('mapChoices').querySelectorAll('button')];
  // This is -1 if no map is checked; the left arrow then leads to the last map and the right arrow
  // to the first. At the ends both arrows wrap round.
  const selected = buttons.findIndex((button) => button.getAttribute('aria-checked') === 'true');
  const last = buttons.length - 1;
  const steps: Record<string, number> = {
    ArrowLeft: selected > 0 ? selected - 1 : last,
    ArrowRight: selected < last ? selected + 1 : 0,
    Home: 0,
    End: last,
  };
  // Other keys keep their usual effect, such as Tab leaving the group.
  if (!Object.hasOwn(steps, event.key)) return;
  event.preventDefault();
  const button = buttons[steps[event.key]];
  // The click reaches `press` through the dialog's listener and is done when this call returns.
  // Rendering marks the buttons without replacing them, so this one can still take the focus.
  button.click();
  button.focus();
}

function mark(group: string, state: string, isChosen: (values: DOMStringMap) => boolean): void {
  for (const button of part(group).querySelectorAll('button')) {
    // Writes the words `true` and `false`, as ARIA states need an explicit value.
    button.setAttribute(state, `${isChosen(button.dataset)}`);
  }
}

function isForce(kind: string | undefined): kind is ForceKind {
  // Asks for own keys alone, so that an inherited name such as `toString` is not taken for a
  // force.
  return kind !== undefined && Object.hasOwn(FORCE_CHOICES, kind);
}

function part(id: string): HTMLElement;
function part<T extends HTMLElement>(id: string, kind: new () => T): T;
function part(id: string, kind = HTMLElement): HTMLElement {
  const found = document.getElementById(id);
  // A missing element or one of another type fails here with its id, not later at some use of it.
  if (!(found instanceof kind)) throw new Error(`The deployment dialog has no ${id}`);
  return found;
}
