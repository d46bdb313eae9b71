/*
 * Divides the units of an opened battle through `network.regroup` and checks who lands in which
 * formation, what becomes of a line of defence, and which formations are left alone.
 */
import { expect, test } from 'vitest';
import type { BattleState, Formation } from '../../records/battleTypes';
import { OrvaneRiVoDesignModel as M } from '../battleModel';
import { mapClick } from '../orders/mapClick';
import { createEraControls } from '../state/eraControls';
import { openedBattle } from '../testing/openedBattle';

/**
 * All units are handed over, since `regroup` itself picks those it may divide. New ids begin with
 * `p_1970_`.
 */
function regroup(s: BattleState, old: readonly Formation[], count: number): Formation[] {
  return M.network.regroup(s, 0, old, s.units, count, '1970', 'p', createEraControls());
}

test('vehicles are dealt from the top of the map, and their escorts go with them', () => {
  const s = openedBattle(1);
  const vehicles = s.units.filter((u) => u.type === 'vehicle').slice(0, 7);
  const ids = new Set(vehicles.map((v) => v.id));
  // Other units have to go: without a leader among the members they would be dealt out too and
  // shift the lanes of the seven.
  s.units = s.units.filter((u) => ids.has(u.id) || ids.has(u.escortId ?? ''));
  // Distinct heights fix the order of dealing, which goes by y first.
  vehicles.forEach((v, i) => {
    v.y = 300 + 100 * i;
  });
  const formations = regroup(s, s.formations, 3);
  expect(formations.map(({ id, number, main }) => [id, number, main])).toEqual([
    ['p_1970_0', 1, true],
    ['p_1970_1', 2, false],
    ['p_1970_2', 3, false],
  ]);
  const lanes = vehicles.map((v) => formations.findIndex((f) => f.id === v.formationId));
  // The lane is i * 3 / 7 rounded down: vehicle 2 gives 0, vehicle 3 gives 1 and vehicle 5 gives
  // 2, so the first formation gets three.
  expect(lanes).toEqual([0, 0, 0, 1, 1, 2, 2]);
  for (const u of s.units) {
    if (u.escortId) expect(u.formationId).toBe(s.actorIndex.get(u.escortId)?.formationId);
  }
  expect(formations.every((f) => f.stationSlots.length > 0)).toBe(true);
});

test('formations on a line of defence share it out anew, and it lies as before', () => {
  const s = openedBattle(2);
  // Puts both formations on one line; regrouping then has to cut three sectors from it at the same
  // place and heading.
  mapClick(s, 2000, 900, { joint: true, heading: 3 });
  const formations = regroup(s, s.formations, 3);
  expect(formations.map((f) => f.jointSector?.index).sort()).toEqual([0, 1, 2]);
  for (const { jointTransform } of formations) {
    expect(jointTransform).toMatchObject({ x: 2000, y: 900, heading: 3 });
  }
});

test("an officer's formation stays, and keeps its id for itself", () => {
  const s = openedBattle(2);
  const [led] = s.formations;
  // The units move first, while `led.id` still holds the old id. The new one is just what the
  // first created formation would get.
  for (const u of s.units) if (u.formationId === led.id) u.formationId = 'p_1970_0';
  Object.assign(led, { id: 'p_1970_0', officerId: 2 });
  const before = s.units.filter((u) => u.formationId === led.id);
  // The count covers new formations only, so the retained one comes on top of it, at the head of
  // the list.
  const [kept, created] = regroup(s, s.formations, 1);
  expect(kept).toBe(led);
  expect(created.id).toMatch(/^p_1970_0_player_\d+$/);
  expect(created.officerId).toBeNull();
  expect(s.units.filter((u) => u.formationId === led.id)).toEqual(before);
});

test('refuses what can not be grouped', () => {
  const s = openedBattle(1);
  expect(() => regroup(s, s.formations, 6)).toThrow('无效编组');
  expect(() => regroup(s, [], 2)).toThrow('没有可编组的兵团');
  // With an officer in charge of the only formation, no unit is left to divide.
  s.formations[0].officerId = 1;
  expect(() => regroup(s, s.formations, 2)).toThrow('没有可编组的兵团');
});
