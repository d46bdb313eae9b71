// Writes the package to `dist/`: the address tree of `pages/`, its scripts bundled, the clips of its sounds, and
// everything else as it is.
import { cpSync, existsSync, renameSync, rmSync } from 'node:fs';
import { basename, dirname, extname, resolve } from 'node:path';
import { build } from 'vite';
import { writeDirectFiles } from './directFiles.mjs';
import { sourcesOf, writeLicenses } from './licenses.mjs';
import { writeForOldEngines } from './oldEngines.mjs';
import { writeSoundBanks } from './soundBanks.mjs';

// Each becomes one classic script beside its page. A page opened from a folder can load nothing else:
// browsers refuse module scripts and requests there.
const SCRIPTS = [
  'offline/game/compat.ts',
  'offline/game/device.ts',
  'offline/game/page.ts',
  'offline/game/platform.ts',
  'offline/game/transfer.ts',
  'offline/game/legacy/orvane-rivo-legacy-runtime.ts',
  'platform/launcher.ts',
  'platform/launch-network.ts',
];
const SOURCES = ['.ts', '.md'];

const root = resolve(import.meta.dirname, '..');
const pages = resolve(root, 'pages');
const dist = resolve(root, 'dist');
const draft = resolve(root, `.dist-${process.pid}`);
const former = `${draft}-former`;

try {
  cpSync(pages, draft, { recursive: true, filter: (path) => !SOURCES.includes(extname(path)) });
  const game = resolve(draft, 'offline/game');
  writeSoundBanks(game);
  const bundles = await Promise.all(SCRIPTS.map(bundle));
  const copied = writeForOldEngines(game);
  bundles.push(...(await writeDirectFiles(root, draft)));
  writeLicenses(game, [...bundles.flatMap(sourcesOf), ...copied]);
  // A build that fails leaves the last package in its place, and somebody may be playing in it.
  if (existsSync(dist)) renameSync(dist, former);
  renameSync(draft, dist);
} finally {
  for (const folder of [draft, former]) rmSync(folder, { recursive: true, force: true });
}
console.log(`The package is in ${dist}`);

function bundle(script) {
  return build({
    root,
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    build: {
      outDir: resolve(draft, dirname(script)),
      emptyOutDir: false,
      // Older engines get a page of their own.
      target: 'chrome85',
      chunkSizeWarningLimit: 8000,
      rolldownOptions: {
        input: resolve(pages, script),
        output: { format: 'iife', entryFileNames: `${basename(script, '.ts')}.js` },
      },
    },
  });
}
