/*
 * Checks how `updateOrphans` digs in, numbers, merges and drops formations, on small battles built
 * by hand. `formations` builds the battle and returns its starting lists, which the tests keep
 * while passes change `s`. No simulation step runs in between: a test sets `s.elapsed`, positions
 * or members itself and calls `updateOrphans` again. So each call stands for one pass, and the
 * results depend on how many there were.
 */
import { expect, test } from 'vitest';
import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import { redistribute } from '../orders/redistributeForces';
import { create } from '../state/createBattle';
import { arrive } from '../testing/openedBattle';
import { emptyMatch, field } from '../testing/smallMatch';
import { updateOrphans } from './orphanFormations';

interface Group {
  x: number;
  vehicles?: number;
  infantry?: number;
  form?: Partial<Formation>;
}

/** A running battle with formations "a", "b" … of the given members, each round a point of its own. */
function formations(...groups: Group[]): { s: BattleState; forms: Formation[]; members: Actor[][] } {
  const s = emptyMatch();
  const [blank] = create().formations;
  const members = groups.map(({ x, vehicles = 0, infantry = 0 }, i) => {
    // The letters allow four groups at most; a fifth would get no formation id.
    const place = { x, y: 1200, formationId: 'abcd'[i] };
    return [
      ...Array.from({ length: vehicles }, () => field(s, 0, { ...place, type: 'vehicle', role: 'tank' })),
      ...Array.from({ length: infantry }, () => field(s, 0, place)),
    ];
  });
  // `form` is spread last, so a test can override any default, `main` among them. The copies of
  // `blank` are shallow and share its nested objects.
  s.formations = groups.map(({ form }, i) => ({
    ...blank,
    main: false,
    id: 'abcd'[i],
    number: i + 1,
    ...form,
  }));
  // `forms` stays complete: `updateOrphans` puts a filtered list into `s.formations` and leaves
  // this one as it was.
  return { s, forms: s.formations, members };
}

test('a formation without vehicles digs in, and later merges into the nearest that has some', () => {
  const { s, forms, members } = formations(
    { x: 1500, infantry: 5, form: { task: 'rush', stage: 'rush', explicit: true } },
    { x: 2500, vehicles: 2, infantry: 3 },
    { x: 1400, infantry: 4 },
  );
  const [orphan, target] = forms;
  updateOrphans(s);
  expect(orphan).toMatchObject({
    orphan: true,
    number: null,
    hold: true,
    stage: 'defend_hold',
    explicit: false,
  });
  expect(orphan.goal).toEqual({ x: 1500, y: 1200 });
  expect(members[0].every((u) => u.orphan)).toBe(true);

  // The wait must be longer than 20 seconds: 20 - 0 > 20 fails, 20.1 passes. Formation "c" is only
  // 100 away but an orphan itself, so the choice falls on "b".
  s.elapsed = 20;
  updateOrphans(s);
  expect(orphan.mergeInto).toBeNull();

  s.elapsed = 20.1;
  updateOrphans(s);
  expect(orphan).toMatchObject({ mergeInto: 'b', stage: 'advance', goal: { x: 2500, y: 1200 } });

  // Now 100 from the middle of "b", inside the merge distance of 160.
  for (const u of members[0]) u.x = 2400;
  updateOrphans(s);
  expect(s.formations.map((f) => f.id)).toEqual(['b', 'c']);
  expect(s.formations[0]).toBe(target);
  expect(members[0].every((u) => u.formationId === 'b' && !u.orphan && u.escortId)).toBe(true);
  expect(s.events.at(-1)).toMatchObject({ type: 'formation_merged', formationId: 'b' });
});

/** The last man of a regiment sets out for the next one, 1,000 away. */
function lastMan(form: Partial<Formation>): { s: BattleState; f: Formation; man: Actor } {
  const { s, forms, members } = formations({ x: 1500, infantry: 1, form }, { x: 2500, vehicles: 2 });
  const [man] = members[0];
  // He had his place at the edge of his regiment.
  forms[0].heldOffsets = { [man.id]: { x: 0, y: 300 } };
  // Two passes, at 0 and at 30: the first digs him in, the second finds him idle for 30 seconds
  // and sends him off. The loop leaves `s.elapsed` at 60.
  for (s.elapsed = 0; s.elapsed <= 30; s.elapsed += 30) updateOrphans(s);
  return { s, f: forms[0], man };
}

