// Runs before `npm start` and `npm test` and installs what this machine lacks, so it may use nothing but Node itself.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { findChromium } from './chromium.mjs';

/** The first minor versions of Node that the build runs in; from 23 on it is every one. */
const OLDEST = { 20: 19, 22: 12 };

/**
 * Worked out from the URL because import.meta.dirname is missing in the older versions of Node
 * that checkNode has yet to turn away.
 */
const root = resolve(dirname(fileURLToPath(import.meta.url)), '..');

// The version comes first, so that an unsuitable Node is refused before npm installs anything with
// it.
checkNode();
if (packagesDiffer()) installPackages();
if (process.argv.includes('--browser')) prepareBrowser();

function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  // For a major without an entry the comparison with undefined is false, and the negation refuses
  // it: 18 and 21 stop here, as does 20.18, while 22.12 and 23.0 pass.
  if (major <= 22 && !(minor >= OLDEST[major])) {
    stop(`Node.js 20.19 or a later 20, or 22.12 or newer is needed; this is ${process.versions.node}.`);
  }
}

/** Also true after a pull that changed a version. */
function packagesDiffer() {
  const installedList = resolve(root, 'node_modules/.package-lock.json');
  if (!existsSync(installedList)) return true;
  const wanted = readPackages(resolve(root, 'package-lock.json'));
  const installed = readPackages(installedList);
  // The path '' is the project itself. Optional packages may rightly be absent, as npm leaves out
  // those for other systems. Packages that are installed but no longer wanted go unnoticed.
  return Object.entries(wanted).some(
    ([path, { version, optional }]) => path !== '' && !optional && installed[path]?.version !== version,
  );
}

function readPackages(file) {
  return JSON.parse(readFileSync(file, 'utf8')).packages;
}

function installPackages() {
  console.log('Installing the packages of the project …');
  const npm = process.env.npm_execpath;
  const args = ['ci', '--include=dev', '--no-audit', '--no-fund'];
  // Under npm the variable names npm's own script, which the running Node can execute without a
  // shell; otherwise npm has to be on PATH.
  const installed = npm ? run(process.execPath, [npm, ...args]) : run('npm', args);
  if (!installed) stop('The packages could not be installed: see the lines of npm above.');
}

function prepareBrowser() {
  // With CHROMIUM set, findChromium does not look on PATH, so installing a browser could not help
  // here.
  if (process.env.CHROMIUM && !findChromium()) {
    stop(`CHROMIUM names ${process.env.CHROMIUM}, which can't be run.`);
  }
  const missing = findChromium() ? [] : ['chromium'];
  if (!hasChineseFont()) missing.push('fontconfig', 'fonts-noto-cjk');
  if (missing.length === 0) return;
  const isDebianRoot = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  if (isDebianRoot) {
    console.log(`Installing ${missing.join(', ')} for the browser tests …`);
    // The results of both calls are ignored: the checks below look again and decide, whether or
    // not anything was installed.
    run('apt-get', ['update', '-qq']);
    run('apt-get', ['install', '-qq', '-y', '--no-install-recommends', ...missing]);
  }
  if (!findChromium()) {
    stop(
      'The browser tests need Chromium: install it (Debian: apt-get install chromium) ' +
        'or set CHROMIUM to the path of its program.',
    );
  }
  if (!hasChineseFont()) {
    stop(
      'The browser tests need a Chinese font: without one, text has another width than players see. ' +
        'Install one (Debian: apt-get install fontconfig fonts-noto-cjk).',
    );
  }
}

/** Other systems bring one along. */
function hasChineseFont() {
  if (process.platform !== 'linux') return true;
  // Without fc-list there is no output, which counts as no font; that is why fontconfig is
  // installed along with it.
  return Boolean(spawnSync('fc-list', [':lang=zh'], { encoding: 'utf8' }).stdout?.trim());
}

function run(command, args) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  const { status } = spawnSync(command, args, { cwd: root, env, stdio: ['ignore', 'inherit', 'inherit'] });
  // A command that could not start, or that a signal ended, has the status null and so counts as
  // failed.
  return status === 0;
}

function stop(reason) {
  console.error(reason);
  // Ends the process at once, so callers need no return after it.
  process.exit(1);
}
