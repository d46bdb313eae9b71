/*
 * Plays whole battles with random but repeatable input to see that no command from a page makes
 * the battle throw. Each player has a page built from the packets he received and acts on that
 * picture, which may be out of date by the time his command arrives. A turn of the main loop
 * advances the battle, delivers the commands that are due, shows the new mail and then perhaps
 * picks another act. Refusals in acknowledgements are allowed and counted by kind. The choices
 * come from a seeded generator, and the planning clock counts its readings instead of time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { planningClock } from '../../battle/motion/planningClock';
import { network } from '../../battle/players/networkModel';
import { COMMANDS } from '../../battle/state/battleTables';
import {
  assignmentOrder,
  distributionOrder,
  loadoutOrder,
  recallOrder,
  takeoverOrder,
} from '../../map/orders/officerOrderPackets';
import { commandOrder } from '../../network/session/tapToCommand';
import type { BattleState, Formation, PersonalProfile } from '../../records/battleTypes';
import { createFactionIconBattle } from './factionIconBattle';
import type { SeatCommand } from './session';
import { openedRoom } from './testing/seatedBattle';
import { newPage, type SeatPage, show } from './testing/seatPage';

/** Somebody who taps about without looking, on a page that is always a moment behind the battle. */
interface ClumsyPlayer {
  player: string;
  page: SeatPage;
  /**
   * Marks that alerts have named as his own, kept so that he can clear them later, perhaps more
   * than once.
   */
  markers: string[];
  /** On their way to the battle. */
  sent: { at: number; command: SeatCommand }[];
}

type Chance = () => number;

