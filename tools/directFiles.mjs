// Writes what devices load to play with each other, and a record of it: they only do so when they run the same build.
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { resolve, sep } from 'node:path';
import { build } from 'vite';

// Only pages load by themselves what older engines lack, and what a designer has changed.
const SUPPLEMENTS =
  'if (!Object.hasOwn || ![].at || ![].findLast) importScripts("../offline/game/vendor/standard-library.js");';
const CHANGES = 'try { importScripts("../offline/game/orvane-rivo-defaults.js"); } catch (error) {}';
const BANNER = `${SUPPLEMENTS}\n${CHANGES}`;

// Workers load classic scripts; the client is a module, whose exports the host of the page calls.
const FILES = [
  { source: 'direct/authority.ts', name: 'authority.js', target: 'chrome85', format: 'iife', banner: BANNER },
  {
    source: 'direct/authority.ts',
    name: 'authority-legacy.js',
    target: 'chrome61',
    format: 'iife',
    banner: BANNER,
  },
  // The first engines that can compress.
  { source: 'direct/codec.ts', name: 'codec.js', target: 'chrome80', format: 'iife', banner: SUPPLEMENTS },
  { source: 'direct/client.ts', name: 'client.js', target: 'chrome80', format: 'es' },
];

/** `draft`: the folder of the package that is being built. Answers what the bundler has put out. */
export async function writeDirectFiles(root, draft) {
  const rules = buildIdentity(root);
  const outDir = resolve(draft, 'direct');
  const bundles = [];
  for (const file of FILES) bundles.push(await bundle(root, outDir, file, rules));
  const files = Object.fromEntries(
    FILES.map(({ name }) => {
      const bytes = readFileSync(resolve(outDir, name));
      return [name, { size: bytes.length, sha256: digestOf(bytes) }];
    }),
  );
  writeFileSync(resolve(outDir, 'build.json'), `${JSON.stringify({ rules, files }, null, 2)}\n`);
  return bundles;
}

/** The same sources make the same identity, on every machine. */
function buildIdentity(root) {
  const { name } = JSON.parse(readFileSync(resolve(root, 'package.json'), 'utf8'));
  return {
    protocol: 1,
    platform: digestOf(`${name} mobile`),
    // Battles read the number: later releases begin with a choice of targets.
    version: 'v220-room-voice',
    digest: digestOf(sourcesOf(root)),
    channel: 'mobile',
    protection: 'ri-vo-title-v220',
    navigation: 'mobile-reserved',
  };
}

function sourcesOf(root) {
  const folder = resolve(root, 'src');
  const files = readdirSync(folder, { recursive: true })
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
    .map((file) => file.replaceAll(sep, '/'))
    .sort();
  return files
    .map((file) => `${file}\n${readFileSync(resolve(folder, file), 'utf8').replaceAll('\r\n', '\n')}`)
    .join('\n');
}

function digestOf(content) {
  return createHash('sha256').update(content).digest('hex');
}

function bundle(root, outDir, { source, name, target, format, banner }, rules) {
  return build({
    root,
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    define: { __ORV_DIRECT_RULES__: JSON.stringify(rules) },
    build: {
      outDir,
      emptyOutDir: false,
      target,
      chunkSizeWarningLimit: 8000,
      rolldownOptions: {
        input: resolve(root, 'pages', source),
        preserveEntrySignatures: 'strict',
        output: { format, entryFileNames: name, banner },
      },
    },
  });
}
