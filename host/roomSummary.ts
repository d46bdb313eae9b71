import { Refusal } from './route';

/** Characters. A page that asks for rooms gets a hundred of these at once. */
const LONGEST = 32 * 1024;

/** What a page wants others to see of its room. They check it themselves; here only its length counts. */
export function checkSummary(summary: object): void {
  if (JSON.stringify(summary).length > LONGEST) throw new Refusal(413);
}
