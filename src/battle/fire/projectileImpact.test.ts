/*
 * Checks what a strike does to actors, shields of cover, laboratories and barracks, and how a
 * sticky bomb lives from throw to blast. Most cases build a small match, place actors at measured
 * distances and call `impactProjectile` directly through `strike`, without any flight. The
 * laboratory gun and the sticky bomb are launched instead, and there the clock has to be moved by
 * hand before each `projectilePass`.
 */
import { describe, expect, it } from 'vitest';
import type { Actor, BattleState, Point, Projectile, WeaponKind } from '../../records/battleTypes';
import { BASES } from '../state/battleTables';
import { emptyMatch, field } from '../testing/smallMatch';
import { launch } from './launchProjectile';
import { impactProjectile } from './projectileImpact';
import { projectilePass } from './projectilePass';

/** A shot that strikes at a point at once. */
function strike(s: BattleState, kind: WeaponKind, target: Point, more: Partial<Projectile> = {}): Projectile {
  const p: Projectile = {
    id: s.actorSequence++,
    unitId: 'test',
    team: 0,
    sourceKnown: true,
    kind,
    from: { x: 1000, y: 1200 },
    target: { x: target.x, y: target.y },
    start: s.elapsed,
    duration: 0.5,
    impacted: false,
    accurate: true,
    ...more,
  };
  impactProjectile(s, p);
  return p;
}

const hurt = (a: Actor) => a.hp < a.maxHp || !a.alive;
const tank = { type: 'vehicle', role: 'tank' } as const;

