/*
 * Plays drawings through a whole room: commands go in by player, and the tests read what lands in
 * each mailbox. Players a and b share a team, c is on the other side, and x only watches. The
 * clock moves by hand, so lifetimes and rate limits can be tested to the millisecond.
 */
import { beforeEach, expect, test } from 'vitest';
import type { SeatCommand } from './session';
import { openedRoom, type SeatedBattle } from './testing/seatedBattle';

let battle: SeatedBattle;

const ARROW = {
  type: 'battle.ping-map',
  markerId: 'm1',
  kind: 'arrow',
  color: 'blue',
  x: 500,
  y: 500,
  endX: 1500,
  endY: 500,
};
const DANGER = { type: 'battle.ping-map', markerId: 'd1', kind: 'danger', color: 'red', x: 500, y: 500 };

beforeEach(() => {
  battle = openedRoom();
  battle.join('x', { spectator: true });
  // Takes away what joining has sent, so that the tests find only the answers to their own
  // commands.
  for (const player of 'abcdx') battle.mail(player);
});

function alerts(player: string): unknown[] {
  return battle.mail(player).filter(({ type }) => type === 'battle.alert');
}

/**
 * Empties the mailbox before the command, so that an earlier notice can't pass for the answer;
 * undefined means that the command went through.
 */
function refusal(player: string, command: SeatCommand): unknown {
  battle.mail(player);
  battle.command(player, command);
  return battle.mail(player).find(({ type }) => type === 'battle.notice');
}

test('a drawing appears on the maps of its team and of those who watch, also of those who come later', () => {
  battle.command('a', ARROW);
  const { type, ...drawn } = ARROW;
  const alert = { type: 'battle.alert', ...drawn, player: 'a', team: 0, from: 'A' };
  expect([alerts('a'), alerts('b'), alerts('c'), alerts('x')]).toEqual([[alert], [alert], [], [alert]]);
  battle.command('a', DANGER);
  // A signal lasts 2000 ms: at 1999 a newcomer still sees d1, and one millisecond later only the
  // arrow is left.
  battle.clock.now += 1999;
  // Leaves and joins again to get a fresh snapshot. The mailbox is emptied in between, as the
  // snapshot has to be the first packet in it.
  const markersOf = (player: string) => {
    battle.leave(player);
    battle.mail(player);
    battle.join(player);
    const [view] = battle.mail(player);
    return view.type === 'battle.snapshot' && view.state.networkMarkers.map(({ markerId }) => markerId);
  };
  expect([markersOf('b'), markersOf('c')]).toEqual([['m1', 'd1'], []]);
  battle.clock.now++;
  expect(markersOf('b')).toEqual(['m1']);

  for (const player of 'abx') battle.mail(player);
  battle.command('a', { type: 'battle.clear-map', markerId: 'm1' });
  const removal = { type: 'battle.alert', player: 'a', markerId: 'm1', remove: true };
  // Team mates learn the name of the player who cleared it; those who watch get the removal
  // without `from`.
  expect([alerts('b'), alerts('x')]).toEqual([[{ ...removal, from: 'A' }], [removal]]);
});

test('only its player changes a drawing, and moves it only when he says so', () => {
  battle.command('a', ARROW);
  battle.command('a', { ...ARROW, color: 'red' });
  // The arrow is now red and begins at x 600. That is why the plain ARROW below, with x 500,
  // counts as a move without the flag.
  battle.command('a', { ...ARROW, x: 600, transform: true });
  battle.command('a', DANGER);
  const faults: [string, string, SeatCommand][] = [
    ['a', 'Invalid marker transform flag', { ...ARROW, transform: false }],
    ['a', 'Invalid map marker', { ...ARROW, markerId: '#' }],
    ['a', 'Marker geometry requires an explicit transform', ARROW],
    ['a', 'Cannot change another player marker or its kind', { ...ARROW, kind: 'front' }],
    ['b', 'Cannot change another player marker or its kind', { ...ARROW, transform: true }],
    ['a', 'Cannot transform a missing or transient marker', { ...ARROW, markerId: 'm2', transform: true }],
    ['a', 'Cannot transform a missing or transient marker', { ...DANGER, x: 600, transform: true }],
    ['a', 'Invalid alert id', { type: 'battle.clear-map', markerId: ['m1'] }],
    ['b', 'Cannot clear another player alert', { type: 'battle.clear-map', markerId: 'm1' }],
  ];
  for (const [player, fault, command] of faults) expect(() => battle.command(player, command)).toThrow(fault);
});

test('what he has just cleared himself, he clears and moves in vain', () => {
  battle.command('a', ARROW);
  battle.command('a', { type: 'battle.clear-map', markerId: 'm1' });
  const late = { type: 'battle.notice', message: '目标已变化，请重新下令' };
  expect(refusal('a', { type: 'battle.clear-map', markerId: 'm1' })).toEqual(late);
  expect(refusal('a', { ...ARROW, x: 600, transform: true })).toEqual(late);
});

test('nobody covers the map with drawings', () => {
  const draw = (i: number) => ({ ...ARROW, markerId: `m${i}` });
  for (let i = 1; i <= 6; i++) battle.command('a', draw(i));
  // Six arrows fill the limit for the kind and the rate at once. The limit is checked first, so a
  // seventh arrow meets it, while recolouring an existing one adds nothing and meets the rate.
  expect(refusal('a', draw(7))).toMatchObject({ message: '该类标记已达上限，请先清除旧标记' });
  expect(refusal('a', { ...ARROW, color: 'red' })).toMatchObject({ message: '地图标记过于频繁' });
  battle.clock.now += 1000;
  expect(refusal('a', { ...ARROW, color: 'red' })).toBeUndefined();
  // Limits count per player, and m7 is still free because its first drawing was refused.
  expect(refusal('b', draw(7))).toBeUndefined();
});

test('ids such as "__proto__" are ids like any other', () => {
  battle.command('a', { ...ARROW, markerId: '__proto__' });
  battle.command('a', { type: 'battle.clear-map', markerId: '__proto__' });
  // Nobody has drawn this id. A lookup in a plain object would find an inherited member under it.
  expect(() => battle.command('a', { type: 'battle.clear-map', markerId: 'constructor' })).toThrow(
    'another player',
  );
});
