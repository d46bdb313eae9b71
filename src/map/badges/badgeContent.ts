/*
 * Builds the buttons of the badges and keeps their words and classes current. The two builders
 * make what stays fixed for the life of a button; the two update functions run in each pass that
 * places badges. What was last shown is remembered in the Badge record, so that an unchanged badge
 * is not written again. The order of a button's children matters, because updateFormationBadge
 * finds them by position.
 */
import type { BattlePage } from '../../page/pageState';
import type { Badge } from '../../page/state/badgeState';
import type { Actor, Formation } from '../../records/battleTypes';
import { eraLabel, rocketName } from '../../rules/combat/factionTables';
import { COMMANDER } from '../../rules/commander';
import { badgeIdentity, regimentName } from '../commands/regimentName';

const MOST_STARS = 6;
const STAR = '★';
/** Rockets of a whole salvo. */
const FULL_LOAD = 50;

/**
 * An officer's badge has two children, first the number and then the hidden takeover label; other
 * badges have the number alone.
 */
export function formationBadge(formation: Formation): HTMLButtonElement {
  const { id, era, main, officerId } = formation;
  const button = badgeButton();
  button.dataset.formation = id;
  if (main) button.classList.add('main');
  if (era === '2030') button.classList.add('future');
  if (officerId) button.classList.add(officerId === COMMANDER ? 'commander-badge' : 'officer-badge');
  const target = `${eraLabel(era)} · ${regimentName(formation)}目标`;
  button.title = target;
  button.ariaLabel = `设置${target}`;
  button.append(badgeNumber(formation));
  if (officerId) {
    const takeover = span('badge-takeover-label', '接管');
    takeover.hidden = true;
    button.append(takeover);
  }
  return button;
}

/**
 * Stays empty here: updateRocketBadge fills it in the first pass, since its content always holds a
 * "|" and so differs from the empty string of a new badge.
 */
export function rocketBadge({ id }: Actor): HTMLButtonElement {
  const button = badgeButton();
  button.classList.add('rocket');
  button.dataset.rocket = id;
  return button;
}

export function updateFormationBadge(
  { state, takeoverBadge }: BattlePage,
  badge: Badge,
  formation: Formation,
  revealed: boolean,
  now: number,
): void {
  const { button } = badge;
  mark(button, 'incoming', Boolean(formation.incoming));
  mark(button, 'formation-merging', Boolean(formation.mergeInto));
  // Without an officer there is no second child, and the lines below would fail on it.
  if (!formation.officerId) return;
  const armed = takeoverBadge?.state === state && takeoverBadge.id === formation.id;
  const ready = revealed && armed && now < takeoverBadge.until;
  // A new badge has null here, which equals neither true nor false, so the first pass always
  // writes.
  if (ready === badge.takeover) return;
  badge.takeover = ready;
  // The label can have another width than the number. Forgetting the geometry makes the placement
  // measure the button again.
  badge.geometry = null;
  button.classList.toggle('takeover-ready', ready);
  const [number, takeover] = button.children;
  number.toggleAttribute('hidden', ready);
  takeover.toggleAttribute('hidden', !ready);
  button.ariaLabel = ready ? `接管${badgeIdentity(formation)}` : regimentName(formation);
}

export function updateRocketBadge({ state }: BattlePage, badge: Badge, launcher: Actor): void {
  const { salvo, supportStage = '', pendingFireArea, faction, era } = launcher;
  // The tiny amount taken off absorbs rounding errors: a remainder of 3.000000001 shows as 3
  // seconds, not 4. Without a readyAt the result is 0.
  const seconds = Math.max(0, Math.ceil((launcher.readyAt ?? 0) - state.elapsed - 1e-8));
  const ammunition = Math.floor(launcher.ammunition ?? FULL_LOAD);
  const name = rocketName(faction ?? '', era);
  const waiting = pendingFireArea ? ' · 已记录待发目标' : '';
  const text = `${name} · ${stateWord(launcher, seconds)} · 已装填${ammunition}/${FULL_LOAD}${waiting}`;
  // The stage is part of the comparison because several stages share one word, and during a salvo
  // the text doesn't name it, yet the dataset below has to follow it.
  const content = `${supportStage}|${text}`;
  if (content === badge.content) return;
  badge.content = content;
  const { button } = badge;
  button.replaceChildren(name, span('rocket-ammo', String(ammunition)));
  button.title = text;
  button.ariaLabel = text;
  button.classList.toggle('firing', Boolean(salvo));
  Object.assign(button.dataset, {
    stage: supportStage,
    reloadSeconds: String(seconds),
    loaded: String(!salvo && ammunition >= FULL_LOAD),
    queued: String(Boolean(pendingFireArea)),
  });
}

/**
 * The first match wins: a running salvo hides the reload time, and a reload hides the stage. With
 * 12 rockets sent the badge says 12/50.
 */
function stateWord({ salvo, supportStage }: Actor, seconds: number): string {
  if (salvo) return `齐射 ${salvo.sent}/${FULL_LOAD}`;
  if (seconds > 0) return `装填 ${seconds}s`;
  if (supportStage === 'ready') return '就绪';
  return supportStage === 'evading' ? '规避中' : '转移中';
}

function badgeNumber({ officerId, officerStars, orphan, number }: Formation): HTMLElement {
  if (officerId === COMMANDER) return span('badge-number', STAR);
  if (!officerId) return span('badge-number', orphan ? '×' : String(number ?? ''));
  // A missing count gives one star; 9 is cut to 6, and a negative number gives none.
  const stars = Math.max(0, Math.min(MOST_STARS, officerStars ?? 1));
  const small = document.createElement('small');
  small.textContent = String(officerId);
  const label = span('badge-number', '');
  label.append(span('officer-stars', STAR.repeat(stars)), small);
  return label;
}

function badgeButton(): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'world-badge';
  return button;
}

function span(name: string, text: string): HTMLElement {
  const element = document.createElement('span');
  element.className = name;
  element.textContent = text;
  return element;
}

function mark({ classList }: Element, name: string, on: boolean): void {
  if (classList.contains(name) !== on) classList.toggle(name, on);
}