describe('an impact', () => {
  // The aimed tank is hit although another stands nearer, 2 against 10 away. Once it has moved 100
  // away it is out of the radius, and the shot falls to the nearest.
  it('of a single-target weapon hits the aimed actor, else the nearest', () => {
    const s = emptyMatch();
    const near = field(s, 1, { ...tank, x: 2002, y: 1200 });
    const aimed = field(s, 1, { ...tank, x: 2010, y: 1200 });
    strike(s, 'direct', { x: 2000, y: 1200 }, { targetId: aimed.id });
    expect([hurt(near), hurt(aimed)]).toEqual([false, true]);
    aimed.x = 2100;
    // Healed again, so that the second check sees only the second shot.
    aimed.hp = aimed.maxHp;
    strike(s, 'direct', { x: 2000, y: 1200 }, { targetId: aimed.id });
    expect([hurt(near), hurt(aimed)]).toEqual([true, false]);
  });

  it('of a blast hits everybody in the radius, friends only with dangerous weapons', () => {
    const s = emptyMatch();
    const friend = field(s, 0, { ...tank, x: 2010, y: 1200 });
    // The tanks at 36 and 37 pin the edge of the cannon's blast between these two distances.
    const enemies = [0, 36, 37].map((distance) => field(s, 1, { ...tank, x: 2000, y: 1200 + distance }));
    strike(s, 'cannon', { x: 2000, y: 1200 });
    expect(enemies.map(hurt)).toEqual([true, true, false]);
    expect(hurt(friend)).toBe(false);
    strike(s, 'demolition', { x: 2000, y: 1200 });
    expect(hurt(friend)).toBe(true);
  });

  it('of a rifle shot is taken by the vehicle that stands before its soldier', () => {
    const s = emptyMatch();
    // The shot comes from x 1000 along y 1200, so the vehicle stands 50 in front of the soldier
    // and 10 beside the line.
    const escort = field(s, 1, { ...tank, x: 1950, y: 1210 });
    const soldier = field(s, 1, { x: 2000, y: 1200, escortId: escort.id });
    strike(s, 'direct', soldier);
    expect([hurt(escort), hurt(soldier)]).toEqual([true, false]);
    expect(s.events.some(({ type }) => type === 'armor_cover_intercepted')).toBe(true);
    escort.hp = escort.maxHp;
    // The vehicle is about 51 from the point of impact, beyond the cannon's blast, so it could be
    // hurt only by taking the shot for the soldier.
    strike(s, 'cannon', soldier);
    expect(hurt(escort)).toBe(false);
  });

  // The last two numbers bound the share of kills in 300 shots. They lie apart where chance
  // decides, and are both 0 where no kill may happen at all.
  it.each<
    [name: string, kind: WeaponKind, distance: number, prone: boolean, lowest: number, highest: number]
  >([
    ['a rifle shot from close by', 'direct', 119, false, 0.7, 0.9],
    ['a rifle shot at one who lies 100 away', 'direct', 100, true, 0, 0],
    ['a grenade at one who lies 100 away', 'grenade', 100, true, 0.7, 0.9],
    ['a grenade at one who stands 100 away', 'grenade', 100, false, 0, 0],
    ['a grenade from far away', 'grenade', 200, false, 0.2, 0.4],
  ])('of %s kills now and then', (_name, kind, distance, prone, lowest, highest) => {
    const s = emptyMatch();
    let killed = 0;
    for (let i = 0; i < 300; i++) {
      const victim = field(s, 1, { x: 2000, y: 1200 });
      // So much health is meant to outlast plain damage, so that a death shows the chance of an
      // outright kill.
      victim.hp = victim.maxHp = 1000;
      if (prone) victim.posture = 'prone';
      strike(s, kind, victim, { sourceType: 'infantry', from: { x: 2000 - distance, y: 1200 } });
      if (!victim.alive) killed++;
      // Clears away the victim, or the next shot would find several at the same spot.
      s.enemies = [];
    }
    expect(killed / 300).toBeGreaterThanOrEqual(lowest);
    expect(killed / 300).toBeLessThanOrEqual(highest);
  });

  it('of a laboratory gun kills a soldier, but none at its walls, and wears armour down by shares', () => {
    const s = emptyMatch();
    const gun = {
      id: 'gun',
      type: 'lab_battery',
      team: 0,
      forcedHit: true,
      x: 2000,
      y: 1200,
      z: 10,
    } as const;
    const close = field(s, 1, { x: 2070, y: 1200 });
    const soldier = field(s, 1, { x: 2200, y: 1200 });
    const heavy = field(s, 1, { type: 'vehicle', role: 'heavy', x: 2300, y: 1200 });
    // Each shot gets its own copy of the gun, so nothing written to the shooter carries over. The
    // clock moves on before the pass, since a shot strikes only when its flight time is up.
    const shoot = (target: Actor) => {
      launch(s, { ...gun }, target, 'lab_cannon');
      s.elapsed += 0.3;
      projectilePass(s);
    };
    shoot(close);
    shoot(soldier);
    expect([close.alive, soldier.alive]).toEqual([true, false]);
    let hits = 0;
    // The limit of 50 ends the loop even if the vehicle never dies.
    for (; heavy.alive && hits < 50; hits++) shoot(heavy);
    // 12 * 1.3 is 15.6, so fifteen hits leave a little health and the sixteenth destroys it.
    expect(hits).toBe(Math.ceil(12 * 1.3));
  });

  it('of a shell never happens near a barracks', () => {
    const s = emptyMatch();
    const { x, y } = BASES[1];
    // The guard stands 190 from the barracks, and the shells land at 199 and 201, on either side
    // of the edge of the protected circle.
    const guard = field(s, 1, { x: x - 190, y });
    const p = strike(s, 'artillery', { x: x - 199, y });
    expect([p.intercepted, hurt(guard)]).toEqual([true, false]);
    // From just outside the circle the blast reaches the guard, who is still protected.
    expect(strike(s, 'artillery', { x: x - 201, y }).intercepted).toBeUndefined();
    expect(hurt(guard)).toBe(false);
  });

  it('of a charge harms laboratories and barracks in full, of a tank gun hardly', () => {
    const s = emptyMatch();
    const lab = s.research[3];
    lab.status = 'researching';
    strike(s, 'cannon', lab);
    // The cannon's damage of 48 counts for a twentieth at the walls, which makes 2.4. The charge
    // then adds its full 440, for 442.4 in all.
    expect(lab.maxHealth - lab.health).toBeCloseTo(48 * 0.05);
    strike(s, 'demolition', lab, { canDamageLabs: true });
    expect(lab.maxHealth - lab.health).toBeCloseTo(48 * 0.05 + 440);
    strike(s, 'demolition', BASES[1]);
    expect(s.bases[1].health).toBeLessThan(8000);
  });
});

describe('a sticky bomb', () => {
  it('rides on its target and goes off three seconds later', () => {
    const s = emptyMatch();
    const victim = field(s, 1, { ...tank, x: 2100, y: 1200 });
    const ball = field(s, 0, { x: 2000, y: 1200 });
    // Only an accurate throw sticks to its target; any other stays on the ground.
    ball.accuracy = 1;
    launch(s, ball, victim, 'sticky');
    const [bomb] = s.projectiles;
    s.elapsed += 0.6;
    projectilePass(s);
    expect([bomb.fuse, bomb.impacted, bomb.attachedTo]).toEqual([true, false, victim.id]);
    victim.x = 2160;
    // The fuse runs from the pass in which the bomb stuck. After 2.9 seconds it has moved 60 along
    // with the vehicle but must not have gone off; the next 0.1 completes the three seconds.
    s.elapsed += 2.9;
    projectilePass(s);
    expect([bomb.target.x, hurt(victim)]).toEqual([2160, false]);
    s.elapsed += 0.1;
    projectilePass(s);
    expect([bomb.impacted, hurt(victim)]).toEqual([true, true]);
    // A shot that has struck stays in the list for 1.2 seconds more, and this pass drops it.
    s.elapsed += 1.2;
    projectilePass(s);
    expect(s.projectiles).toEqual([]);
  });
});
