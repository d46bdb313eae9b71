import { newElement } from '../../page/newElement';
import type { ComparedRow } from './comparedValues';

/** Least width of the panel for several tables, and the height from which a window is no longer low. */
export const SEVERAL_TABLES = 680;
export const LOW_WINDOW = 600;

/** Tables side by side that the rows are cut into. */
export function tableCount(panelWidth: number, windowHeight: number, weapons: boolean): number {
  if (panelWidth < SEVERAL_TABLES) return 1;
  return weapons && windowHeight < LOW_WINDOW ? 3 : 2;
}

/** Cuts the rows in order; those of one `group` stay in one table. */
export function cutRows(rows: readonly ComparedRow[], tables: number, group: number): ComparedRow[][] {
  const length = Math.ceil(rows.length / tables / group) * group;
  const cut: ComparedRow[][] = [];
  for (let first = 0; first < rows.length; first += length) cut.push(rows.slice(first, first + length));
  return cut;
}

/** `factions`: the heads of the columns. Rows in which the factions differ stand out. */
export function drawTable(rows: readonly ComparedRow[], factions: readonly string[]): HTMLTableElement {
  const table = document.createElement('table');
  const head = table.createTHead().insertRow();
  head.append(...['参数', ...factions].map((text) => heading(text, 'col')));
  const body = table.createTBody();
  for (const { label, values } of rows) {
    const row = body.insertRow();
    row.classList.toggle(
      'different',
      values.some((value) => value !== values[0]),
    );
    row.append(heading(label, 'row'));
    for (const value of values) row.insertCell().textContent = value;
  }
  return table;
}

function heading(text: string, scope: 'col' | 'row'): HTMLTableCellElement {
  return newElement('th', { scope }, text);
}
