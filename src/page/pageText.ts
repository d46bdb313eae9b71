import type { BattleModel } from '../battle/battleModel';
import type { Actor, Formation } from '../battle/state/battleTypes';

/** Writes only what changes: the readouts call this many times a second. */
export function setText(element: Element, value: unknown): void {
  const text = String(value);
  if (element.textContent !== text) element.textContent = text;
}

export function setAttr(element: Element, name: string, value: unknown): void {
  const text = String(value);
  if (element.getAttribute(name) !== text) element.setAttribute(name, text);
}

/** A clock of minutes and seconds; an hour and forty minutes read 100:00. */
export function time(seconds: number): string {
  const whole = Math.floor(Math.max(0, seconds));
  return `${twoDigits(Math.floor(whole / 60))}:${twoDigits(whole % 60)}`;
}

/** What a countdown shows. Battle time is a sum of small steps and may miss a whole second by a hair. */
export function secondsLeft(seconds: number): number {
  return Math.max(0, Math.ceil(seconds - 1e-8));
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}

export function formationLabel(formation: Pick<Formation, 'era' | 'number'>): string {
  return formation.era === '2030' ? `新战备 · ${formation.number}` : String(formation.number);
}

/** How a faction's machines of 2030 are painted. */
export function futureColor(
  model: Pick<BattleModel, 'FUTURE_COLORS'>,
  actor: Pick<Actor, 'faction'>,
): string {
  const colors: Readonly<Record<string, string>> = model.FUTURE_COLORS;
  const faction = actor.faction ?? '';
  return Object.hasOwn(colors, faction) ? colors[faction] : '#44d9e6';
}
