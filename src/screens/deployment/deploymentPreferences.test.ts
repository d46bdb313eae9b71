/*
 * Checks how a deployment draft is put together from stored JSON, the usual settings and draws.
 * `open` drafts from a given storage with a random source fixed at 0, so each draw takes the first
 * entry of its list and the results can be named. Records go in as ready JSON or through the
 * remember functions, and a further `open` shows what came of them.
 */
import { expect, test } from 'vitest';
import type { TextStorage } from '../../page/deviceStorage';
import { chooseFaction, draftDeployment, rememberForces, rememberSelection } from './deploymentPreferences';

const contestants = {
  factions: [{ id: 'china' }, { id: 'soviet' }, { id: 'usa' }],
  personas: ['小可爱', '乖乖的', '一根筋', '恶狠狠', '疯子'],
} as const;
/**
 * Both keys must match the module's own, which it doesn't export; under another key the draft
 * would find no record and fall back to the usual values.
 */
const FORCES = 'orvane-deployment-forces-v2';
const SELECTIONS = 'orvane-deployment-selections-v1';

test('the first start takes the usual forces and draws faction and map', () => {
  const { chosen, factionFixed, mapFixed } = open(storage({}));
  expect(chosen).toMatchObject({
    ...{ count: 1, artillery: 6, rocket: 1, scouts: 0.3, modernWaves: 5, persona: '一根筋' },
    ...{ ownEra: 'cross', enemyEra: 'cross', paint: 'default', mode: 'internal', strategy: 'advance' },
  });
  expect([factionFixed, mapFixed]).toEqual([false, false]);
  expect(chosen.enemyFaction).not.toBe(chosen.faction);
});

// Rocket 7 is no allowed choice, so the usual 1 stands while its neighbours still apply. A map or
// paint with an unknown id falls back in the same way.
test('what is remembered applies key by key, and 20 guns are 18', () => {
  const saved = storage({
    [FORCES]: JSON.stringify({ artillery: 20, rocket: 7, scouts: 1, modernWaves: -1 }),
    [SELECTIONS]: JSON.stringify({
      faction: 'usa',
      mapId: 'random',
      count: 4,
      persona: '疯子',
      paint: 'gold',
    }),
  });
  const { chosen, factionFixed, mapFixed } = open(saved);
  expect(chosen).toMatchObject({
    ...{ artillery: 18, rocket: 1, scouts: 1, modernWaves: -1 },
    ...{ faction: 'usa', count: 4, persona: '疯子', paint: 'default' },
  });
  expect([factionFixed, mapFixed]).toEqual([true, false]);
});

test('a quick start keeps only the number of regiments', () => {
  const saved = storage({
    [FORCES]: JSON.stringify({ artillery: 18, rocket: 3, scouts: 1, modernWaves: 8 }),
    [SELECTIONS]: JSON.stringify({ faction: 'usa', mapId: 'snow', count: 4, persona: '疯子', paint: 'jade' }),
  });
  const { chosen, factionFixed } = open(saved, true);
  expect(chosen).toMatchObject({
    count: 4,
    artillery: 6,
    faction: 'china',
    persona: '小可爱',
    paint: 'default',
  });
  expect(factionFixed).toBe(false);
});

test('the enemy never fights for the same faction', () => {
  const draft = open(storage({}));
  for (const choice of ['soviet', 'random', 'usa']) {
    for (const luck of [0, 0.5, 0.99]) {
      // With 'random' and 0.99, index 2 of three gives usa; the enemy is then drawn from the other
      // two, where index 1 gives soviet.
      chooseFaction(draft, choice, contestants.factions, () => luck);
      expect(draft.chosen.enemyFaction).not.toBe(draft.chosen.faction);
    }
  }
});

test('choices come back, but a damaged record stays as it is and a full storage is no trouble', () => {
  const saved = storage({});
  rememberSelection(saved, 'count', 3);
  rememberSelection(saved, 'faction', 'soviet');
  rememberForces(saved, { ...open(saved).chosen, rocket: 2 });
  expect(open(saved).chosen).toMatchObject({ count: 3, faction: 'soviet', rocket: 2 });

  // The cut-off JSON fails to parse, so nothing is written over it, yet a draft treats it as empty
  // and takes the usual count.
  const damaged = storage({ [SELECTIONS]: '{"count":' });
  rememberSelection(damaged, 'count', 3);
  expect(damaged.getItem(SELECTIONS)).toBe('{"count":');
  expect(open(damaged).chosen.count).toBe(1);

  const refuse = () => {
    throw new Error('no storage');
  };
  const closed = { getItem: refuse, setItem: refuse };
  rememberSelection(closed, 'count', 3);
  expect(open(closed).chosen.count).toBe(1);
});

function open(saved: TextStorage, quick = false) {
  return draftDeployment(contestants, { quick, hasPersonalPaint: false }, saved, () => 0);
}

/**
 * Writes land in the object passed in, so a later read of the same storage sees them.
 */
function storage(texts: Record<string, string>): TextStorage {
  return {
    getItem: (key) => texts[key] ?? null,
    setItem: (key, text) => {
      texts[key] = text;
    },
  };
}
