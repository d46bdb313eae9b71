/*
 * Checks when a grenade is thrown and at whom. The crowd search is tried on hand-made groups and
 * against a slow reference that compares everybody with everybody, while the throw itself runs
 * through eight seconds of simulated time. Every test builds its own small match, so no state
 * passes between them.
 */
import { describe, expect, it } from 'vitest';
import type { Actor } from '../../records/battleTypes';
import { random } from '../state/battleRandom';
import { emptyMatch, field } from '../testing/smallMatch';
import { combatTargets } from './combatTargets';
import { bestCrowd } from './grenadeCrowds';
import { throwGrenade } from './grenades';

describe('grenades', () => {
  it('go to a crowd of three, or to one soldier who lies close', () => {
    const s = emptyMatch();
    const first = field(s, 1, { x: 2100, y: 1200 });
    const second = field(s, 1, { x: 2110, y: 1200 });
    for (const enemy of [first, second]) enemy.known = true;
    const best = () => bestCrowd(combatTargets(s), 0, 2000, 1200);
    expect(best()).toBeNull();
    // Two neighbours score 2 * 2 = 4, too little for a throw. Lying down 110 away, within the 120
    // that count as close, adds 6 and makes 10.
    second.posture = 'prone';
    expect(best()).toBe(second);
    second.posture = 'standing';
    // The outer two are exactly 20 apart, which still counts, so all three score 6 and the first
    // in the list wins the tie.
    field(s, 1, { x: 2090, y: 1200 }).known = true;
    expect(best()).toBe(first);
  });

  it('find the same crowd as when every soldier is compared with every other', () => {
    const s = emptyMatch();
    for (let i = 0; i < 500; i++) {
      const a = field(s, 1, { x: 1900 + Math.floor(700 * random(s)), y: 900 + Math.floor(700 * random(s)) });
      a.known = true;
      if (i % 9 === 0) a.posture = 'prone';
    }
    const targets = combatTargets(s);
    for (let i = 0; i < 60; i++) {
      // These points reach beyond the square of soldiers, so searches with few in range are
      // compared too.
      const x = 1600 + 1200 * random(s);
      const y = 700 + 1000 * random(s);
      expect(bestCrowd(targets, 0, x, y)).toBe(plainCrowd(s.enemies, x, y));
    }
  });

  it('are thrown once the soldier has aimed, three seconds apart', () => {
    const s = emptyMatch();
    const a = field(s, 0, { x: 2000, y: 1200 });
    // They stand within 10 of each other, a crowd of three that justifies a throw without anybody
    // prone.
    for (let i = 0; i < 3; i++) field(s, 1, { x: 2100, y: 1195 + 5 * i }).known = true;
    const times: number[] = [];
    for (; s.elapsed < 8; s.elapsed += 0.05) {
      if (throwGrenade(s, a, combatTargets(s))) times.push(s.elapsed);
    }
    expect(times.length).toBeGreaterThan(1);
    expect(times[0]).toBeGreaterThan(0.35);
    expect(times[1] - times[0]).toBeGreaterThanOrEqual(3);
    expect(a.grenades).toBe(6 - times.length);
  });
});

/**
 * The crowd includes the soldier himself, so a lone prone one nearby scores 2 + 6 = 8 and just
 * qualifies. An equal score never replaces an earlier find.
 */
function plainCrowd(enemies: readonly Actor[], x: number, y: number): Actor | null {
  const apart = (a: Actor, px: number, py: number) => (a.x - px) ** 2 + (a.y - py) ** 2;
  const near = enemies.filter((a) => apart(a, x, y) <= 400 ** 2);
  let best: Actor | null = null;
  let bestScore = 0;
  for (const a of near) {
    const crowd = near.filter((other) => apart(other, a.x, a.y) <= 20 ** 2).length;
    const score = 2 * crowd + (a.posture === 'prone' && apart(a, x, y) <= 120 ** 2 ? 6 : 0);
    if (score <= bestScore || (crowd < 3 && score < 8)) continue;
    best = a;
    bestScore = score;
  }
  return best;
}
