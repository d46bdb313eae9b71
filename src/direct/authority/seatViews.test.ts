/*
 * Plays seated battles and checks what reaches the pages of the players. The longest test feeds
 * each page its packets for a hundred steps and compares the result with the battle itself, using
 * helpers that work out on their own whom a side knows and in which list he belongs. The others
 * cover frame lists shared within a side, actors who vanish right after a snapshot, places of
 * unseen enemies, and the size of the largest battle.
 */
import { expect, test } from 'vitest';
import { emit } from '../../battle/events/eventLog';
import { FORMATION_COLUMN, frameKeys } from '../../battle/players/frameColumns';
import type { BattleFrame } from '../../network/wire/battlePackets';
import type { Actor, BattleState, Team } from '../../records/battleTypes';
import { privateKeys } from './publicCopy';
import { openedRoom, type SeatedBattle } from './testing/seatedBattle';
import { newPage, type SeatPage, show } from './testing/seatPage';

const LISTS = ['units', 'enemies', 'scouts', 'supportUnits', 'autonomous', 'airborneTeams'] as const;

/** Everybody whom a side knows, as the battle itself says. */
function inSight(s: BattleState, team: Team | null): Map<string, Actor> {
  // Without a team the viewer is a spectator, who knows everybody.
  const known = (a: Actor) => team === null || a.team === team || (team === 0 ? a.known : a.enemyKnown);
  return new Map(LISTS.flatMap((list) => s[list].filter(known).map((a) => [a.id, a])));
}

/** What is wrong with the picture that a page has put together. */
function pageFaults(battle: SeatedBattle, page: SeatPage, player: string): string[] {
  const team = battle.roster.find((member) => member.player === player)?.team ?? null;
  // Team 1 gets the battle mirrored, so that its own people appear as team 0 on its page.
  const turned = team === 1;
  const faults: string[] = [];
  const seen = inSight(battle.s, team);
  for (const [id, a] of page.actors) {
    const real = seen.get(id);
    if (!real) {
      faults.push(`sees ${id}`);
      continue;
    }
    for (const key of frameKeys) {
      const side = { known: team === null || real.team === team, enemyKnown: team === null };
      // On a page `known` means known to the viewer, whatever his real team: it must be true for
      // his own people, and a spectator needs both flags. In the remaining cases the page's own
      // value is taken as expected, so either boolean passes.
      const expected = key === 'known' || key === 'enemyKnown' ? side[key] || a[key] : (real[key] ?? null);
      if ((a[key] ?? null) !== expected) faults.push(`${id}.${key} is ${a[key]}, not ${expected}`);
    }
    if (a.formationId !== real.formationId) faults.push(`${id} is in ${a.formationId} (${FORMATION_COLUMN})`);
    if (a.goal?.x !== real.goal.x || a.goal?.y !== real.goal.y) faults.push(`${id} has another goal`);
    if (a.team !== (turned ? 1 - real.team : real.team)) faults.push(`${id} is on side ${a.team}`);
    if (a.owner !== real.networkOwner) faults.push(`${id} is ${a.owner}'s`);
    if (a.path.length > 0 || a.needsPath) faults.push(`${id} shows his way`);
    if (page.lists.get(id) !== expectedList(battle.s, real, turned))
      faults.push(`${id} is in the wrong list`);
  }
  // The loop above finds only actors who are wrong or too many; this one finds those who are
  // missing.
  for (const id of seen.keys()) if (!page.actors.has(id)) faults.push(`misses ${id}`);
  return faults;
}

/**
 * For team 1 the left side's units and support all become enemies, while its own people from
 * `enemies` are spread over two lists: an artillery piece goes to `supportUnits`, a soldier to
 * `units`. Actors in the other lists keep their place.
 */
function expectedList(s: BattleState, a: Actor, turned: boolean): string | undefined {
  if (!turned) return LISTS.find((list) => s[list].includes(a));
  if (a.team === 0 && (s.units.includes(a) || s.supportUnits.includes(a))) return 'enemies';
  if (!s.enemies.includes(a)) return LISTS.find((list) => s[list].includes(a));
  return a.type === 'artillery' || a.type === 'rocket' ? 'supportUnits' : 'units';
}

/** Private fields anywhere in a packet. */
function privateFields(value: unknown): string[] {
  if (typeof value !== 'object' || value === null) return [];
  return Object.entries(value).flatMap(([name, member]) => {
    // A private field may be present as long as it tells nothing, such as an empty list, null, 0
    // or false.
    const emptied = Array.isArray(member) ? member.length === 0 : !member;
    return [...(privateKeys.has(name) && !emptied ? [name] : []), ...privateFields(member)];
  });
}

