/*
 * Keeps a small tag over each laboratory and barracks that is revealed or was hit lately. Each
 * update works out how strongly a hit still shows, asks for a place on the screen, and hands both
 * to showTag. The tags live in the document and are found again by id, while the last known health
 * of the laboratories is kept in page.labDamage. A facility that the viewer can't see has no
 * place, and its tag is hidden.
 */
import { RESEARCH_SECONDS } from '../../battle/state/battleTables';
import { element, findElement } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { fogOwn } from '../../page/presentation/fogViews';
import { labProgress } from '../../page/presentation/labProgress';
import { hide, setText } from '../../page/writeChanges';
import type { Base, Lab, Point, Team } from '../../records/battleTypes';
import { renderVisibility } from '../fog/renderVisibility';

/** Pixels from a facility up to its tag. */
const ABOVE_FACILITY = 24;

/** Page ms for which a hit laboratory shows its health in full, and then fading. */
const LAB_HIT = 1000;
const LAB_FADE = 2000;

/** Battle seconds for the same of a barracks, the fade included. */
const BASE_HIT = 3;
/**
 * The last two of the three seconds, so the tag stands in full for one second.
 */
const BASE_FADE = 2;

/** The research of the laboratories, and the health of what is under fire. */
export function updateFacilityTags(page: BattlePage, revealed: boolean, now: number): void {
  for (const lab of page.state.research) updateLabTag(page, lab, revealed, now);
  for (const base of page.state.bases) updateBaseTag(page, base, revealed);
}

function updateLabTag(page: BattlePage, lab: Lab, revealed: boolean, now: number): void {
  // Runs even when nothing will be shown, because it also records the health. Skipped, it would
  // notice a hit too late and date it wrongly.
  const strength = damageStrength(page, lab, now);
  const id = `lab-status-${lab.id}`;
  const tag = findElement(id) ?? makeTag(id);
  const place = revealed || strength > 0 ? visiblePlace(page, lab) : null;
  showTag(tag, place, revealed ? 1 : strength);
  if (!place) return;
  const counts = strength > 0 || labProgress(lab).complete;
  setText(tag, counts ? Math.ceil(lab.health) : `${Math.ceil(RESEARCH_SECONDS - lab.research)}s`);
}

/** 1 right after a hit, then falling to 0. */
function damageStrength({ labDamage }: BattlePage, { id, health }: Lab, now: number): number {
  // At the first sight there is nothing to compare with, so damage suffered earlier doesn't count
  // as a hit.
  const damage = labDamage.get(id);
  if (!damage) {
    labDamage.set(id, { health, at: Number.NEGATIVE_INFINITY });
    return 0;
  }
  if (health < damage.health) damage.at = now;
  damage.health = health;
  // 500 ms after a hit the sum gives 1.25, cut to 1; after 2000 ms it gives 0.5, and from 3000 ms
  // on 0.
  return Math.max(0, Math.min(1, 1 - (now - damage.at - LAB_HIT) / LAB_FADE));
}

function updateBaseTag(page: BattlePage, base: Base, revealed: boolean): void {
  // A barracks that was never hit gets an infinite age, which fails the test for a hit below.
  const age = base.lastHitAt === undefined ? Number.POSITIVE_INFINITY : page.state.elapsed - base.lastHitAt;
  const hit = age >= 0 && age < BASE_HIT && base.health < base.maxHealth;
  const id = `barracks-health-${base.id}`;
  const place = revealed || hit ? visiblePlace(page, base) : null;
  // Made only once there is a place to show it, unlike the tag of a laboratory, which is made
  // hidden in the first pass.
  const tag = findElement(id) ?? (place && makeBaseTag(id, base.maxHealth));
  if (!tag) return;
  // At an age of 2 seconds the opacity is (3 - 2) / 2 = 0.5. With neither a reveal nor a hit the
  // place is null, and showTag returns before it uses this number.
  showTag(tag, place, revealed ? 1 : Math.min(1, (BASE_HIT - age) / BASE_FADE));
  const [number, meter] = tag.children;
  if (!place || !(meter instanceof HTMLMeterElement)) return;
  setText(number, Math.ceil(base.health));
  if (meter.value !== base.health) meter.value = base.health;
}

/** Where the facility is on the screen; null for what the viewer can't see. */
function visiblePlace(page: BattlePage, facility: Point & { team: Team }): Point | null {
  const { camera, size, state } = page;
  const { x, y, visible } = camera.screen(facility.x, facility.y);
  if (!visible || x < 0 || x > size.w || y < 0 || y > size.h) return null;
  const known = fogOwn(state, facility) || renderVisibility(page)(facility);
  return known ? { x, y: y - ABOVE_FACILITY } : null;
}

function showTag(tag: HTMLElement, place: Point | null, opacity: number): void {
  hide(tag, place === null);
  if (!place) return;
  const { style } = tag;
  const transform = `translate(${place.x.toFixed(1)}px, ${place.y.toFixed(1)}px) translate(-50%, -100%)`;
  // Compared with the string written last, not with the style, which the browser may give back in
  // another form.
  if (tag.dataset.place !== transform) {
    tag.dataset.place = transform;
    style.transform = transform;
  }
  const shown = opacity.toFixed(2);
  if (tag.dataset.shown !== shown) {
    tag.dataset.shown = shown;
    style.opacity = shown;
  }
}

function makeTag(id: string): HTMLElement {
  const tag = document.createElement('div');
  tag.id = id;
  tag.className = 'research-status';
  tag.hidden = true;
  // Beside the overlay and not in it: buildBadges replaces all children of the overlay, and
  // updateBadges makes it inert.
  element('worldBadges').before(tag);
  return tag;
}

function makeBaseTag(id: string, maxHealth: number): HTMLElement {
  const tag = makeTag(id);
  tag.classList.add('barracks-health');
  const meter = document.createElement('meter');
  // Without its own maximum a meter ends at 1, and any greater health would look full.
  meter.max = maxHealth;
  meter.ariaLabel = '兵营';
  tag.append(document.createElement('span'), meter);
  return tag;
}
