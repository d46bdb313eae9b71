import { planningClock } from '../src/battle/motion/planningClock';
import type { Point } from '../src/records/battleTypes';
import { playSoakMatch, type SoakReport } from './soak/soakMatch';
import { MODES } from './soak/soakModes';

// `npm run bench -- soak [MINUTES] [FIRST SEED] [MODE]`: whole matches whose players do whatever comes into their
// minds, in every mode in turn. Nothing may be thrown, nobody lost or forgotten, and no restored save may take another
// course. A seed that is printed with a fault plays the same match again, together with its mode.

export const long = true;

/** Seconds of battle after which a match is broken off. */
const LIMIT = 600;

export function bench(): void {
  const [minutes = 5, first = 1] = process.argv.slice(3, 5).map(Number);
  const wanted = process.argv[5] ?? '';
  const modes = MODES.filter(({ name }) => name.includes(wanted));
  if (modes.length === 0) throw new Error(`The modes are ${MODES.map(({ name }) => name).join(', ')}`);
  const { now } = planningClock;
  // How many routes fit into a step must not depend on the machine.
  planningClock.now = () => 0;
  const until = performance.now() + minutes * 60_000;
  const reports: SoakReport[] = [];
  for (let seed = first; performance.now() < until; seed++) {
    const report = playSoakMatch(seed, modes[seed % modes.length], LIMIT);
    reports.push(report);
    tell(report);
  }
  planningClock.now = now;
  console.log('');
  for (const { name } of modes)
    sumUp(
      name,
      reports.filter(({ mode }) => mode.name === name),
    );
}

function tell({ seed, mode, seconds, saves, end, faults, standers }: SoakReport): void {
  console.log(
    `seed ${seed}  ${mode.name}  ${end} after ${seconds} s, ${saves} saves, ${standers.length} stood`,
  );
  for (const fault of faults.slice(0, 5)) console.log(`  FAULT with seed ${seed}, ${mode.name}: ${fault}`);
  for (const { id, kind, at, goal, time, orders } of standers.slice(0, 3)) {
    const why = orders > 1 ? `, called to ${orders} places` : '';
    console.log(
      `  ${id} (${kind}) stood at ${place(at)} on his way to ${place(goal)} at ${Math.round(time)} s${why}`,
    );
  }
}

function place({ x, y }: Point): string {
  return `${Math.round(x)},${Math.round(y)}`;
}

function sumUp(name: string, reports: readonly SoakReport[]): void {
  if (reports.length === 0) return;
  const standers = reports.flatMap((report) => report.standers);
  const torn = standers.filter(({ orders }) => orders > 1).length;
  const share = reports.reduce((sum, { stood }) => sum + stood, 0) / reports.length;
  const faults = reports.filter((report) => report.faults.length > 0).length;
  console.log(
    `${name.padEnd(16)} ${reports.length} matches, ${faults} with faults; ${standers.length - torn} stood, ` +
      `${torn} more between orders: ${(100 * share).toFixed(3)} % of everybody's time`,
  );
}
