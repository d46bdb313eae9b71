/*
 * Makes random but repeatable commands for one player from his own copy of the battle. The page is
 * filled from the packets he gets, and an act picked by the dice reads that page and builds its
 * commands from what it finds there. So a command may name something that has changed since. The
 * caller puts the commands in the player's queue, and moves each one's type to those unanswered
 * once it is carried out.
 */
import { network } from '../../src/battle/players/networkModel';
import { COMMANDS } from '../../src/battle/state/battleTables';
import type { SeatCommand } from '../../src/direct/authority/session';
import { newPage, type SeatPage } from '../../src/direct/authority/testing/seatPage';
import {
  assignmentOrder,
  distributionOrder,
  loadoutOrder,
  recallOrder,
  takeoverOrder,
} from '../../src/map/orders/officerOrderPackets';
import { commandOrder } from '../../src/network/world/tapToCommand';
import type {
  BattleState,
  Formation,
  MapClickPlacement,
  PersonalProfile,
  Point,
} from '../../src/records/battleTypes';
import type { Dice } from '../soak/dice';

/** Somebody who taps about without looking, on a page that is always a moment behind the battle. */
export interface ClumsyPlayer {
  player: string;
  page: SeatPage;
  /**
   * Ids of his own alerts, added when the battle reports them. Clearing one does not take it out,
   * so the same marker can be cleared twice.
   */
  markers: string[];
  /** On their way to the battle. */
  sent: { at: number; command: SeatCommand }[];
  /** Types of the commands that wait for their answer. */
  unanswered: string[];
}

export function clumsyPlayer(player: string): ClumsyPlayer {
  return { player, page: newPage(), markers: [], sent: [], unanswered: [] };
}

/** The commands that his page sends when he does something, if any. */
export function fumble(clumsy: ClumsyPlayer, dice: Dice): SeatCommand[] {
  // The act goes on drawing from the same dice, so one more or one fewer draw in an act changes
  // everything that follows for that seed.
  return dice
    .pick(ACTS)(clumsy, dice)
    .filter((command) => command !== null);
}

const TARGET = { kind: 'target', color: 'blue' };
const LOADOUT: PersonalProfile = { tactics: {}, roster: {}, paint: null };
const PANEL = Object.entries(COMMANDS).filter(([command]) => command !== 'reinforce');

/**
 * An act answers with an empty list when the page offers nothing to act on. Tapping has three of
 * the thirteen places, which makes it the commonest act.
 */
const ACTS: readonly ((clumsy: ClumsyPlayer, dice: Dice) => (SeatCommand | null)[])[] = [
  pressButton,
  tap,
  tap,
  tap,
  ({ page }, dice) => [
    { type: 'battle.regroup', count: 1 + Math.floor(5 * dice.next()), era: page.state.activeEra },
  ],
  ({ page }, dice) => {
    // Picking happens only after the list is known to hold something.
    const waiting = formationsOf(page).filter((f) => f.incoming || f.orphan);
    return waiting.length > 0 ? [{ type: 'battle.promote', id: dice.pick(waiting).id }] : [];
  },
  (_, dice) => [{ type: 'battle.command', command: 'fire', option: dice.pick(['火炮停火', '火箭炮停火']) }],
  ({ page }, dice) => [distributionOrder(display(page), LOADOUT, dice.pick(['1970', null]))],
  ({ page }) => [recallOrder(display(page))],
  ({ page }, dice) => {
    const settled = formationsOf(page).filter((f) => !f.incoming);
    if (settled.length === 0) return [];
    // Only a regiment that has an officer can be taken over, at even odds; one without is always
    // assigned.
    const f = dice.pick(settled);
    return [f.officerId && dice.chance(0.5) ? takeoverOrder(f) : assignmentOrder(f, LOADOUT)];
  },
  ({ page }, dice) => [loadoutOrder(display(page), { ...LOADOUT, hosted: dice.chance(0.2) })],
  (_, dice) => [
    { type: 'battle.ping-map', markerId: `m-${Math.floor(1e9 * dice.next())}`, ...TARGET, ...spot(dice) },
  ],
  ({ markers }, dice) =>
    markers.length > 0 ? [{ type: 'battle.clear-map', markerId: dice.pick(markers) }] : [],
];

/**
 * Answers no commands of its own: what the button does stays in the page's state, where a later
 * tap finds it.
 */
function pressButton({ page, player }: ClumsyPlayer, dice: Dice): [] {
  const [command, { options }] = dice.pick(PANEL);
  network.input(display(page), command, dice.pick(options), player);
  return [];
}

/** Also for regiments that he chose long ago. */
function tap({ page }: ClumsyPlayer, dice: Dice): SeatCommand[] {
  const sent: SeatCommand[] = [];
  const desk = {
    // The new length of the list is above zero, so each command counts as sent.
    send: (command: SeatCommand) => sent.push(command) > 0,
    report() {},
    bridge: { previewRocket() {} },
  };
  // Taken once for all taps. The loop reads the mode again before each of them, so it stops early
  // if an order has ended the fire mode.
  const state = display(page);
  // Six taps mark the zones of the guns.
  for (let i = 0; i < (state.inputMode.kind === 'fire' ? 6 : 1); i++) {
    const goal = spot(dice);
    commandOrder(desk, state, goal, { ...placementAt(goal, dice), heading: dice.between(0, 6) });
  }
  return sent;
}

/** A plain tap, a line for everybody, or the end of a stroke over the map. */
function placementAt(goal: Point, dice: Dice): MapClickPlacement {
  // One tap in ten is joint. Of the other nine tenths a fifth are strokes, which makes 18 %
  // strokes and 72 % plain taps.
  if (dice.chance(0.1)) return { joint: true };
  return dice.chance(0.2) ? { command: dice.pick(['rush', 'advance']), route: [spot(dice), goal] } : {};
}

function formationsOf({ state }: SeatPage): Formation[] {
  return state.formations ?? [];
}

/**
 * Fills in the lists of units from the actors the page knows now, and writes them into the page's
 * own state instead of a copy. An actor on neither list is left out.
 */
function display({ state, actors, lists }: SeatPage): BattleState {
  const listed = (list: string) => [...actors.values()].filter(({ id }) => lists.get(id) === list);
  return Object.assign(state as BattleState, {
    units: listed('units'),
    supportUnits: listed('supportUnits'),
  });
}

function spot(dice: Dice): Point {
  return { x: dice.between(0, 4500), y: dice.between(0, 2300) };
}
