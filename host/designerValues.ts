import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createContext, runInContext } from 'node:vm';

const FILE = 'offline/game/orvane-rivo-defaults.js';

/**
 * Reads the numbers that a designer has written beside the battle page, as the page does. The rules take them over while
 * they load, so this comes before whatever imports them.
 */
export function takeDesignerValues(packageFolder: string): void {
  const page = createContext({});
  try {
    runInContext(readFileSync(join(packageFolder, FILE), 'utf8'), page, { timeout: 1000 });
  } catch (error) {
    console.error(`The designer's values are left out: ${(error as Error).message}`);
  }
  Object.assign(globalThis, { OrvaneRiVoDefaults: page.OrvaneRiVoDefaults });
}
