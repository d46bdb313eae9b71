import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { planningClock } from '../../battle/motion/planningClock';
import { COMMANDS } from '../../battle/state/battleTables';
import {
  assignmentOrder,
  distributionOrder,
  loadoutOrder,
  recallOrder,
  takeoverOrder,
} from '../../map/orders/officerOrderPackets';
import type { SeenBattle } from '../../page/seenBattle';
import type { Formation, PersonalProfile } from '../../records/battleTypes';
import { createFactionIconBattle } from './factionIconBattle';
import type { SeatCommand } from './session';
import { openedRoom } from './testing/seatedBattle';
import { newPage, type SeatPage, show } from './testing/seatPage';

/** Somebody who taps about without looking, on a page that is always a moment behind the battle. */
interface ClumsyPlayer {
  player: string;
  page: SeatPage;
  /** What he chose last stays chosen, whatever becomes of it. */
  chosen: string[];
  markers: string[];
  sent: { at: number; command: SeatCommand }[];
}

type Chance = () => number;

function chance(seed: number): Chance {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

const TARGET = { kind: 'target', color: 'blue' };
const LOADOUT: PersonalProfile = { tactics: {}, roster: {}, paint: null };

/** Each answers a command, or nothing when his page offers none. */
const ACTS: ((clumsy: ClumsyPlayer, next: Chance) => SeatCommand | null | undefined)[] = [
  choose,
  tap,
  tap,
  tap,
  ({ page }, next) => ({
    type: 'battle.regroup',
    count: 1 + Math.floor(5 * next()),
    era: page.state.activeEra,
  }),
  ({ page }, next) => {
    const waiting = formationsOf(page).filter((f) => f.incoming || f.orphan);
    return waiting.length > 0 ? { type: 'battle.promote', id: anyOf(waiting, next).id } : null;
  },
  ({ page, player }, next) => {
    const launchers = [...page.actors.values()].filter((a) => a.type === 'rocket' && a.owner === player);
    return launchers.length > 0
      ? { type: 'battle.rocket', id: anyOf(launchers, next).id, ...spot(next) }
      : null;
  },
  (_, next) => ({ type: 'battle.artillery', points: Array.from({ length: 6 }, () => spot(next)) }),
  (_, next) => ({ type: 'battle.recon', ...spot(next) }),
  (_, next) => ({
    type: 'battle.command',
    command: 'fire',
    option: next() < 0.5 ? '火炮停火' : '火箭炮停火',
  }),
  ({ page }, next) => distributionOrder(seen(page), LOADOUT, next() < 0.5 ? '1970' : null),
  ({ page }) => recallOrder(seen(page)),
  ({ page }, next) => {
    const settled = formationsOf(page).filter((f) => !f.incoming);
    if (settled.length === 0) return null;
    const f = anyOf(settled, next);
    return f.officerId && next() < 0.5 ? takeoverOrder(f) : assignmentOrder(f, LOADOUT);
  },
  ({ page }, next) => loadoutOrder(seen(page), { ...LOADOUT, hosted: next() < 0.2 }),
  (_, next) => ({
    type: 'battle.ping-map',
    markerId: `m-${Math.floor(1e9 * next())}`,
    ...TARGET,
    ...spot(next),
  }),
  ({ markers }, next) =>
    markers.length > 0 ? { type: 'battle.clear-map', markerId: anyOf(markers, next) } : null,
];

/** The same one again, whoever else there is: or all that he has. */
function choose(clumsy: ClumsyPlayer, next: Chance): null {
  const all = formationsOf(clumsy.page).map(({ id }) => id);
  clumsy.chosen = next() < 0.5 || all.length === 0 ? all : [anyOf(all, next)];
  return null;
}

function tap({ page, chosen }: ClumsyPlayer, next: Chance): SeatCommand | null {
  if (chosen.length === 0) return null;
  const command = anyOf(['advance', 'rush', 'defend'] as const, next);
  const joint = next() < 0.1;
  const shape = anyOf(COMMANDS[joint ? 'defend' : command].options, next);
  const order = { command, shape, joint, heading: 6 * next(), era: page.state.activeEra, pocketScale: 1 };
  return { type: 'battle.order', ids: chosen, ...spot(next), ...order };
}

function formationsOf({ state }: SeatPage): Formation[] {
  return state.formations ?? [];
}

function seen(page: SeatPage): SeenBattle {
  return { ...page.state, units: [...page.actors.values()] } as unknown as SeenBattle;
}

function spot(next: Chance) {
  return { x: 4500 * next(), y: 2300 * next() };
}

function anyOf<Item>(items: readonly Item[], next: Chance): Item {
  return items[Math.floor(items.length * next())];
}

// A few routes in every step, so that the same battle is fought on every machine.
beforeEach(() => {
  let looks = 0;
  vi.spyOn(planningClock, 'now').mockImplementation(() => looks++);
});
afterEach(() => vi.restoreAllMocks());

test.each([
  { seed: 3, era: 'cross' },
  { seed: 8, era: '2030' },
] as const)(
  'nothing that clumsy players do with their pages is thrown out, from $era on',
  ({ seed, era }) => {
    const next = chance(seed);
    const settings = { count: 3, rocket: 3, artillery: 18, ownEra: era, enemyEra: era, modernWaves: -1 };
    const battle = openedRoom({ seed, settings, create: createFactionIconBattle });
    const players = battle.roster.map(({ player }): ClumsyPlayer => {
      return { player, page: newPage(), chosen: [], markers: [], sent: [] };
    });
    const answers = new Map<string, number>();
    for (let i = 0; i < 700 && !battle.session.getResult(); i++) {
      battle.session.advance(0.2);
      battle.clock.now += 200;
      for (const clumsy of players) {
        const { player, page, sent } = clumsy;
        for (const { command } of sent.filter(({ at }) => at <= i)) {
          try {
            battle.command(player, JSON.parse(JSON.stringify(command)));
          } catch (error) {
            throw new Error(`${(error as Error).message} at ${battle.s.elapsed}: ${JSON.stringify(command)}`);
          }
        }
        clumsy.sent = sent.filter(({ at }) => at > i);
        for (const packet of battle.mail(player)) {
          show(page, packet);
          if (packet.type === 'battle.alert' && packet.player === player)
            clumsy.markers.push(packet.markerId);
          if (packet.type !== 'battle.ack') continue;
          const { kind = 'done' } = (packet.result ?? {}) as { kind?: string };
          answers.set(kind, (answers.get(kind) ?? 0) + 1);
        }
        if (next() < 0.3) {
          const command = anyOf(ACTS, next)(clumsy, next);
          // 0 to 300 ms on the way, in steps of the battle.
          if (command) clumsy.sent.push({ at: i + Math.floor(3 * next()), command });
        }
      }
    }
    expect(Object.fromEntries(answers)).toMatchObject({
      late: expect.any(Number),
      formation: expect.any(Number),
    });
  },
);
