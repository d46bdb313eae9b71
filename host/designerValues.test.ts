/*
 * Writes a defaults script into a throwaway package folder, lets takeDesignerValues run it and
 * only then imports the rules, which read the global while they load.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { takeDesignerValues } from './designerValues';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['what a designer has written', '{"rules": {"captureSeconds": 90}}', 90],
  ['the usual values when he has left a comma too many', '{"rules": {,}}', 60],
])('battles of the server go by %s', async (_, json, seconds) => {
  // Otherwise the second case would get the rules that were loaded for the first, with its 90
  // seconds.
  vi.resetModules();
  // takeDesignerValues overwrites this global; stubbing it first lets afterEach put back what was
  // there before.
  vi.stubGlobal('OrvaneRiVoDefaults', undefined);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const folder = mkdtempSync(join(tmpdir(), 'orvane-designer-'));
  try {
    mkdirSync(join(folder, 'offline/game'), { recursive: true });
    writeFileSync(
      join(folder, 'offline/game/orvane-rivo-defaults.js'),
      `globalThis.OrvaneRiVoDefaults = ${json}`,
    );
    takeDesignerValues(folder);
    const { rules } = await import('../src/rules/settings/gameSettings');
    expect(rules.captureSeconds).toBe(seconds);
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
});
