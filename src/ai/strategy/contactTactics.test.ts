/*
 * Steps a formation through followTactic on a hand-driven clock and compares what a fake api was
 * asked to do. Each call of after moves the time on, empties the log, asks once and returns the
 * answer followed by the logged actions. State carries over from call to call, so their order
 * within a test matters.
 */
import { expect, test } from 'vitest';
import type { Actor, BattleState, Formation, PersonalProfile, Point } from '../../records/battleTypes';
import type { PersonalTacticalApi } from '../battleServices';
import { followTactic } from './contactTactics';

const SHAPES = { options: ['保持', '强盾'] };
/**
 * The contact lies 300 to the right of the formation's centre, so the direction to the enemy is 0:
 * going along it changes x, going aside changes y.
 */
const contact = { x: 1300, y: 1000 };

/** A formation at (1000, 1000) that meets enemies to the right, and a log of what its tactic makes it do. */
function engagement(order: Partial<Formation>, tactics: PersonalProfile['tactics'] = {}) {
  const s = {
    ...{ elapsed: 0, enemies: [], research: [], bases: [{ x: 0, y: 1000 }] },
    personalProfiles: { $local: { tactics } },
  } as unknown as BattleState;
  const f = { number: 1, orderShape: '保持', goal: { x: 3000, y: 1000 }, ...order } as Formation;
  const log: string[] = [];
  const place = ({ x, y }: Point) => `${Math.round(x)},${Math.round(y)}`;
  const arrival = { arrived: false };
  const api: PersonalTacticalApi = {
    members: () => Array.from({ length: 10 }, () => ({ hp: 10, maxHp: 10 }) as Actor),
    center: () => ({ x: 1000, y: 1000 }),
    // Points come back unchanged, so the expected coordinates are the bare geometry of the moves.
    nearest: (p) => p,
    move: (_s, _f, to, wings, hold) => {
      log.push(`${hold ? 'hold' : 'move'} ${[to, ...(wings ?? [])].map(place).join(' ')}`);
    },
    restore: () => {
      f.personalControl = false;
      log.push('own order');
    },
    fire: () => log.push('volley'),
    shapes: { advance: SHAPES, defend: SHAPES, rush: SHAPES, reinforce: SHAPES, fire: SHAPES },
    arrived: () => arrival.arrived,
  };
  /** Lets time pass, asks the tactic once, and answers whether it leads and what it did. */
  const after = (seconds: number, met: Point | null) => {
    s.elapsed += seconds;
    log.length = 0;
    return [followTactic(s, f, met, api), ...log];
  };
  return { s, f, arrival, after };
}

function advancing(id: string, order: Partial<Formation> = {}) {
  const task = order.task ?? 'advance';
  return engagement({ task, orderTask: task, ...order }, { [`regiment:1:${task}:primary`]: { id } });
}

test('without choices of its own an advance halts on contact and marches on afterwards', () => {
  const { f, after } = engagement({ task: 'advance', orderTask: 'advance' });
  expect(after(0, null)).toEqual([false, 'own order']);
  expect(f.shape).toBe('强盾');
  // Contact changes the choice and with it the plan's signature: the first return to orders ends
  // the old plan, the second follows the change of shape, and only then comes the halt.
  expect(after(1, contact)).toEqual([true, 'own order', 'own order', 'hold 1000,1000', 'volley']);
  expect(f.shape).toBe('保持');
  expect(after(1, contact)).toEqual([true]);
  expect(after(1, null)).toEqual([false, 'own order', 'own order']);
  expect([f.shape, f.personalControl]).toEqual(['强盾', false]);
});

