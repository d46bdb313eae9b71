/*
 * Sends orders through `network.order` and `network.promote` and checks what is refused, what
 * changes and whose controls are used. Player a gets the first two formations and b the rest.
 * `give` sends a valid rush order for the first formation, with the fields that a test wants to
 * change.
 */
import { beforeEach, expect, test } from 'vitest';
import type { BattleState, EraControls, PerEra } from '../../records/battleTypes';
import type { BattleOrder, Unchecked } from '../../records/orderPackets';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { OrvaneRiVoDesignModel as M } from '../battleModel';
import { createEraControls } from '../state/eraControls';
import { openedBattle } from '../testing/openedBattle';

/**
 * `beforeEach` makes all three anew, so a test may change them freely.
 */
let s: BattleState;
let controls: PerEra<EraControls>;
let own: string[];

beforeEach(() => {
  s = openedBattle(3);
  controls = createEraControls();
  own = s.formations.slice(0, 2).map((f) => f.id);
  // Both marks of ownership have to agree: orders go by the list of allowed ids, a loadout by
  // `networkOwner`.
  for (const f of s.formations) f.networkOwner = own.includes(f.id) ? 'a' : 'b';
});

/**
 * Sequence 7 makes it an ordinary order, since 0 means an opening one. The changes are spread last
 * and may hold values of a wrong type.
 */
function orderOf(changes: Unchecked<BattleOrder> = {}): Unchecked<BattleOrder> {
  const order = { sequence: 7, ids: [own[0]], x: 2000, y: 1000, heading: 1, command: 'rush', shape: '尖刺' };
  return { ...order, era: '1970', ...changes };
}

function give(changes: Unchecked<BattleOrder> = {}) {
  return M.network.order(s, 0, own, orderOf(changes), controls);
}

/**
 * The same point as in `orderOf`. A route that ends here meets the order's goal; the one that ends
 * at x 1999 misses it by one and is refused.
 */
const GOAL = { x: 2000, y: 1000 };

// Each row spoils an otherwise valid order. `constructor` and `toString` are there because plain
// objects inherit them, so a careless lookup would find something.
test.each<[string, Unchecked<BattleOrder>]>([
  ['不能指挥其他玩家的兵团', { ids: [] }],
  ['不能指挥其他玩家的兵团', { ids: 'main_1' }],
  ['不能指挥其他玩家的兵团', { ids: ['wing_2', 'nobody'] }],
  ['无效地图坐标', { x: WIDTH + 1 }],
  ['无效地图坐标', { y: Number.NaN }],
  ['无效地图坐标', { heading: Number.POSITIVE_INFINITY }],
  ['无效战术', { command: 'constructor' }],
  ['无效战术', { command: 'fire', shape: '火炮齐射' }],
  ['无效战术', { shape: '单列' }],
  ['无效行军路线', { route: [GOAL] }],
  ['无效行军路线', { route: [GOAL, { x: 1999, y: 1000 }] }],
  ['无效行军路线', { route: [{ x: -1, y: 0 }, GOAL] }],
  ['无效行军路线', { route: [GOAL, GOAL], command: 'defend' }],
  ['无效行军路线', { route: [GOAL, GOAL], joint: true }],
  ['无效副官指令', { officerAction: 'toString' }],
  ['无效调拨年代', { officerAction: 'balance', officerEra: '1999' }],
])('refuses with "%s": %o', (text, changes) => {
  // A deep copy is needed: formations are changed in place, and a copy of the list alone would
  // change along with them.
  const before = structuredClone(s.formations);
  expect(() => give(changes)).toThrow(text);
  expect(s.formations).toEqual(before);
});

test("another player's formation is out of reach", () => {
  expect(() => give({ ids: [s.formations[2].id] })).toThrow('不能指挥其他玩家的兵团');
  // A list of 21 ids is refused even though the formation it repeats is his own.
  expect(() => give({ ids: Array(21).fill(own[0]) })).toThrow('不能指挥其他玩家的兵团');
  expect(() => M.network.promote(s, 0, own, s.formations[2].id, controls)).toThrow('不能指挥其他玩家的兵团');
  expect(M.network.promote(s, 0, own, own[1], controls)).toBe(s.formations[1].number);
});

test('an order moves the formations it names and uses the controls of its player', () => {
  // Read beforehand, because the order works on a view that `sync` writes back: the sequence has
  // to advance by one, while the new shape belongs in the player's controls and not in the battle.
  const { sequence, marchShape } = s;
  const others = structuredClone([s.formations[0], s.formations[2]]);
  const route = [
    { x: 1500, y: 900 },
    { x: WIDTH, y: HEIGHT },
  ];
  // The goal is the far corner of the map, which still counts as inside, and equals the last point
  // of the route. The scale of 3 is cut to 2.5.
  const result = give({ ids: [own[1]], x: WIDTH, y: HEIGHT, route, pocketScale: 3 });
  expect(result).toMatchObject({ kind: 'formation', id: own[1], command: 'rush', option: '尖刺' });
  expect(s.formations[1]).toMatchObject({
    task: 'rush',
    pocketScale: 2.5,
    placementId: 7,
    marchRoute: { points: route },
  });
  expect([s.formations[0], s.formations[2]]).toEqual(others);
  expect(controls['1970']).toMatchObject({ marchShape: '尖刺', command: 'rush' });
  expect(s.marchShape).toBe(marchShape);
  expect(s.sequence).toBe(sequence + 1);
});

// The string '2' isn't converted, and 0.5 is raised to 1.
test.each([
  [undefined, 1],
  [0, 1],
  [0.5, 1],
  ['2', 1],
  [Number.NaN, 1],
  [2, 2],
])('a pocket scale of %o counts as %d', (pocketScale, expected) => {
  give({ pocketScale });
  expect(s.formations[0].pocketScale).toBe(expected);
});

test('after an opening order the controls offer the shield', () => {
  // Sequence 0 sends the formations in the shape named here; only afterwards are the controls of
  // the order's era set to the shield. Those of 1970 stay as they were.
  give({ sequence: 0, shape: '保持', era: '2030' });
  expect(controls['2030']).toMatchObject({
    marchShape: '强盾',
    commandOptions: { advance: '强盾', defend: '强盾', rush: '强盾' },
    movementOrder: { option: '强盾' },
  });
  expect(controls['1970'].marchShape).toBe('保持');
});

test('a loadout goes to the one owner of the formations and keeps his roster', () => {
  const paint = { colors: ['#112233', '#445566', '#778899'], pattern: 'camo', accessories: {} };
  // This roster must not arrive: the one stored in the owner's profile is laid over it.
  const personal = { paint, roster: { '1:1970': {} } };
  s.personalProfiles = { a: { tactics: {}, roster: { '2:1970': { 0: 'soviet:tank' } }, paint: null } };
  // His formation may have its goal beyond the map, where it doesn't have to go.
  expect(give({ personal, configureOnly: true, x: -50 })).toEqual({ kind: 'personal_configured' });
  expect(s.personalProfiles.a).toMatchObject({
    paint,
    roster: { '2:1970': { 0: 'soviet:tank' } },
  });
  // The loadout looks at both allowed formations, not just at the one that the order names, so a
  // second owner is enough for a refusal.
  s.formations[1].networkOwner = 'b';
  expect(() => give({ personal })).toThrow('个人战术必须属于同一个玩家');
});
