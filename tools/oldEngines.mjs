// Writes what browsers of former years need: a page of its own for the oldest, and functions that others lack.
import { copyFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, resolve } from 'node:path';
import { transformSync } from '@swc/core';
import { oldStyles } from './oldStyles.mjs';

/** Read by engines of any age, on both pages. */
const FOR_ALL = ['compat.js', 'legacy/orvane-rivo-legacy-runtime.js'];

/** The page for old engines has a translation of these. */
const TRANSLATED = ['device.js', 'platform.js', 'page.js'];

/** By the names that `src/screens/compatibility/supplements.ts` knows. */
const SUPPLEMENTS = {
  'orvane-rivo-utf8.js': 'text-encoding-utf-8/lib/encoding.js',
  'vendor/standard-library.js': 'core-js-bundle/minified.js',
  'vendor/resize-observer.js': 'resize-observer-polyfill/dist/ResizeObserver.global.js',
  'legacy/pointer-events.js': 'pepjs/dist/pep.js',
  'legacy/fetch.js': 'whatwg-fetch/dist/fetch.umd.js',
};

const { resolve: findPackageFile } = createRequire(import.meta.url);

/** `game`: the folder of the battle page, with its scripts in it. Answers the files of others that it now holds. */
export function writeForOldEngines(game) {
  const copied = Object.entries(SUPPLEMENTS).map(([name, source]) => {
    const [from, to] = [findPackageFile(source), resolve(game, name)];
    mkdirSync(dirname(to), { recursive: true });
    copyFileSync(from, to);
    return from;
  });
  for (const script of FOR_ALL) translate(game, script, script);
  for (const script of TRANSLATED) translate(game, script, `legacy/${script}`);

  const styles = resolve(game, 'styles');
  writeFileSync(resolve(styles, 'legacy.css'), oldStyles(readWithImports(styles, 'page.css')));
  writeLegacyPage(game);
  return copied;
}

/** The game's page, but for what it loads. */
function writeLegacyPage(game) {
  const addresses = TRANSLATED.map((script) => [`"${script}"`, `"legacy/${script}"`]);
  let page = readFileSync(resolve(game, 'index.html'), 'utf8');
  for (const [address, other] of [...addresses, ['"styles/page.css"', '"styles/legacy.css"']]) {
    const parts = page.split(address);
    if (parts.length !== 2) throw new Error(`The battle page does not load ${address} once`);
    page = parts.join(other);
  }
  writeFileSync(resolve(game, 'orvane-rivo-legacy.html'), page);
}

function readWithImports(folder, file) {
  const text = readFileSync(resolve(folder, file), 'utf8');
  return text.replace(/@import "(.+)";/g, (_, other) => readWithImports(folder, other));
}

function translate(game, script, target) {
  const source = readFileSync(resolve(game, script), 'utf8');
  const { code } = transformSync(source, {
    configFile: false,
    swcrc: false,
    isModule: false,
    minify: true,
    jsc: { target: 'es5' },
  });
  writeFileSync(resolve(game, target), code);
}
