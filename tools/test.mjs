// `npm test`: every check one after the other, also after a failure, and a plain summary at the end.
import { spawnSync } from 'node:child_process';

/**
 * `needs` names the `script` of a step that must stand earlier in the list, because `perform` only
 * sees the results gathered so far.
 */
const STEPS = [
  { name: 'Format and lint', script: 'lint' },
  { name: 'Types', script: 'types' },
  { name: 'Unit tests', script: 'unit' },
  { name: 'Build', script: 'build' },
  { name: 'Browser tests', script: 'browser', needs: 'build' },
];

// A log that nobody watches live stays free of colour codes.
const env = process.stdout.isTTY ? process.env : { ...process.env, NO_COLOR: '1' };

const results = [];
for (const [index, step] of STEPS.entries()) {
  console.log(`\n=== ${index + 1} of ${STEPS.length}: ${step.name} ===`);
  results.push({ ...step, ...perform(step) });
}

console.log('\n=== Summary ===');
for (const { name, outcome, seconds } of results) {
  console.log(`${name.padEnd(18)}${outcome.padEnd(10)}${seconds.toFixed(1).padStart(6)} s`);
}
/**
 * A step that was left out counts as not passed, so it also makes the whole run fail.
 */
const failed = results.filter(({ outcome }) => outcome !== 'passed');
console.log(
  failed.length === 0 ? 'All checks passed.' : `Not passed: ${failed.map(({ name }) => name).join(', ')}.`,
);
// Setting the code instead of exiting at once lets pending output be written first.
process.exitCode = failed.length === 0 ? 0 : 1;

function perform({ script, needs }) {
  // Without `needs` this compares with undefined, which matches no script, so the step runs.
  if (results.some((earlier) => earlier.script === needs && earlier.outcome !== 'passed')) {
    console.log(`Left out, because the ${needs} failed.`);
    return { outcome: 'left out', seconds: 0 };
  }
  const start = performance.now();
  // This blocks until the script ends, so outputs never mix. `status` is null when npm cannot
  // start or a signal ends it, and that counts as failed. On Windows npm is a command script,
  // which needs a shell.
  const { status } = spawnSync('npm', ['run', '--silent', script], {
    env,
    stdio: ['ignore', 'inherit', 'inherit'],
    shell: process.platform === 'win32',
  });
  return { outcome: status === 0 ? 'passed' : 'failed', seconds: (performance.now() - start) / 1000 };
}
