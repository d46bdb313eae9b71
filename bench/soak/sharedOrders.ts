/*
 * Starts a battle owned by two players and feeds it random orders. At the opening both sides are
 * regrouped, so that formations and troops carry an owner before the first order. For an order,
 * one side is drawn, a plausible order is built from its formations, and now and then one broken
 * piece is laid over it. The choices come from the dice handed in, so their number and sequence
 * belong to a reproducible match.
 */
import { OrvaneRiVoDesignModel as M } from '../../src/battle/battleModel';
import type {
  Actor,
  BattleState,
  EraControls,
  Formation,
  PerEra,
  RosterMember,
  Team,
} from '../../src/records/battleTypes';
import type { BattleOrder, Unchecked } from '../../src/records/orderPackets';
import type { Dice } from './dice';
import { ERAS, MOVEMENTS, SHAPES, somewhere, tryTo, turn } from './randomOrders';

const { network } = M;

/** What a player reads whose order can't be carried out. */
const REFUSALS: ReadonlySet<string> = new Set([
  '不能指挥其他玩家的兵团',
  '无效地图坐标',
  '无效战术',
  '无效行军路线',
  '个人战术必须属于同一个玩家',
  '无效副官指令',
  '无效副官所有权',
  '无效编组',
  '没有可编组的兵团',
]);

/** A battle of two people, one on either side. */
export function openShared(seed: number, dice: Dice): BattleState {
  const roster: RosterMember[] = [
    { player: 'left', team: 0, faction: dice.pick(M.FACTIONS).id },
    { player: 'right', team: 1, faction: dice.pick(M.FACTIONS).id },
  ];
  const settings = { artillery: 18, rocket: 3, scouts: 1, modernWaves: 5, count: 3 };
  const s = network.start(seed, settings, roster, { factionOwnership: true });
  s.formations = regrouped(s, 0, s.formations, s.units);
  s.networkEnemyFormations = regrouped(s, 1, s.networkEnemyFormations ?? [], s.enemies);
  return s;
}

/** As a room does when its battle begins. */
function regrouped(s: BattleState, team: Team, formations: Formation[], troops: Actor[]): Formation[] {
  // Owners are written into the formations passed in, and their number is kept as the number of
  // groups asked for.
  const player = team === 0 ? 'left' : 'right';
  for (const f of formations) f.networkOwner = player;
  const { length } = formations;
  return network.regroup(s, team, formations, troops, length, '1970', player, controlsOf(s, team));
}

function controlsOf(s: BattleState, team: Team): PerEra<EraControls> {
  return (team === 0 ? s.eraControls : s.networkEnemyControls) ?? s.eraControls;
}

/** One of the two sends an order; some of them come from a peer who makes them up. */
export function orderAsPeer(s: BattleState, dice: Dice): void {
  const team = dice.pick<Team>([0, 1]);
  const forms = (team === 0 ? s.formations : s.networkEnemyFormations) ?? [];
  // Formations still on their way are left out, both as targets and as what the side may command.
  const ids = forms.filter(({ incoming }) => !incoming).map(({ id }) => id);
  // The nonsense is spread last and so wins: `{ x: NaN }` replaces x but keeps y and heading. A
  // failed chance spreads `false`, which adds nothing.
  const order = { ...plainOrder(ids, dice), ...(dice.chance(0.15) && dice.pick(NONSENSE)) };
  tryTo(() => network.order(s, team, ids, order, controlsOf(s, team)), REFUSALS);
}

function plainOrder(ids: readonly string[], dice: Dice): Unchecked<BattleOrder> {
  return {
    ids: dice.chance(0.3) ? ids : [dice.pick(ids)],
    ...somewhere(dice),
    heading: turn(dice),
    command: dice.pick(MOVEMENTS),
    shape: dice.pick(SHAPES),
    era: dice.pick(ERAS),
    joint: dice.chance(0.1),
    sequence: 1 + Math.floor(dice.next() * 1000),
    personal: dice.chance(0.05) ? { hosted: dice.chance(0.5) } : undefined,
    officerAction: dice.chance(0.1) ? dice.pick(['assign', 'takeover', 'balance', 'recall']) : undefined,
  };
}

/**
 * 'constructor' is a name that plain objects inherit, so a careless table lookup would find it.
 */
const NONSENSE: readonly Unchecked<BattleOrder>[] = [
  { ids: [] },
  { ids: ['enemy_group_1', 'main_1', 'nobody'] },
  { x: Number.NaN },
  { y: '100' },
  { heading: null },
  { command: 'storm' },
  { shape: 'constructor' },
  { era: '1900' },
  { route: [{ x: 1, y: 1 }] },
  { pocketScale: -5 },
  { officerAction: 'retire' },
];
