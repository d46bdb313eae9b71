import type { Actor } from '../../records/battleTypes';

/** Who belongs to a formation. */
interface Muster {
  settled: Actor[];
  /** Still on their way to join. */
  joining: Actor[];
}

interface Roll {
  units: readonly Actor[];
  musters: Map<string, Muster>;
}

let current: Roll | null = null;

/**
 * Notes once which formation everybody belongs to, for as long as `review` runs: officers who plan ask for the
 * members of all formations hundreds of times. Nobody may fall, join or change formation meanwhile.
 */
export function callTheRoll(units: readonly Actor[], review: () => void): void {
  current = { units, musters: musterAll(units) };
  try {
    review();
  } finally {
    current = null;
  }
}

/** What a roll over these units says about a formation; undefined when none has been called. */
export function musterOf(units: readonly Actor[], formationId: string): Muster | undefined {
  return current?.units === units ? (current.musters.get(formationId) ?? NOBODY) : undefined;
}

const NOBODY: Muster = { settled: [], joining: [] };

function musterAll(units: readonly Actor[]): Map<string, Muster> {
  const musters = new Map<string, Muster>();
  for (const u of units) {
    if (!u.formationId || u.alive === false) continue;
    let muster = musters.get(u.formationId);
    if (!muster) {
      muster = { settled: [], joining: [] };
      musters.set(u.formationId, muster);
    }
    if (u.reinforcementJoining) muster.joining.push(u);
    else muster.settled.push(u);
  }
  return musters;
}
