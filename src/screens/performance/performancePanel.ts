/*
 * Mounts the performance panel and the row of tools over the map, and hands back what the rest of
 * the page needs to steer them. One panel object, made once, is shared by opening, closing,
 * refitting and resetting. Mounting first restores the remembered switches and then passes rules,
 * shadows, detail and 3D mode to the bridge. The switches exist only while the panel is open:
 * opening draws them from the current choices, and closing empties the container.
 */
import { deviceStorage } from '../../page/deviceStorage';
import type { ControlsBridge, ControlsHandle, ThreeMode } from '../../page/handles/panelHandles';
import { iconButton } from '../../page/iconButton';
import { iconify } from '../../page/icons';
import { newElement } from '../../page/newElement';
import { element } from '../../page/pageElements';
import { clearPanel, openPanel } from '../../page/panelDismiss';
import { type DeviceTier, weakDefaults } from '../../page/renderOptions';
import { COLLISION_MODES } from '../../rules/collision/collisionModes';
import { performance as settings } from '../../rules/settings/gameSettings';
import { cleanScreen } from './cleanScreen';
import { fitPanel } from './fitPanel';
import { fullscreenButton } from './fullscreenButton';
import { restoreSwitches } from './pageSwitches';
import type { PanelChoices } from './panelControls';
import { drawSections } from './panelDrawing';
import { enableEffects } from './pictureSections';
import { enableSounds } from './soundSection';
import { stutterWarning } from './stutterWarning';
import { toolButton } from './toolButton';

interface PerformancePanel {
  readonly choices: PanelChoices;
  readonly toggle: HTMLButtonElement;
  readonly box: HTMLElement;
  readonly sections: HTMLElement;
}

/** Puts the screen tools over the map, and brings in force what the panel starts from. */
export function mountPerformancePanel(bridge: ControlsBridge): ControlsHandle {
  const panel = createPanel(bridge);
  const { choices, toggle, box } = panel;
  const { options, device, storage } = choices;
  restoreSwitches(storage);
  const clean = cleanScreen(() => close(panel));
  const tools = screenTools([clean.button, toggle, fullscreenButton()]);
  element('mapShell').append(tools, box);
  const setPerformanceWarning = stutterWarning(toggle, storage);
  toggle.addEventListener('click', () => (box.hidden ? open(panel) : close(panel)));
  const refit = () => {
    if (!box.hidden) fitPanel(panel.sections);
  };
  window.addEventListener('resize', refit);
  // Loaded fonts can change the width of the labels, so an open panel is measured again. Without
  // `document.fonts` the whole chain is skipped.
  void document.fonts?.ready.then(refit);

  applyRules(choices);
  bridge.shadows(options.shadows);
  bridge.detail();
  bridge.rendering();
  // Not awaited, so the handle is returned without waiting for the 3D view.
  void bridge.set3DMode(startingMode(), false);
  return {
    options,
    bar: tools,
    restoreClean: clean.restore,
    setPerformanceWarning,
    // The effects are all turned on first, so whatever `weakDefaults` sets on the same options has
    // the last word. Collision and sight keep the player's last choice from `choices`; they don't
    // go back to the settings. Closing comes last, so no buttons with the former state stay on
    // display.
    reset() {
      enableEffects(options);
      weakDefaults(options, device);
      enableSounds(bridge);
      applyRules(choices);
      bridge.shadows(options.shadows);
      bridge.detail();
      void bridge.set3DMode(startingMode(), false);
      close(panel);
    },
  };
}

function createPanel(bridge: ControlsBridge): PerformancePanel {
  const device: DeviceTier = globalThis.OrvaneRiVoMobile ?? {};
  // A configured collision that is not among the known modes becomes 'none'. Sight blocking starts
  // as false on an enabled device, whatever the settings say.
  const choices: PanelChoices = {
    bridge,
    options: bridge.options,
    device,
    storage: deviceStorage,
    collision: COLLISION_MODES.find((mode) => mode === settings.collision) ?? 'none',
    sightBlocking: settings.sightBlocking && !device.enabled,
    switching3D: false,
  };
  const toggle = toolButton('performanceToggle', '性能细节');
  toggle.setAttribute('aria-expanded', 'false');
  const sections = newElement('div', named('performance-sections'));
  const leave = iconButton({ id: 'performance-close', icon: 'x', title: '关闭性能细节' });
  leave.className = 'performance-close';
  const panel = { choices, toggle, sections, box: newElement('div', named('performance-options')) };
  panel.box.hidden = true;
  panel.box.append(leave, sections);
  iconify(panel.box);
  leave.addEventListener('click', () => close(panel));
  return panel;
}

function startingMode(): ThreeMode {
  // Only 'off' and 'auto' are taken over; any other setting starts as 'normal'.
  const { threeMode } = settings;
  return threeMode === 'off' || threeMode === 'auto' ? threeMode : 'normal';
}

function applyRules({ bridge, collision, sightBlocking }: PanelChoices): void {
  bridge.setCollision(collision);
  bridge.setVisibility(sightBlocking);
}

/** The row of tools over the map. What is pressed there is no tap on the map. */
function screenTools(buttons: readonly HTMLElement[]): HTMLElement {
  const row = newElement('div', { id: 'screenTools' }, ...buttons);
  const tools = newElement('div', { id: 'performanceTools' }, row);
  // Stopped on the way up, so the buttons inside have had their event already, while the map shell
  // around them gets none.
  for (const type of ['pointerdown', 'pointerup', 'wheel', 'click']) {
    tools.addEventListener(type, (event) => event.stopPropagation());
  }
  return tools;
}

function open(panel: PerformancePanel): void {
  const { box, toggle, sections, choices } = panel;
  openPanel(box, () => close(panel));
  // Shown before drawing, because `drawSections` ends by measuring the sections, and a hidden box
  // has no size to measure.
  box.hidden = false;
  toggle.setAttribute('aria-expanded', 'true');
  drawSections(sections, choices);
}

/**
 * May meet a panel that is closed already, as from `reset`, and then just sets the same state
 * again.
 */
function close({ box, sections, toggle }: PerformancePanel): void {
  clearPanel(box);
  box.hidden = true;
  // The empty container also tells a press that is still waiting that the panel is closed: its
  // redraw checks for children and then draws nothing.
  sections.replaceChildren();
  toggle.setAttribute('aria-expanded', 'false');
}

/** Styles know it by its class, scripts by its id. */
function named(name: string) {
  return { id: name, className: name };
}
