/*
 * Keeps two armies in an endless fight and splits the cost of a step among its passes. Each round
 * moves the clock on, runs the passes in a fixed order on one shared battle, and then heals and
 * revives everybody, so that later rounds meet the same crowd as the first. Times and shots add up
 * over all rounds and are divided by the number of steps at the end.
 */
import { orientUnits } from '../src/battle/fire/chooseTarget';
import { fireLabBatteries } from '../src/battle/fire/labGuns';
import { projectilePass } from '../src/battle/fire/projectilePass';
import { unitFire } from '../src/battle/fire/unitFire';
import { updateVision } from '../src/battle/sight/vision';
import { actor } from '../src/battle/state/actorFactory';
import type { Actor, BattleState, Team } from '../src/battle/state/battleTypes';
import { create } from '../src/battle/state/createBattle';
import { VEHICLES } from '../src/rules/combat/regimentMakeup';
import { measure } from './measure';

/** Two armies of a thousand at rifle range, who never tire: each pass as it is in the worst of a battle. */
export function bench(): void {
  const s = create(1);
  s.units = [];
  s.phase = 'running';
  s.matchEnabled = true;
  for (let group = 0; group < 16; group++) {
    for (const team of [0, 1] as const) addRegiment(s, team, group);
  }
  // Copies, so that the full armies stay known whatever the battle does to its own lists.
  const armies: [Actor[], Actor[]] = [[...s.units], [...s.enemies]];
  let shots = 0;
  // Sums in the order of the names printed below. They are divided by all steps, also for passes
  // that run less often: sight that takes 3 ms in every sixth step is shown as 0.5 ms.
  const passes = [0, 0, 0, 0, 0];
  const timed = (index: number, work: () => void) => {
    const start = performance.now();
    work();
    passes[index] += performance.now() - start;
  };
  let steps = 0;
  const step = () => {
    s.elapsed += 0.05;
    steps++;
    if (steps % 6 === 0) timed(0, () => updateVision(s));
    timed(1, () => projectilePass(s));
    if (steps % 4 === 0) timed(2, () => orientUnits(s));
    // Counted after the shots in flight have been dealt with, so the difference is what the units
    // have fired in this step. The laboratories come later and are not in it.
    const before = s.projectiles.length;
    timed(3, () => unitFire(s));
    shots += s.projectiles.length - before;
    timed(4, () => fireLabBatteries(s));
  };
  // Healing is part of the round's total time, but of none of the five passes.
  const round = () => {
    step();
    refresh(s, armies);
  };
  measure(`a step of fighting, ${armies.flat().length} actors`, round, 4);
  const names = ['sight', 'shots in flight', 'targets', 'fire', 'laboratories'];
  console.log(names.map((name, i) => `${name} ${(passes[i] / steps).toFixed(3)} ms`).join(', '));
  console.log(`${(shots / steps).toFixed(1)} shots a step`);
}

function addRegiment(s: BattleState, team: Team, group: number): void {
  const side = team === 0 ? s.units : s.enemies;
  // Even groups stand 60 from the middle line and odd ones 150, so the front ranks are 120 apart.
  const x = 2250 + (team === 0 ? -1 : 1) * (60 + 90 * (group % 2));
  // Two groups share a row, one behind the other: groups 0 and 1 at 250, groups 14 and 15 at 1860.
  const y = 250 + Math.floor(group / 2) * 230;
  VEHICLES.forEach((role, i) => {
    const vehicle = { id: `${team}_${group}_${i}`, type: 'vehicle', role, team, x, y: y + i * 20 } as const;
    side.push(actor(s, vehicle));
    for (let slot = 0; slot < 5; slot++) {
      const soldier = actor(s, {
        id: `${vehicle.id}_${slot}`,
        type: 'infantry',
        role: slot === 4 ? 'antitank' : slot === 3 ? 'machinegun' : 'rifle',
        team,
        x: x + 14 * (slot + 1),
        y: vehicle.y + (slot % 2) * 9,
        escortId: vehicle.id,
        escortSlot: slot,
      });
      side.push(soldier);
    }
  });
}

/** Heals everybody and brings the fallen back. */
function refresh(s: BattleState, armies: readonly [Actor[], Actor[]]): void {
  for (const a of armies.flat()) {
    a.hp = a.maxHp;
    a.grenades = 6;
    a.charges = 2;
    a.reaction = null;
    // The living only need their supplies. The fallen must also go back into the index to be found
    // by id.
    if (a.alive) continue;
    a.alive = true;
    s.actorIndex.set(a.id, a);
  }
  // Fresh copies again, or a change to the battle's list would reach the army kept for the next
  // round.
  s.units = [...armies[0]];
  s.enemies = [...armies[1]];
  s.wrecks = [];
}
