import { centroid } from '../../battle/state/forces';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { fogOwn } from '../../page/presentation/fogViews';
import { liveFormations } from '../../page/presentation/viewerTeams';
import type { SeenBattle } from '../../page/seenBattle';
import type { Badge, BadgeGeometry, BadgeRect } from '../../page/state/badgeState';
import { disable, hide } from '../../page/writeChanges';
import type { Actor, Formation, Point } from '../../records/battleTypes';
import { isOwnedBy } from '../../rules/ownership';
import type { ScreenPoint } from '../../view/camera/cameraTypes';
import { updateInput } from '../commands/orderPrompt';
import { renderVisibility } from '../fog/renderVisibility';
import { formationBadge, rocketBadge, updateFormationBadge, updateRocketBadge } from './badgeContent';
import { type BadgeView, badgeBounds, clampTo, freePlace, isFree } from './badgePlacement';
import { badgesRevealed } from './badgeReveal';
import { updateFacilityTags } from './facilityTags';
import { positionQuickDefend } from './quickButtonPlacement';

/** ms between two passes. */
const REVEALED_INTERVAL = 16;
const IDLE_INTERVAL = 250;

/** Pixels from the middle of a regiment, or from a launcher, up to its badge. */
const ABOVE_FORMATION = 22;
const ABOVE_ROCKET = 10;

/** Sizes for a badge that could not be measured yet: for its turn, and for its place. */
const ROCKET_WIDTH = 52;
const FORMATION_WIDTH = 44;
const UNMEASURED = 35.2;

/** The badges of one pass, widest first, and the rectangles that are taken. Kept, so that no pass makes new ones. */
const queue: { badge: Badge; anchor: ScreenPoint; width: number }[] = [];
const placed: BadgeRect[] = [];
let countdownsPlaced = false;

/** Brings the badges over the regiments and launchers up to date. `force` skips the pause between two passes. */
export function updateBadges(page: BattlePage, force = false): void {
  const now = performance.now();
  followBattle(page);
  const revealed = badgesRevealed(page, now);
  updateFacilityTags(page, revealed, now);
  const overlay = element('worldBadges');
  if (overlay.inert === revealed) {
    overlay.inert = !revealed;
    overlay.classList.toggle('badges-idle', !revealed);
  }
  if (!force && now - page.lastBadgeUpdate < (revealed ? REVEALED_INTERVAL : IDLE_INTERVAL)) return;
  page.lastBadgeUpdate = now;
  // A badge stays under the finger that is about to choose it.
  if (page.drag?.badge && !page.gestureMoved) return;

  const formations = shownFormations(page);
  const launchers = shownLaunchers(page);
  const key = setKey(formations, launchers);
  if (key !== page.badgeKey) {
    page.badgeKey = key;
    buildBadges(page, formations, launchers);
  }
  queueBadges(page, formations, launchers, revealed, now);
  placeQueue(page);
  positionQuickDefend(page);
}

function badgePosition({ camera }: BattlePage, { x, y }: Point): ScreenPoint {
  return camera.screen(x, y);
}

/** Reads the layout only when the view has another size than at the last time. */
function measureBadge({ size }: BattlePage, badge: Badge): BadgeGeometry {
  const known = badge.geometry;
  if (known?.layoutWidth === size.w && known.layoutHeight === size.h) return known;
  const { button } = badge;
  const width = button.hidden ? 0 : button.offsetWidth;
  const height = button.hidden ? 0 : button.offsetHeight;
  const geometry = { width, height, layoutWidth: size.w, layoutHeight: size.h };
  badge.geometry = width && height ? geometry : null;
  return geometry;
}

/** Displacements belong to one battle; a shared one is replaced by each new snapshot and stays the same. */
function followBattle(page: BattlePage): void {
  const { state, badgeLayoutState: last } = page;
  if (state === last) return;
  page.badgeLayoutState = state;
  if (last && isSameSharedBattle(last, state)) return;
  page.badgeOffsets.clear();
  page.labDamage.clear();
}

function isSameSharedBattle(one: SeenBattle, other: SeenBattle): boolean {
  const a = one.network;
  const b = other.network;
  if (!a || !b || Boolean(one.isReplay) !== Boolean(other.isReplay)) return false;
  return a.room === b.room && a.player === b.player && a.matchId === b.matchId;
}

/** In a replay the badges tell no more than the fog of its viewer does. */
function shownFormations(page: BattlePage): Formation[] {
  const { state } = page;
  const living = liveFormations(state);
  if (!state.isReplay) return living;
  const seen = new Set<string | null | undefined>();
  for (const members of [state.units, state.autonomous]) {
    for (const actor of members) if (actor.alive && isSeen(page, actor)) seen.add(actor.formationId);
  }
  return living.filter(({ id }) => seen.has(id));
}

function shownLaunchers(page: BattlePage): Actor[] {
  const { network, supportUnits } = page.state;
  return supportUnits.filter(
    (actor) =>
      actor.type === 'rocket' &&
      actor.alive &&
      (!network || isOwnedBy(actor, network.player)) &&
      isSeen(page, actor),
  );
}

function isSeen(page: BattlePage, actor: Actor): boolean {
  const { state } = page;
  return !state.isReplay || fogOwn(state, actor) || renderVisibility(page)(actor);
}