function chance(seed: number): Chance {
  let state = seed;
  return () => {
    // Math.imul keeps 32 bits and the shift makes them unsigned, so the result is from 0 up to,
    // but never, 1. Seed 3 gives 1018897798, which is about 0.237.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

const TARGET = { kind: 'target', color: 'blue' };
const LOADOUT: PersonalProfile = { tactics: {}, roster: {}, paint: null };
const PANEL = Object.entries(COMMANDS).filter(([command]) => command !== 'reinforce');

/** Each answers the commands that his page sends, if any. */
const ACTS: ((clumsy: ClumsyPlayer, next: Chance) => (SeatCommand | null)[])[] = [
  pressButton,
  tap,
  tap,
  tap,
  ({ page }, next) => [
    { type: 'battle.regroup', count: 1 + Math.floor(5 * next()), era: page.state.activeEra },
  ],
  ({ page }, next) => {
    // With nobody waiting there is nothing to draw from, so no command is sent.
    const waiting = formationsOf(page).filter((f) => f.incoming || f.orphan);
    return waiting.length > 0 ? [{ type: 'battle.promote', id: anyOf(waiting, next).id }] : [];
  },
  (_, next) => [
    { type: 'battle.command', command: 'fire', option: next() < 0.5 ? '火炮停火' : '火箭炮停火' },
  ],
  ({ page }, next) => [distributionOrder(display(page), LOADOUT, next() < 0.5 ? '1970' : null)],
  ({ page }) => [recallOrder(display(page))],
  ({ page }, next) => {
    const settled = formationsOf(page).filter((f) => !f.incoming);
    if (settled.length === 0) return [];
    const f = anyOf(settled, next);
    // Taking over is tried on half of those that an officer leads; the rest are assigned one, even
    // if they already have one.
    return [f.officerId && next() < 0.5 ? takeoverOrder(f) : assignmentOrder(f, LOADOUT)];
  },
  ({ page }, next) => [loadoutOrder(display(page), { ...LOADOUT, hosted: next() < 0.2 })],
  (_, next) => [
    { type: 'battle.ping-map', markerId: `m-${Math.floor(1e9 * next())}`, ...TARGET, ...spot(next) },
  ],
  ({ markers }, next) =>
    markers.length > 0 ? [{ type: 'battle.clear-map', markerId: anyOf(markers, next) }] : [],
];

function pressButton({ page, player }: ClumsyPlayer, next: Chance): [] {
  const [command, { options }] = anyOf(PANEL, next);
  // Sends nothing by itself: it works on the page's own state, and a later tap reads the input
  // mode from there.
  network.input(display(page), command, anyOf(options, next), player);
  return [];
}

/** Also for regiments that he chose long ago. */
function tap({ page }: ClumsyPlayer, next: Chance): SeatCommand[] {
  const sent: SeatCommand[] = [];
  const desk = {
    // push returns the new length, which is at least 1, so the desk reports each command as sent.
    send: (command: SeatCommand) => sent.push(command) > 0,
    report() {},
    bridge: { previewRocket() {} },
  };
  const state = display(page);
  const joint = next() < 0.1;
  // Six taps mark the zones of the guns.
  for (let i = 0; i < (state.inputMode.kind === 'fire' ? 6 : 1); i++) {
    commandOrder(desk, state, spot(next), { joint, heading: 6 * next() });
  }
  return sent;
}

function formationsOf({ state }: SeatPage): Formation[] {
  return state.formations ?? [];
}

function display({ state, actors, lists }: SeatPage): BattleState {
  const listed = (list: string) => [...actors.values()].filter(({ id }) => lists.get(id) === list);
  // Writes into the page's state and returns that same object, so what a button changes there is
  // still present at the next act.
  return Object.assign(state as BattleState, {
    units: listed('units'),
    supportUnits: listed('supportUnits'),
  });
}

function spot(next: Chance) {
  return { x: 4500 * next(), y: 2300 * next() };
}

function anyOf<Item>(items: readonly Item[], next: Chance): Item {
  // Needs a list that is not empty. As next stays below 1, the index stays below the length.
  return items[Math.floor(items.length * next())];
}

// A few routes in every step, so that the same battle is fought on every machine.
beforeEach(() => {
  let looks = 0;
  // Answers 0, 1, 2 and so on, so a limit on planning time depends on how often the clock is read
  // and not on the speed of the machine.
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
      return { player, page: newPage(), markers: [], sent: [] };
    });
    const answers = new Map<string, number>();
    // At most 700 turns of 0.2 s, which is 140 s of battle, or fewer if there is a result.
    for (let i = 0; i < 700 && !battle.session.getResult(); i++) {
      battle.session.advance(0.2);
      battle.clock.now += 200;
      for (const clumsy of players) {
        const { player, page, sent } = clumsy;
        for (const { command } of sent.filter(({ at }) => at <= i)) {
          try {
            // The round trip through JSON drops undefined fields and leaves no object shared
            // between page and battle, as on a real line.
            battle.command(player, JSON.parse(JSON.stringify(command)));
          } catch (error) {
            // Adds the battle time and the command, since the random run is hard to follow without
            // them.
            throw new Error(`${(error as Error).message} at ${battle.s.elapsed}: ${JSON.stringify(command)}`);
          }
        }
        clumsy.sent = sent.filter(({ at }) => at > i);
        for (const packet of battle.mail(player)) {
          show(page, packet);
          // Alerts about other players' marks also arrive; he remembers just his own.
          if (packet.type === 'battle.alert' && packet.player === player)
            clumsy.markers.push(packet.markerId);
          if (packet.type !== 'battle.ack') continue;
          // An acknowledgement without a kind counts as 'done'.
          const { kind = 'done' } = (packet.result ?? {}) as { kind?: string };
          answers.set(kind, (answers.get(kind) ?? 0) + 1);
        }
        // He acts in about two turns out of five.
        if (next() > 0.4) continue;
        // 0 to 300 ms on the way.
        const at = i + Math.floor(3 * next());
        // The draw is even, so tap, listed three times among thirteen acts, comes up in 3 of 13.
        // Builders that answer null send nothing.
        for (const command of anyOf(ACTS, next)(clumsy, next)) if (command) clumsy.sent.push({ at, command });
      }
    }
    // Both refusals must have occurred at least once; otherwise the pages were never far enough
    // behind to test anything.
    expect(Object.fromEntries(answers)).toMatchObject({
      late: expect.any(Number),
      formation: expect.any(Number),
    });
  },
);
