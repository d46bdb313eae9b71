/*
 * Checks how a blow turns into lost hit points and counted losses, and which weapon a unit's type
 * and roles select. Units are built from their vitals, then go through `damage`, which changes
 * them in place, so a second blow meets what the first one left.
 */
import { expect, test } from 'vitest';
import type { Actor } from '../../records/battleTypes';
import { damage, directWeapon, emptyLosses } from './combatDamage';
import { vitals } from './unitVitals';

function unit(fields: Partial<Actor> & Pick<Actor, 'type'>): Actor {
  // The given fields come last and so win over the vitals.
  return { ...vitals(fields), ...fields } as Actor;
}

test('a scout team loses its members one by one', () => {
  const team = unit({ type: 'scout', members: 2 });
  expect(damage(team, 40)).toEqual({
    applied: 40,
    killed: false,
    losses: { ...emptyLosses(), scoutPeople: 1 },
  });
  expect(team.members).toBe(1);
  expect(damage(team, 40)).toEqual({
    applied: 32,
    killed: true,
    losses: { ...emptyLosses(), scoutPeople: 1 },
  });
});

test.each<[string, Partial<Actor> & Pick<Actor, 'type'>, object]>([
  ['a two-wheeled mech as a soldier', { type: 'infantry', modernRole: 'moto' }, { infantry: 1 }],
  [
    'a machine that flies as a drone',
    { type: 'infantry', modernRole: 'helicopter', flying: true },
    { drones: 1 },
  ],
  ['a dog as a robot', { type: 'infantry', modernRole: 'dog' }, { robots: 1 }],
  ['a full transport with its scouts', { type: 'aircraft', passengers: 3 }, { aircraft: 1, scoutPeople: 3 }],
  ['an empty transport alone', { type: 'aircraft', passengers: 3, dropped: true }, { aircraft: 1 }],
])('counts %s', (_, fields, counted) => {
  // The blow is large enough to kill, since apart from scouts only a death is counted.
  expect(damage(unit(fields), 1e4).losses).toEqual({ ...emptyLosses(), ...counted });
});

test.each([0, -5, Number.NaN, Number.POSITIVE_INFINITY])('damage of %s changes nothing', (amount) => {
  const soldier = unit({ type: 'infantry' });
  expect(damage(soldier, amount)).toEqual({ applied: 0, killed: false, losses: emptyLosses() });
  expect(soldier.hp).toBe(36);
});

test('the dead take no damage', () => {
  const soldier = unit({ type: 'infantry' });
  damage(soldier, 99);
  expect(damage(soldier, 99)).toEqual({ applied: 0, killed: false, losses: emptyLosses() });
});

// The order of checks decides: a dog's modern role wins over his antitank role, while 'ball' has
// no rule of its own and falls through to the role.
test.each([
  [{ type: 'vehicle', role: 'recon_vehicle' }, 'vehicle_mg'],
  [{ type: 'vehicle', role: 'heavy' }, 'cannon'],
  [{ type: 'infantry', role: 'antitank', modernRole: 'dog' }, 'machine_sniper'],
  [{ type: 'infantry', role: 'antitank', modernRole: 'ball' }, 'antitank'],
  [{ type: 'scout' }, 'sniper'],
  [{ type: 'engineer' }, 'direct'],
])('%o fires its weapon', (shooter, weapon) => {
  expect(directWeapon(shooter)).toBe(weapon);
});
