/*
 * Runs fitLegacyViewport against stubbed globals and checks the two size properties it writes on
 * the root element. An unusable answer from the app must lead back to the size of the window.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fitLegacyViewport } from './legacyViewport';

afterEach(() => vi.unstubAllGlobals());

const PAGE = { width: 801, height: 361 };

// One bad side rejects the whole answer, so the height of 500 is dropped too. Usable sizes are
// rounded: 359.6 becomes 360.
test.each([
  ['nothing', undefined, PAGE],
  ['no JSON', 'viewport', PAGE],
  ['an empty text', '', PAGE],
  ['no width', '{"width":0,"height":500}', PAGE],
  ['both', '{"width":640.4,"height":359.6}', { width: 640, height: 360 }],
])('an older engine gets its size from the app, which tells %s', (_, answer, size) => {
  const styles = new Map<string, string>();
  const root = {
    classList: { add: vi.fn() },
    style: { setProperty: (name: string, value: string) => styles.set(name, value) },
  };
  vi.stubGlobal('document', { documentElement: root });
  vi.stubGlobal('window', { innerWidth: 801, innerHeight: 361, addEventListener() {} });
  // Refusing this one value is enough, as the function leaves early only when every check passes.
  vi.stubGlobal('CSS', { supports: (_: string, value: string) => value !== '100dvh' });
  vi.stubGlobal('OrvaneAndroid', { viewport: () => answer });
  fitLegacyViewport();
  expect(root.classList.add).toHaveBeenCalledWith('legacy-viewport');
  expect(Object.fromEntries(styles)).toEqual({
    '--orv-viewport-width': `${size.width}px`,
    '--orv-viewport-height': `${size.height}px`,
  });
});
