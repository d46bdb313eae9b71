/*
 * Takes newer functions away from a current browser and checks that the game still starts and can
 * be fought. Each test hands openPage one of the two functions that remove things, along with a
 * user agent of a matching age. The younger browser has to stay on the ordinary page, while the
 * older one must end up on the legacy page and play a battle there up to its result.
 */
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, test } from 'vitest';
import { FILE_ADDRESS, openDialogs, phase, startBattle } from './battlePage';
import { openPage, PACKAGE, testBrowser } from './chromium';

/**
 * The address is compared with that of the page, so it must be written as a browser writes it,
 * with special characters escaped.
 */
const LEGACY_ADDRESS = pathToFileURL(join(PACKAGE, 'offline/game/orvane-rivo-legacy.html')).href;

/** A browser names its version here; it is as old as the functions that it lacks. */
const userAgent = (version: number) =>
  `Mozilla/5.0 (Linux; Android 5.1) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/${version}.0.0.0 Safari/537.36`;

const chromium = testBrowser();

/** What browsers have learnt since version 85. */
function forgetNews(): void {
  // This helper stands in both functions because they run inside the page, where nothing from this
  // module can be reached.
  const forget = (owner: object, ...names: string[]) => {
    for (const name of names) Reflect.deleteProperty(owner, name);
  };
  forget(Object, 'hasOwn');
  forget(Array.prototype, 'at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted');
  forget(String.prototype, 'at', 'replaceAll');
  forget(window, 'structuredClone');
  // Once the accessor is gone, setting inert on an element only stores a value and blocks nothing.
  forget(HTMLElement.prototype, 'inert');
  // The three prototypes each have a copy of their own, so all of them must lose it.
  for (const { prototype } of [Element, Document, DocumentFragment]) forget(prototype, 'replaceChildren');
}

/** What they have learnt since the first tablets. The app around this one keeps a part of the screen. */
function forgetNearlyAll(): void {
  window.OrvaneAndroid = { viewport: () => '{"width": 1200, "height": 700}' };
  const forget = (owner: object, ...names: string[]) => {
    for (const name of names) Reflect.deleteProperty(owner, name);
  };
  forget(Object, 'assign', 'entries', 'fromEntries', 'hasOwn', 'values');
  forget(Array, 'from');
  forget(
    Array.prototype,
    'at',
    'fill',
    'find',
    'findIndex',
    'findLastIndex',
    'flatMap',
    'includes',
    'toReversed',
  );
  forget(String.prototype, 'at', 'includes', 'padStart', 'repeat', 'replaceAll', 'startsWith');
  forget(window, 'fetch', 'structuredClone', 'Event', 'ResizeObserver', 'TextDecoder', 'TextEncoder');
  for (const { prototype } of [Element, Document, DocumentFragment]) {
    forget(prototype, 'append', 'prepend', 'replaceChildren');
  }
  forget(
    Element.prototype,
    'after',
    'before',
    'closest',
    'matches',
    'remove',
    'replaceWith',
    'toggleAttribute',
  );
  forget(NodeList.prototype, 'forEach');
  forget(DOMRectReadOnly.prototype, 'x', 'y');
  // The methods have to go first, since the next line removes the name by which their prototype is
  // reached.
  forget(HTMLDialogElement.prototype, 'close', 'open', 'show', 'showModal');
  forget(window, 'HTMLDialogElement');

  forget(window, 'PointerEvent');
  forget(Element.prototype, 'hasPointerCapture', 'releasePointerCapture', 'setPointerCapture');
  for (const type of ['down', 'move', 'up', 'cancel', 'over', 'out', 'enter', 'leave']) {
    // The browser still sends pointer events although their constructor is gone. Capturing on the
    // window stops them before they reach any element, while events that the page makes itself are
    // not trusted and pass.
    const silence = (event: Event) => event.isTrusted && event.stopImmediatePropagation();
    window.addEventListener(`pointer${type}`, silence, true);
  }

  forget(CanvasRenderingContext2D.prototype, 'roundRect');
  const { addColorStop } = CanvasGradient.prototype;
  CanvasGradient.prototype.addColorStop = function (offset, color) {
    // Four or eight characters after the sign mean a color with alpha: #ff000080 is refused, and
    // #ff0000 goes on to the real method.
    if (/^#(.{4}|.{8})$/.test(color)) throw new SyntaxError(`The color ${color} could not be parsed`);
    addColorStop.call(this, offset, color);
  };
}

test('a battle starts in browsers that lack what came after version 85', async () => {
  const { page, troubles } = await openPage(chromium.browser, FILE_ADDRESS, forgetNews, {
    userAgent: userAgent(85),
  });
  expect(page.url()).toBe(FILE_ADDRESS);
  expect(await openDialogs(page)).toEqual(['launchDialog']);
  await startBattle(page);
  expect(troubles).toEqual([]);
});

test('a much older browser gets a page of its own, and fights a battle on it', async () => {
  const { page, troubles } = await openPage(chromium.browser, FILE_ADDRESS, forgetNearlyAll, {
    userAgent: userAgent(84),
  });
  await page.waitForURL(LEGACY_ADDRESS);
  await page.click('#launchDeployment');
  await expect.poll(() => openDialogs(page)).toEqual(['deploymentDialog']);
  // Without showModal there is no native backdrop, so the page has to lay one of its own, and only
  // one.
  expect(await page.locator('.legacy-dialog-backdrop').count()).toBe(1);
  const size = ({ offsetWidth, offsetHeight }: HTMLElement) => [offsetWidth, offsetHeight];
  // The app reports 1200 by 700, and the dialog leaves 16 pixels of each. The size of the browser
  // window must not count here.
  expect(await page.$eval('#deploymentDialog', size)).toEqual([1184, 684]);
  await page.click('#deployButton');
  await expect.poll(() => phase(page)).toBe('targeting');
  await page.mouse.click(500, 400);
  await expect.poll(() => phase(page)).toBe('running');

  await page.click('[data-command="rush"]');
  await page.mouse.click(700, 420);
  await page.click('#demoButton');
  // Each poll presses the button before it reads, so the polling itself drives the battle on until
  // the enemy has lost infantry.
  const losses = async () => {
    await page.click('#advance30');
    return page.evaluate(() => orvaneRiVoDesign?.getState().enemyLosses.infantry);
  };
  await expect.poll(losses).toBeGreaterThan(0);
  await page.click('#surrenderGame');
  await page.click('#confirmMatchAction');
  // The list has just this one entry, so the dialog that asked for confirmation must be closed by
  // now.
  await expect.poll(() => openDialogs(page)).toEqual(['resultDialog']);
  expect(troubles).toEqual([]);
});
