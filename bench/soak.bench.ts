import { planningClock } from '../src/battle/motion/planningClock';
import { playSoakMatch, type SoakReport } from './soak/soakMatch';
import { MODES } from './soak/soakModes';

// `npm run bench -- soak [MINUTES] [FIRST SEED] [MODE]`: whole matches whose players do whatever comes into their
// minds, in every mode in turn. A seed that is printed with a fault plays the same match again.

export const long = true;

const LIMIT = 600;

export function bench(): void {
  const [minutes = 5, first = 1] = process.argv.slice(3, 5).map(Number);
  const wanted = process.argv[5] ?? '';
  const modes = MODES.filter(({ name }) => name.includes(wanted));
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
  for (const { name } of modes)
    sumUp(
      name,
      reports.filter(({ mode }) => mode.name === name),
    );
}

function tell({ seed, mode, seconds, end, faults, standers, stood }: SoakReport): void {
  console.log(
    `seed ${seed}  ${mode.name}  ${end} after ${seconds} s, ${standers.length} stood (${(100 * stood).toFixed(2)} %)`,
  );
  for (const fault of faults.slice(0, 5)) console.log(`  FAULT ${fault}`);
  for (const { id, kind, at, goal, time } of standers.slice(0, 4)) {
    const place = ({ x, y }: { x: number; y: number }) => `${Math.round(x)},${Math.round(y)}`;
    console.log(
      `  ${id} (${kind}) stood at ${place(at)} on its way to ${place(goal)} at ${Math.round(time)} s`,
    );
  }
}

function sumUp(name: string, reports: readonly SoakReport[]): void {
  if (reports.length === 0) return;
  const standers = reports.reduce((sum, report) => sum + report.standers.length, 0);
  const stood = reports.reduce((sum, report) => sum + report.stood, 0) / reports.length;
  const faults = reports.filter((report) => report.faults.length > 0).length;
  console.log(
    `${name.padEnd(18)} ${reports.length} matches, ${faults} with faults, ${standers} stood (${(100 * stood).toFixed(2)} % of the time)`,
  );
}
