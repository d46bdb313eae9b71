/*
 * Small builders that the career pages share. Each returns a new element that the caller has to
 * place, and none keeps any state: which button is pressed or which row is current is fixed at
 * building, so a change shows only after the page is built again.
 */
import { newElement } from '../../page/newElement';

/** Label and value. */
export type Metric = readonly [string, string | number];

/** The text beside it says what it shows. */
export function picture(source: string): HTMLImageElement {
  return newElement('img', { src: source, alt: '' });
}

export function heading(text: string): HTMLElement {
  return newElement('h3', {}, text);
}

export function note(text: string): HTMLElement {
  return newElement('p', { className: 'career-note' }, text);
}

export function metrics(list: readonly Metric[]): HTMLElement {
  // A div around each pair keeps label and value together in the layout; HTML allows it inside a
  // dl.
  const entries = list.map(([label, value]) =>
    newElement('div', {}, newElement('dt', {}, label), newElement('dd', {}, String(value))),
  );
  return newElement('dl', { className: 'career-metrics' }, ...entries);
}

export function pushButton(text: string, press: () => void): HTMLButtonElement {
  // Without this type a button inside a form would submit it.
  return newElement('button', { type: 'button', onclick: press }, text);
}

/** A row of buttons of which one is chosen. */
export function choiceRow<Choice extends string>(
  name: string,
  choices: readonly (readonly [Choice, string])[],
  chosen: Choice,
  choose: (choice: Choice) => void,
): HTMLElement {
  const buttons = choices.map(([choice, label]) => {
    // A press only reports the choice. The row doesn't move its own mark, so choose has to see to
    // a redraw.
    const button = pushButton(label, () => choose(choice));
    button.setAttribute('aria-pressed', String(choice === chosen));
    return button;
  });
  const row = newElement('div', { className: 'career-choices' }, ...buttons);
  // Lets a screen reader announce the buttons as one named group.
  row.setAttribute('role', 'group');
  row.setAttribute('aria-label', name);
  return row;
}

export interface CareerRow {
  /** What stands in the row's heading: a picture or a text, and another one below it. */
  heading: readonly (Node | string)[];
  /**
   * One value fewer than the table has columns, as the heading fills the first.
   */
  values: readonly (string | number)[];
  isCurrent?: boolean;
}

export function careerTable(columns: readonly string[], rows: readonly CareerRow[]): HTMLElement {
  const table = newElement('table', { className: 'career-table' });
  const head = table.createTHead().insertRow();
  head.append(...columns.map((text) => newElement('th', { scope: 'col' }, text)));
  const body = table.createTBody();
  for (const { heading, values, isCurrent } of rows) {
    const row = body.insertRow();
    // Left off the other rows entirely, so styles can go by the attribute alone.
    if (isCurrent) row.setAttribute('aria-current', 'step');
    row.append(newElement('th', { scope: 'row' }, ...heading));
    // Set as text, so characters such as < are shown and not read as markup.
    for (const value of values) row.insertCell().textContent = String(value);
  }
  return table;
}
