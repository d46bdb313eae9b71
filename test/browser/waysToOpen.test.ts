/*
 * Opens the same package from the server that `npm start` brings up, from Vite's preview server
 * and straight from its folder, and compares what the page then offers. `beforeAll` fills in the
 * two addresses that are known only once their servers run, and `afterAll` ends both servers. The
 * last two tests need neither server: one edits a copy of the package and opens it, the other
 * holds the list of licences against the dependencies.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { pathToFileURL } from 'node:url';
import { type PreviewServer, preview } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { FILE_ADDRESS } from './battlePage';
import { BATTLE_PAGE, openPage, PACKAGE, testBrowser } from './chromium';

const chromium = testBrowser();
let game: ReturnType<typeof startGame>;
let foreignServer: PreviewServer;
const addresses = { folder: FILE_ADDRESS, own: '', foreign: '' };

beforeAll(async () => {
  game = startGame();
  // The path is simply appended, so the printed address has to end with a slash.
  addresses.own = `${await printedAddress(game)}offline/game/`;
  foreignServer = await preview({
    configFile: false,
    logLevel: 'silent',
    build: { outDir: PACKAGE },
    preview: { host: '127.0.0.1', port: 4900 },
  });
  // Vite moves on to another port when 4900 is taken, so the address is asked of the server.
  addresses.foreign = new URL(BATTLE_PAGE, foreignServer.resolvedUrls?.local[0]).href;
});

afterAll(async () => {
  // A process that has ended sends no second `exit`, and waiting for one would hang. The optional
  // signs cover a `beforeAll` that failed halfway.
  if (game?.pid && game.exitCode === null) {
    const ended = once(game, 'exit');
    // A negative number signals the whole process group, so what npm has started ends too. The
    // wait for `exit` is set up before, so that the event can't be missed.
    process.kill(-game.pid);
    await ended;
  }
  await foreignServer?.close();
});

/** The command that players type. It builds the game anew, while other tests play in it. */
function startGame() {
  // Port 0 lets the system choose a free one, which is why the address must be read from the
  // output.
  return spawn('npm', ['start', '--', '--port', '0'], {
    // Under its name for tests the bundler would make another package.
    env: { ...process.env, NODE_ENV: undefined },
    // In a group of its own, so that it ends with all that it has started.
    detached: true,
    stdio: ['ignore', 'pipe', 'inherit'],
  });
}

async function printedAddress({ stdout }: ReturnType<typeof startGame>): Promise<string> {
  let printed = '';
  for await (const line of createInterface(stdout)) {
    printed += `${line}\n`;
    // Other lines give no match, and the empty array leaves `address` undefined. If the output
    // ends without a match, the error below shows all that was printed.
    const [, address] = /^Play at (.+)/.exec(line) ?? [];
    if (address) return address;
  }
  throw new Error(`npm start has ended: ${printed}`);
}

// The table is read while the tests are declared, when two of the addresses are still empty. So it
// carries their keys, and the test looks the address up.
test.each([
  ['our own server', 'own'],
  ['another file server', 'foreign'],
  ['a plain folder', 'folder'],
] as const)('the battle page starts from %s', async (_, way) => {
  const { page, troubles } = await openPage(chromium.browser, addresses[way]);
  expect(await page.evaluate(() => window.OrvaneRiVoSettings.rules.researchSeconds)).toBe(360);
  // A file server has no account service, which the page can't know before it has asked.
  const own = troubles.filter((trouble) => way !== 'foreign' || !trouble.includes('/api/'));
  expect(own).toEqual([]);
});

test('the page opened from a folder shows the same as the served one, but no ways to others', async () => {
  const [served, opened] = await Promise.all(
    [addresses.own, addresses.folder].map(async (address) => {
      const { page } = await openPage(chromium.browser, address);
      await page.waitForSelector('#launchDialog[open]');
      const modules = await page.evaluate(() =>
        Object.keys(window).filter((name) => name.startsWith('OrvaneRiVo')),
      );
      return { card: (await page.innerText('.launch-card')).split(/\n+/), modules };
    }),
  );
  expect(served.modules).toEqual(opened.modules);
  // The served card must begin with the very lines of the opened one, in their order, and end with
  // these four.
  expect(served.card).toEqual([...opened.card, '世界之战', '附近对战', '返回平台', '退出游戏']);
});

test('a designer changes values in the delivered package without a build', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'orvane-designer-'));
  try {
    cpSync(PACKAGE, folder, { recursive: true });
    const file = join(folder, 'offline/game/orvane-rivo-defaults.js');
    const [begin, end] = ['/* SETTINGS_JSON_BEGIN */', '/* SETTINGS_JSON_END */'];
    // Cuts the file into what stands before, between and after the marks. Each mark must occur
    // once, since anything behind a second one would be lost when the parts are joined again.
    const [before, rest] = readFileSync(file, 'utf8').split(begin);
    const [json, after] = rest.split(end);
    // Nothing is set between the marks on delivery, so the 300 below can only come from this edit.
    expect(JSON.parse(json)).toEqual({});
    writeFileSync(file, `${before}${begin}{"rules": {"researchSeconds": 300}}${end}${after}`);

    const { page } = await openPage(chromium.browser, pathToFileURL(join(folder, BATTLE_PAGE)).href);
    expect(await page.evaluate(() => window.OrvaneRiVoSettings.rules.researchSeconds)).toBe(300);
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
});

test('the package names everybody whose work it carries', () => {
  const names = readFileSync(join(PACKAGE, 'offline/game/licenses/libraries.txt'), 'utf8');
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
  // Only the local server needs it.
  delete dependencies.ws;
  // A name has to be followed by its version just as `package.json` writes it, so a new version
  // there fails here until the list follows.
  expect(
    Object.keys(dependencies).filter((name) => !names.includes(`${name} ${dependencies[name]}`)),
  ).toEqual([]);
});
