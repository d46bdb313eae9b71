// Names everybody whose work the package carries, with the terms that he wants to be passed on.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';

const LIBRARY = /^.*[\\/]node_modules[\\/](?:@[^\\/]+[\\/])?[^\\/]+/;
const TERMS = /^(licen[cs]e|copying)/i;
const LINE = `\n\n${'-'.repeat(80)}\n\n`;

/** The files that the bundler has put into its output. */
export function sourcesOf({ output }) {
  return output.flatMap(({ moduleIds = [] }) => moduleIds);
}

/** `sources`: all files from which the package was made. */
export function writeLicenses(game, sources) {
  const libraries = new Set(sources.flatMap((source) => LIBRARY.exec(source) ?? []));
  const notices = [...libraries].sort().map(noticeOf);
  writeFileSync(resolve(game, 'licenses/libraries.txt'), `${notices.join(LINE)}\n`);
}

function noticeOf(library) {
  const { name, version } = JSON.parse(readFileSync(join(library, 'package.json'), 'utf8'));
  const terms = readdirSync(library).find((file) => TERMS.test(file));
  if (!terms) throw new Error(`${name} comes without a licence, so the package must not carry it`);
  return `${name} ${version}\n\n${readFileSync(join(library, terms), 'utf8').trim()}`;
}