// With the enemy at x 1300, retreat goes 180 back from the centre to 820, and counter goes 220
// past him under rush but 90 under defend. The odd formation number sends rear round by y 720.
test.each([
  ['retreat', 'advance', ['move 820,1000']],
  ['screen', 'advance', ['move 1000,1000 1060,830 1060,1170']],
  ['research', 'advance', ['hold 120,1000']],
  ['counter', 'rush', ['move 1520,1000']],
  ['counter', 'defend', ['move 1390,1000']],
  ['pincer', 'advance', ['move 1300,1000 1200,760 1200,1240', 'move 1300,1000 1340,890 1340,1110']],
  ['retreat-pincer', 'rush', ['move 820,1000', 'move 1300,1000 1340,890 1340,1110']],
  ['rear', 'rush', ['move 1300,720', 'move 1540,1000', 'hold 1300,1000']],
] as const)(
  'the tactic "%s" under "%s" goes through its moves and back to its own order',
  (id, task, moves) => {
    const { f, arrival, after } = advancing(id, { task, hold: false });
    expect(after(0, contact)).toEqual([true, moves[0], 'volley']);
    arrival.arrived = true;
    for (const move of moves.slice(1)) {
      // It has arrived, but at 5 seconds the stage is younger than the 6 it must last.
      expect(after(5, contact)).toEqual([true]);
      expect(after(1, contact)).toEqual([true, move]);
    }
    // No move is left, so the formation goes back to its orders. This call still answers true; the
    // next one is the first to answer false.
    expect(after(6, { x: 0, y: 0 })).toEqual([true, 'own order']);
    expect(after(1, contact)).toEqual([false]);
    expect(f.defenseFacing).toBe(id === 'rear' ? Math.PI : undefined);
    // Four seconds without contact reset the plan, which lets the same tactic begin again from its
    // first move.
    expect(after(4, null)).toEqual([false, 'own order']);
    expect(after(1, contact)).toEqual([true, moves[0], 'volley']);
  },
);

test('a move that never arrives ends after twenty seconds', () => {
  const { after } = advancing('retreat');
  after(0, contact);
  expect(after(19, contact)).toEqual([true]);
  expect(after(1, contact)).toEqual([true, 'own order']);
});

test('defenders hold their anchor and fire a volley every seven seconds of contact', () => {
  const { after } = advancing('hold', { task: 'defend', hold: true });
  expect(after(0, null)).toEqual([true, 'hold 3000,1000']);
  expect(after(1, contact)).toEqual([true, 'volley']);
  // Exactly 7 seconds after the volley is still too early; the pause must be exceeded.
  expect(after(7, contact)).toEqual([true]);
  expect(after(1, contact)).toEqual([true, 'volley']);
  expect(after(60, null)).toEqual([true]);
});

test('a new order ends the running tactic and starts it again', () => {
  const { f, after } = advancing('retreat');
  after(0, contact);
  f.personalOrderRevision = 1;
  // The same tactic under another revision counts as a new plan, so the old one ends even without
  // contact.
  expect(after(1, null)).toEqual([false, 'own order']);
  expect(after(1, contact)).toEqual([true, 'move 820,1000', 'volley']);
});

test('the conditional tactic waits for enough known enemies nearby', () => {
  const tactics = {
    'regiment:1:rush:primary': { id: 'retreat' },
    'regiment:1:rush:conditional': { id: 'counter', condition: 'outnumbered' },
  };
  const firstMove = (enemies: number, known = true) => {
    const { s, after } = engagement({ task: 'rush', orderTask: 'rush' }, tactics);
    s.enemies = Array.from({ length: enemies }, () => ({ ...contact, alive: true, known }) as Actor);
    return after(0, contact)[1];
  };
  // Ten members against ten enemies are not outnumbered; against twelve they are, unless those are
  // unknown and so not counted.
  expect(firstMove(10)).toBe('move 820,1000');
  expect(firstMove(12)).toBe('move 1520,1000');
  expect(firstMove(12, false)).toBe('move 820,1000');
});

test("an officer's tactic goes before the player's", () => {
  const { f, after } = advancing('retreat');
  f.officerTactics = { defend: { id: 'hold' }, advance: { id: 'pincer' }, rush: { id: 'breakthrough' } };
  expect(after(0, contact)[1]).toBe('move 1300,1000 1200,760 1200,1240');
});
