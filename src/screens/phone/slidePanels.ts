import { isScreenClean, setScreenClean } from '../../page/cleanScreen';
import type { DeviceProfile } from '../../page/handles/deviceProfile';
import { iconButton } from '../../page/iconButton';
import { element } from '../../page/pageElements';
import { clearPanel, openPanel } from '../../page/panelDismiss';

type PanelName = 'nav' | 'tactics' | '';

/** What is chosen here happens on the map, or in a dialog. */
const ORDERS = '[data-command], [data-action], [data-march-shape], [data-count]';
const WAYS_OUT = [
  '#newGame',
  '#surrenderGame',
  '#helpGame',
  '#equipmentReference',
  '#hostGame',
  '#battleHistory',
  '#mapModeToggle',
  '#pauseButton',
].join(', ');

/** On a phone the top bar and the command panel wait behind a button each. */
export interface SlidePanels {
  readonly launchers: readonly HTMLButtonElement[];
  show(which: PanelName): void;
  isOpen(): boolean;
}

export function slidePanels(phone: DeviceProfile): SlidePanels {
  const panels = { nav: element('topBar'), tactics: element('commandPanel') };
  let open: PanelName = '';

  const launcher = (which: 'nav' | 'tactics', id: string, icon: string, title: string) =>
    iconButton({ id, icon, title, press: () => show(open === which ? '' : which) });
  const launchers = {
    nav: launcher('nav', 'mobileNav', 'menu', '导航菜单'),
    tactics: launcher('tactics', 'mobileTactics', 'crosshair', '战术菜单'),
  };

  const show = (which: PanelName) => {
    if (open) clearPanel(panels[open]);
    open = which;
    document.body.dataset.mobilePanel = which;
    for (const name of ['nav', 'tactics'] as const) {
      launchers[name].setAttribute('aria-expanded', String(name === which));
      panels[name].toggleAttribute('inert', name !== which);
    }
    panels.nav.setAttribute('aria-hidden', String(which !== 'nav'));
    if (which) {
      // The phone's own way back leads here from a clean screen, too, where the panel would open unseen.
      if (isScreenClean()) setScreenClean(false);
      openPanel(panels[which], () => show(''));
      phone.hideActions?.();
    } else {
      phone.showActions?.();
    }
  };

  closeAfter(panels.tactics, ORDERS, show);
  closeAfter(panels.nav, WAYS_OUT, show);
  return { launchers: Object.values(launchers), show, isOpen: () => open !== '' };
}

function closeAfter(panel: HTMLElement, choices: string, show: (which: '') => void): void {
  let chosen = false;
  // Asked before the button hears of it: some draw themselves anew, without what was under the finger.
  const look = ({ target }: Event) => {
    chosen = target instanceof Element && target.closest(choices) !== null;
  };
  panel.addEventListener('click', look, true);
  panel.addEventListener('click', () => {
    if (chosen) show('');
  });
}