test('the last man of a regiment marches right to the next one, and so do the vehicles that he gets on his way', () => {
  const { s, f, man } = lastMan({ shape: '保持' });
  expect(man.goal).toEqual({ x: 2500, y: 1200 });
  redistribute(s, '均衡');
  expect(f.stationOrigin).toMatchObject({ x: 2500, y: 1200 });
});

test('whoever has come to where he was sent joins the regiment there, though its shape has put him beside it', () => {
  const { s, man } = lastMan({ shape: '口袋' });
  // He is still on his way, so another pass must not merge him.
  updateOrphans(s);
  expect(man.formationId).toBe('a');
  arrive([man]);
  // More than 200 from the other's middle, he fails the distance test of 160; only `hasArrived`
  // can let him in.
  expect(man.y - 1200).toBeGreaterThan(200);
  updateOrphans(s);
  expect(man.formationId).toBe('b');
});

test('formations that have vehicles again get numbers, and no two the same', () => {
  const { s, forms } = formations(
    { x: 1500, infantry: 5 },
    { x: 2000, infantry: 5 },
    { x: 2500, vehicles: 1 },
  );
  const numbers = () => {
    updateOrphans(s);
    return forms.map((f) => f.number);
  };
  expect(numbers()).toEqual([null, null, 3]);
  // The clock stands still, so the two orphans do not become idle and merge before they get their
  // tanks.
  for (const { id } of forms) field(s, 0, { type: 'vehicle', role: 'tank', formationId: id });
  expect(numbers()).toEqual([1, 2, 3]);
  // As a formation is that was split off from another one.
  forms[2].number = 1;
  expect(numbers()).toEqual([1, 2, 3]);
});

test('the main formation stays when it is empty', () => {
  // "a" and "b" are both empty, and only `main` tells them apart.
  const { s } = formations({ x: 1500, form: { main: true } }, { x: 1500 }, { x: 1500, vehicles: 1 });
  updateOrphans(s);
  expect(s.formations.map((f) => f.id)).toEqual(['a', 'c']);
});

const OFFICER = { officerId: 2 };

test.each<[string, Group[], string[]]>([
  [
    'equally weak: the later id gives up',
    [
      { x: 1500, form: OFFICER },
      { x: 1550, form: OFFICER },
    ],
    ['a'],
  ],
  [
    'a protected remnant',
    [
      { x: 1500, form: OFFICER },
      { x: 1550, form: { officerId: 3, officerRegroupUntil: 5 } },
    ],
    ['a', 'b'],
  ],
  [
    'the commander',
    [
      { x: 1500, form: OFFICER },
      { x: 1550, form: { officerId: 6 } },
    ],
    ['a', 'b'],
  ],
  [
    'another player',
    [
      { x: 1500, form: OFFICER },
      { x: 1550, form: { ...OFFICER, networkOwner: 'p' } },
    ],
    ['a', 'b'],
  ],
  [
    'another era',
    [
      { x: 1500, form: OFFICER },
      { x: 1550, form: { ...OFFICER, era: '2030' } },
    ],
    ['a', 'b'],
  ],
])("officers' remnants merge: %s", (_, groups, left) => {
  // One vehicle and four men are worth 5 + 9 = 14, which counts as weak, and 50 apart is near
  // enough to merge at once. With equal values only the later id may give up, so each exception is
  // put on "b".
  const { s } = formations(...groups.map((group) => ({ vehicles: 1, infantry: 4, ...group })));
  updateOrphans(s);
  expect(s.formations.map((f) => f.id)).toEqual(left);
});

test('a formation that has taken others in does not merge itself in the same pass', () => {
  // The values are 1, 12 and 20. "a" joins "b", the nearest stronger one, and "b" with 13 is still
  // weak but has to wait for the next pass. "c" has two vehicles and is not weak.
  const { s } = formations(
    { x: 1500, infantry: 1, form: OFFICER },
    { x: 1550, vehicles: 1, infantry: 2, form: OFFICER },
    { x: 1600, vehicles: 2, form: OFFICER },
  );
  const left = () => s.formations.map((f) => f.id);
  updateOrphans(s);
  expect(left()).toEqual(['b', 'c']);
  updateOrphans(s);
  expect(left()).toEqual(['c']);
});