test('every page puts the same battle together from its frames, as far as its side can see', () => {
  const battle = openedRoom({ settings: { count: 2, strategy: 'rush', rocket: 2 } });
  battle.join('x', { spectator: true });
  const pages = new Map([...battle.online].map((player) => [player, newPage()]));
  const hidden = new Set<string>();
  const events = new Set<string>();
  /** Shots of nobody whom the player knows. */
  const strangers = new Set<string>();
  let shots = 0;
  for (let i = 0; i < 100; i++) {
    // Let them meet soon.
    if (i === 5) for (const a of battle.s.units) a.x += 2400;
    // A slow line: what he missed comes in one sum.
    if (i % 5 === 0) battle.behind.add('b');
    else battle.behind.delete('b');
    battle.session.advance(0.3);
    for (const [player, page] of pages) {
      const packets = battle.mail(player);
      // The first round is left out, because mail from the opening of the room is still waiting
      // then, even for b, who is behind from the start.
      if (i > 0) expect(packets.length === 0).toBe(battle.behind.has(player));
      for (const packet of packets) {
        expect(privateFields(packet)).toEqual([]);
        show(page, packet);
      }
      // The packets are shown on the page in every round, since frames build on each other, but
      // the costly comparison runs only in rounds 0 to 10 and then in every seventh: 14, 21 and so
      // on. Whoever is behind is skipped, as his page is rightly out of date.
      if (battle.behind.has(player) || (i > 10 && i % 7 > 0)) continue;
      expect(pageFaults(battle, page, player)).toEqual([]);
      for (const shot of page.state.projectiles ?? []) {
        if (shot.team === 1) shots++;
        if ((shot.team === 0 || player === 'c') && !shot.sourceKnown) strangers.add(`${player} ${shot.id}`);
      }
      for (const { type } of page.events) events.add(`${player} ${type}`);
    }
    for (const a of battle.s.enemies) if (!a.known) hidden.add(a.id);
  }
  // These counts make sure that the battle put the rules to the test: without hidden enemies or
  // enemy shots the comparisons above would pass for nothing.
  expect(hidden.size).toBeGreaterThan(100);
  expect(shots).toBeGreaterThan(0);
  expect([...strangers]).toEqual([]);
  for (const player of pages.keys()) {
    for (const type of ['weapon_fired', 'unit_damaged', 'unit_destroyed'])
      expect(events).toContain(`${player} ${type}`);
  }
});

test('players of a side who have the same share the lists of their frames, which are then coded once', () => {
  const battle = openedRoom();
  battle.session.advance(0.2);
  const [own, friends] = ['a', 'b'].map((player) => battle.mail(player).at(-1) as BattleFrame);
  // `toBe` asks for the very same array, not for equal contents.
  for (const list of ['patches', 'added', 'removed'] as const) expect(own[list]).toBe(friends[list]);
});

/** A player gets the whole battle once more. */
const WHOLE_VIEWS: [string, (battle: SeatedBattle) => void][] = [
  [
    'came back',
    (battle) => {
      battle.leave('a');
      battle.join('a');
    },
  ],
  [
    'regrouped after a slow line',
    (battle) => {
      battle.behind.add('a');
      // This enemy becomes known while no frames go to a, so a first hears of him in the snapshot
      // that follows the regrouping.
      Object.assign(battle.s.enemies[0], { known: true });
      battle.session.advance(0);
      battle.behind.delete('a');
      battle.command('a', { type: 'battle.regroup', count: 2, era: '1970' });
    },
  ],
];

test.each(WHOLE_VIEWS)('whoever falls just after a player %s leaves his map', (_, look) => {
  const battle = openedRoom();
  const { s } = battle;
  const page = newPage();
  look(battle);
  s.units = s.units.slice(1);
  // The enemy made known above is the first in this list. He goes before the next frame, which has
  // to remove somebody whom the page knows only from its snapshot.
  s.enemies = s.enemies.slice(1);
  battle.session.advance(0);
  for (const packet of battle.mail('a')) show(page, packet);
  expect(pageFaults(battle, page, 'a')).toEqual([]);
});

test('nobody is told where enemies are whom his side does not see', () => {
  const battle = openedRoom();
  const { s } = battle;
  // An odd number that is easy to find in the text of a packet, whichever field it might have
  // slipped into.
  const place = { x: 3210.123, y: 1000 };
  const lab = s.research.find(({ team }) => team === 1);
  if (lab) Object.assign(lab, { known: true, engineer: { ...lab.engineer, ...place } });
  const [u, other] = s.units;
  const [enemy] = s.enemies;
  const beam = { from: place, target: place, start: 17.25, duration: 4 };
  // Both beams start at 17.25, but only the first gives the enemy's place away. Player a must
  // still find that number, so dropping all beams would not pass.
  s.targetBeams = [
    { ...beam, sourceId: enemy.id, targetId: u.id },
    { ...beam, sourceId: u.id, targetId: other.id, from: u, target: other },
  ];
  emit(s, 'missile_intercepted', {
    projectileId: 1,
    kind: 'rocket',
    baseId: 'base',
    position: u,
    altitude: 9,
    from: place,
  });
  for (const player of 'ac') {
    // Empties the mailbox first, so that what is read below comes from joining again.
    battle.mail(player);
    battle.leave(player);
    battle.join(player);
    battle.session.advance(0);
    const views = battle.mail(player).filter(({ type }) => type !== 'battle.presence');
    expect(views.map(({ type }) => type)).toEqual(['battle.snapshot', 'battle.frame']);
    for (const text of views.map((packet) => JSON.stringify(packet))) {
      // Player c has to find the place, which proves that it would show up if it were sent; a must
      // get the event without it.
      expect(text.includes('3210.123')).toBe(player === 'c');
      expect(text).toContain('missile_intercepted');
      if (player === 'a') expect(text).toContain('17.25');
    }
  }
});

test('the largest battle still fits into a line that has taken nothing yet', () => {
  const settings = {
    count: 5,
    scouts: 1,
    artillery: 18,
    rocket: 3,
    ownEra: '2030',
    enemyEra: '2030',
  } as const;
  const battle = openedRoom({ left: 'abe', right: 'cdf', settings });
  for (const player of 'abecdf') {
    const size = JSON.stringify(battle.mail(player).slice(-2)).length;
    // The lower bound makes sure that the battle really is a large one, so that the upper one
    // means something.
    expect(size).toBeGreaterThan(500_000);
    expect(size).toBeLessThan(2 * 1024 * 1024);
  }
});
