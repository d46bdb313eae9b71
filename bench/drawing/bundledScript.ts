import { resolve } from 'node:path';
import { build } from 'vite';

/** The text of a script that runs in a browser, with all that it imports. */
export async function bundledScript(file: string): Promise<string> {
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    build: { write: false, rolldownOptions: { input: resolve(file), output: { format: 'iife' } } },
  });
  const [bundle] = Array.isArray(result) ? result : [result];
  if (!('output' in bundle)) throw new Error(`${file} was not bundled`);
  return bundle.output[0].code;
}