function setKey(formations: readonly Formation[], launchers: readonly Actor[]): string {
  const regiments = formations.map(({ id, number, orphan, officerId, officerStars }) =>
    [id, number, orphan, officerId, officerStars].join(':'),
  );
  return `${regiments.join(',')}|${launchers.map(({ id, era }) => id + era).join(',')}`;
}

function buildBadges(page: BattlePage, formations: readonly Formation[], launchers: readonly Actor[]): void {
  page.badges = [
    ...formations.map((formation, i) => newBadge(`f:${formation.id}`, formationBadge(formation), i)),
    ...launchers.map((actor, i) => newBadge(`r:${actor.id}`, rocketBadge(actor), formations.length + i)),
  ];
  const keys = new Set(page.badges.map(({ key }) => key));
  for (const key of page.badgeOffsets.keys()) if (!keys.has(key)) page.badgeOffsets.delete(key);
  element('worldBadges').replaceChildren(...page.badges.map(({ button }) => button));
  updateInput(page);
}

function newBadge(key: string, button: HTMLButtonElement, order: number): Badge {
  const place = { x: Number.NaN, y: Number.NaN, width: 0, height: 0 };
  return { key, button, order, ...place, geometry: null, takeover: null, content: '' };
}

function queueBadges(
  page: BattlePage,
  formations: readonly Formation[],
  launchers: readonly Actor[],
  revealed: boolean,
  now: number,
): void {
  const { badges, state } = page;
  // Before a shared battle every tap is a first goal.
  const disabled = state.phase !== 'running' || Boolean(state.networkOpening);
  queue.length = 0;
  for (const badge of badges) {
    disable(badge.button, disabled);
    const formation = formations[badge.order];
    const launcher = launchers[badge.order - formations.length];
    let anchor: ScreenPoint;
    if (formation) {
      updateFormationBadge(page, badge, formation, revealed, now);
      anchor = badgePosition(page, centroid(state, formation));
      anchor.y -= ABOVE_FORMATION;
    } else {
      updateRocketBadge(page, badge, launcher);
      anchor = badgePosition(page, launcher);
      anchor.y -= ABOVE_ROCKET;
    }
    queue.push({ badge, anchor, width: 0 });
  }
}

/** The widest first: they are the hardest to find a place for. */
function placeQueue(page: BattlePage): void {
  for (const entry of queue) {
    const { button } = entry.badge;
    entry.width =
      measureBadge(page, entry.badge).width || (button.dataset.rocket ? ROCKET_WIDTH : FORMATION_WIDTH);
  }
  queue.sort((a, b) => b.width - a.width || a.badge.order - b.badge.order);
  placed.length = 0;
  countdownsPlaced = false;
  const { size, mobileQuery, commandPanelWidth: panelWidth } = page;
  const view = { w: size.w, h: size.h, narrow: mobileQuery.matches, panelWidth };
  for (const { badge, anchor } of queue) placeBadge(page, badge, anchor, view);
}

function placeBadge({ badgeOffsets }: BattlePage, badge: Badge, anchor: ScreenPoint, view: BadgeView): void {
  const width = badge.geometry?.width || UNMEASURED;
  const height = badge.geometry?.height || UNMEASURED;
  const bounds = badgeBounds(view, width, height);
  const { x, y, visible } = anchor;
  const shown = visible && x >= 0 && x <= bounds.right + width / 2 && y >= 0 && y <= view.h;
  hide(badge.button, !shown);
  if (!shown) return;

  badge.width = width;
  badge.height = height;
  const offset = badgeOffsets.get(badge.key);
  const home = clampTo(bounds, anchor);
  moveBadge(badge, offset ? clampTo(bounds, { x: x + offset.x, y: y + offset.y }) : home);
  // A badge keeps its displacement, so that it follows its regiment without jumping. It looks for another place only
  // when the regiments have come so close that it would cover a badge.
  if (!offset || !isFree(badge, placed, 0)) {
    placeCountdowns();
    if (!isFree(badge, placed)) moveBadge(badge, freePlace(badge, home, bounds, placed));
    badgeOffsets.set(badge.key, { x: badge.x - x, y: badge.y - y });
  }
  placed.push(badge);
  showBadge(badge);
}

function moveBadge(badge: Badge, { x, y }: Point): void {
  badge.x = x;
  badge.y = y;
}

function showBadge({ button, x, y }: Badge): void {
  // Rounded as the browser gives them back, or every pass would write them again.
  const left = `${Math.round(x * 10) / 10}px`;
  const top = `${Math.round(y * 10) / 10}px`;
  if (button.style.left !== left) button.style.left = left;
  if (button.style.top !== top) button.style.top = top;
}

/** The countdowns are in the way only of badges that look for a place: other passes leave the layout unread. */
function placeCountdowns(): void {
  if (countdownsPlaced) return;
  countdownsPlaced = true;
  const rows = document.querySelectorAll<HTMLElement>('.capture-countdown:not([hidden])');
  if (rows.length === 0) return;
  const shell = element('mapShell').getBoundingClientRect();
  const taken = Array.from(rows, (row) => {
    const { left, bottom, width, height } = row.getBoundingClientRect();
    return { x: left - shell.left + width / 2, y: bottom - shell.top, width, height };
  });
  placed.unshift(...taken);
}
