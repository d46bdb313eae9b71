// Runs a TypeScript program of this project in Node: `node tools/run.mjs bench/run.ts [arguments]`.
// It is bundled first, because benchmarks must measure plain code and not a loader's wrappers.
import { rmSync } from 'node:fs';
import { basename, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'vite';

const root = resolve(import.meta.dirname, '..');
const [entry, ...rest] = process.argv.slice(2);
if (!entry) throw new Error('Name the TypeScript file to run');

const name = basename(entry, '.ts');
const outDir = resolve(root, '.cache/run', `${name}-${process.pid}`);
await build({
  root,
  configFile: false,
  logLevel: 'warn',
  publicDir: false,
  build: {
    ssr: resolve(entry),
    outDir,
    target: 'node20',
    minify: false,
    rolldownOptions: { output: { entryFileNames: `${name}.mjs`, codeSplitting: false } },
  },
});
process.argv = [process.argv[0], resolve(entry), ...rest];
try {
  await import(pathToFileURL(resolve(outDir, `${name}.mjs`)).href);
} finally {
  rmSync(outDir, { recursive: true, force: true });
}
