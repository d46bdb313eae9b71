import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** The name of the build in a package's folder. Pages ask it from their own address, and compare it. */
export function readBuild(root: string): string {
  try {
    const { rules } = JSON.parse(readFileSync(join(root, 'direct/build.json'), 'utf8'));
    return `${rules.version}-${rules.digest.slice(0, 8)}`;
  } catch {
    // A package without battles between devices has no name.
    return 'v0';
  }
}

/** Below it the package is served once more: there the game page knows that a program of this machine serves it. */
export function hostFolder(build: string): string {
  return `/${createHash('sha256').update(build).digest('hex').slice(0, 48)}`;
}
