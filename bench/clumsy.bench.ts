import { planningClock } from '../src/battle/motion/planningClock';
import { playClumsily } from './clumsy/clumsyBattle';

// `npm run bench -- clumsy [MINUTES] [FIRST SEED]`: whole shared battles of players who tap about without looking. No
// command of theirs may be thrown out. A seed that is printed with a fault plays the same battle again.

export const long = true;

const ERAS = ['cross', '1970', '2030'] as const;
/** Of one battle. */
const SECONDS = 300;

export function bench(): void {
  const [minutes = 5, first = 1] = process.argv.slice(3, 5).map(Number);
  const { now } = planningClock;
  const until = performance.now() + minutes * 60_000;
  for (let seed = first; performance.now() < until; seed++) {
    let looks = 0;
    planningClock.now = () => looks++;
    const era = ERAS[seed % ERAS.length];
    try {
      const answers = playClumsily({ seed, era, seconds: SECONDS, haste: 0.4 });
      console.log(
        `seed ${seed}  ${era}  ${[...answers].map(([kind, times]) => `${kind} ${times}`).join(', ')}`,
      );
    } catch (error) {
      console.log(`FAULT with seed ${seed}, ${era}:`, error);
    }
  }
  planningClock.now = now;
}
