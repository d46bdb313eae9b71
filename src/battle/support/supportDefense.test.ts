/*
 * Checks whom the support weapons defend themselves against and what they do about it.
 * `supportDefense` writes a target id on each gun, and `artilleryStages` reads it to fire, so
 * `defend` has to run first in a step. The fire zones are tested through `artillerySalvos`, which
 * passes over guns that have such a target.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { Actor, ActorType, BattleState } from '../../records/battleTypes';
import { actor } from '../state/actorFactory';
import { create } from '../state/createBattle';
import { artillerySalvos, artilleryStages } from './artilleryGun';
import { requestRocketFire } from './rocketLauncher';
import { supportDefense } from './supportDefense';

let s: BattleState;

beforeEach(() => {
  s = create();
  s.phase = 'running';
  s.elapsed = 100;
});

function place(id: string, type: ActorType, x: number, y: number): Actor {
  // The type decides the side: guns and launchers join the player's support, everybody else the
  // enemies.
  const own = type === 'artillery' || type === 'rocket';
  const a = actor(s, { id, type, team: own ? 0 : 1, x, y, supportStage: own ? 'ready' : undefined });
  (own ? s.supportUnits : s.enemies).push(a);
  return a;
}

function defend(): (string | null | undefined)[] {
  supportDefense(s, s.supportUnits, s.enemies);
  return s.supportUnits.map((gun) => gun.defenseTargetId);
}

describe('guns', () => {
  it('leave a soldier to the nearest of them, on a tie to the first by id', () => {
    place('A2', 'artillery', 1000, 600);
    place('A10', 'artillery', 1000, 1000);
    place('e1', 'infantry', 1200, 800);
    // Both guns are equally far from e1, and ids compare as text, so "A10" comes before "A2".
    expect(defend()).toEqual([null, 'e1']);
    place('e2', 'infantry', 1000, 700);
    expect(defend()).toEqual(['e2', 'e1']);
  });

  it('all turn to a tank that is near one of them', () => {
    place('A1', 'artillery', 700, 500);
    place('A2', 'artillery', 700, 1900);
    place('e1', 'infantry', 700, 1800);
    place('e2', 'vehicle', 900, 500);
    // A2 has a soldier 100 away and the tank 1400 away, yet it takes the tank, because armour goes
    // before personnel.
    expect(defend()).toEqual(['e2', 'e2']);
  });

  it('fire straight at a near enemy, and shell the ground around a far one', () => {
    const gun = place('A1', 'artillery', 700, 700);
    const tank = place('e1', 'vehicle', 900, 700);
    const fight = () => {
      // Clears the reload left by the previous fight; the three seconds that follow give the gun
      // time to aim.
      gun.readyAt = 0;
      for (let i = 0; i < 60; i++) {
        s.elapsed += 0.05;
        defend();
        artilleryStages(s, s.supportUnits);
      }
      const { kind, automatic } = s.projectiles[s.projectiles.length - 1];
      return [gun.fireMode, kind, automatic];
    };
    expect(fight()).toEqual(['point_defense', 'defense_cannon', false]);
    // The tank is now 550 away instead of 200, beyond the range of direct fire.
    tank.x = 1250;
    expect(fight()).toEqual(['defense_bombardment', 'artillery', true]);
  });

  it('share out the fire zones in turn', () => {
    const zones = [500, 900, 1300].map((y) => ({ x: 1500, y, radius: 95 }));
    s.fires['1970'] = { enabled: true, zones };
    for (let i = 1; i <= 4; i++) place(`A${i}`, 'artillery', 700, 400 * i);
    artillerySalvos(s, s.supportUnits);
    // A zone is reserved before the gun has aimed, so one call shows the sharing: the cursor
    // counts 0 to 3, and 3 % 3 brings the fourth gun back to the first zone.
    expect(s.supportUnits.map((gun) => gun.reservedFirePoint)).toEqual([...zones, zones[0]]);
    const fired = new Set<number>();
    for (let i = 0; i < 200; i++) {
      s.elapsed += 0.05;
      artillerySalvos(s, s.supportUnits);
    }
    for (const shot of s.projectiles) if (shot.area) fired.add(shot.area.y);
    expect([...fired].sort((a, b) => a - b)).toEqual([500, 900, 1300]);
  });
});

describe('a launcher', () => {
  it('runs from enemies, but not right after an order', () => {
    const launcher = place('R1', 'rocket', 900, 700);
    const enemy = place('e1', 'infantry', 1300, 700);
    requestRocketFire(s, launcher, { x: 1500, y: 900, radius: 390 });
    // A pending order alone would keep the launcher in place, so it is cleared to leave only the
    // grace of 2.1 seconds. At 2 seconds the launcher stays, at 2.2 it runs.
    launcher.pendingFireArea = null;
    launcher.manualPrepare = null;
    s.elapsed += 2;
    defend();
    expect(launcher.supportStage).toBe('preparing');
    s.elapsed += 0.2;
    defend();
    expect(launcher.supportStage).toBe('evading');
    // Running 440 straight away from an enemy at 400 would give 840; the lower bound leaves room
    // for a slanting flight.
    expect(Math.hypot(launcher.goal.x - enemy.x, launcher.goal.y - enemy.y)).toBeGreaterThan(700);
  });
});
