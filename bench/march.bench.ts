/*
 * Times a step of pure movement: routes waiting in the queue are worked on first, then every actor
 * moves. Now and then all get a new goal at the other end of the map.
 */
import { move } from '../src/battle/motion/actorMotion';
import { processPaths } from '../src/battle/motion/pathQueue';
import { routeTo } from '../src/battle/motion/routeRequests';
import { addRegiment } from '../src/battle/state/actorFactory';
import type { BattleState } from '../src/battle/state/battleTypes';
import { create } from '../src/battle/state/createBattle';
import { measure } from './measure';

const REGIMENTS = 34;

/** Two thousand actors who march up and down the map: nobody ever stands. */
export function bench(): void {
  const s = create(1);
  s.phase = 'running';
  // Adds regiments until there are at least 2040 actors.
  while (s.units.length < REGIMENTS * 60) addRegiment(s, Math.floor(s.units.length / 60) % 5, false, '1970');
  let steps = 0;
  measure(`a step of marching, ${s.units.length} actors`, () => {
    // Step 0 sends them to 3500, step 800 back to 800, step 1600 to 3500 again. The counter has
    // already gone up when the second test reads it, hence the 1.
    if (steps++ % 800 === 0) sendAll(s, steps % 1600 === 1 ? 3500 : 800);
    s.elapsed += 0.05;
    processPaths(s);
    for (const a of s.units) move(s, a, 0.05);
  });
}

function sendAll(s: BattleState, x: number): void {
  s.units.forEach((a, i) => {
    routeTo(s, a, { x, y: 400 + (i % 1500) });
  });
}
