import { isScreenClean } from '../../page/cleanScreen';
import type { BattlePage } from '../../page/pageState';

/** ms for which a touched group stays before the others. */
const RAISED = 5000;

/** What can be touched in the clean screen. */
const CLEAN_CONTROLS =
  '#cleanScreen, #cleanRestore, #cleanHotspot, .rotation-zone, #orderChoice, #orderPreview, #targetProgress';

/** Menus that open over the map, the first one first, and what comes to the front with each. */
const MENUS = [
  { menu: '.performance-options', group: '#performanceTools' },
  { menu: '#regimentTacticsPanel', group: '#regimentTacticsPanel' },
  { menu: '#gameVolume', group: '#gameVolume' },
  { menu: '.marker-colors', group: '.battle-map-signals' },
  { menu: '#gameChatPanel', group: '#gameChatPanel' },
];

const GROUPS = [
  '#worldBadges',
  '.battle-map-signals',
  '#battleSignals',
  '#mobileActions',
  '#mobileRotation',
  '#commandPanel',
  '#topBar',
  '#performanceTools',
].join(', ');

/** The slide panels of a phone, by the body's `mobilePanel` mark. */
const PHONE_PANELS = new Map([
  ['nav', '#topBar'],
  ['tactics', '#commandPanel'],
]);

let lowering: ReturnType<typeof setTimeout> | undefined;
let afterClick: ReturnType<typeof setTimeout> | undefined;

/** Before any other handler of a press; after a click, when what it opened stands. */
export function watchTouchedControls(page: BattlePage): void {
  document.addEventListener('pointerdown', ({ target }) => raiseInteraction(page, target), true);
  document.addEventListener(
    'click',
    ({ target }) => {
      clearTimeout(afterClick);
      afterClick = setTimeout(() => raiseInteraction(page, target), 0);
    },
    true,
  );
}

/** Brings the touched group of controls before those that overlap it. */
function raiseInteraction(page: BattlePage, target: EventTarget | null): void {
  const touched = target instanceof Element ? target : null;
  if (isScreenClean() && !touched?.closest(CLEAN_CONTROLS)) return;
  const menu = openPhonePanel() ?? openMenu();
  const group = menu ?? touched?.closest<HTMLElement>(GROUPS) ?? null;
  clearFrontInteraction(page);
  if (!group) return;
  page.frontInteraction = group;
  group.classList.add(menu ? 'interaction-menu-front' : 'interaction-front');
  if (!menu) lowering = setTimeout(() => clearFrontInteraction(page), RAISED);
}

export function clearFrontInteraction(page: BattlePage): void {
  clearTimeout(lowering);
  page.frontInteraction?.classList.remove('interaction-front', 'interaction-menu-front');
  page.frontInteraction = null;
}

function openPhonePanel(): HTMLElement | null {
  const panel = PHONE_PANELS.get(document.body.dataset.mobilePanel ?? '');
  return panel ? document.querySelector<HTMLElement>(panel) : null;
}

function openMenu(): HTMLElement | null {
  for (const { menu, group } of MENUS) {
    const open = document.querySelector<HTMLElement>(menu);
    if (open && !open.hidden) return document.querySelector<HTMLElement>(group);
  }
  return null;
}
