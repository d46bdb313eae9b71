/*
 * Carries out the commands of a page on a battle that runs on this device. carryOut finds the
 * handler by the command's type. Orders go to the raw battle, in which the player is team 1, while
 * his formations and controls come from the view. A handler answers false when nothing was done,
 * and throws where the player is to read why. The opening's state is shown from here as well, for
 * commands and for the countdown.
 */
import { FIRE_ZONES } from '../../battle/orders/markFireZones';
import { pointOf } from '../../battle/players/checkOrder';
import { openingProgress } from '../../battle/players/openingProgress';
import { cancelInput, chooseFormation } from '../../battle/state/selection';
import type { Area, BattleState, Era, Point } from '../../records/battleTypes';
import type { Drill } from './drillTypes';

/** As the page would send it to a server. */
export type DrillCommand = Record<string, unknown>;

/** Whether the command was carried out. A refusal is thrown with its text for the player. */
const ANSWERS: ReadonlyMap<unknown, (drill: Drill, command: DrillCommand) => boolean> = new Map([
  ['battle.deploy', deploy],
  ['battle.order', order],
  ['battle.regroup', regroup],
  ['battle.promote', promote],
  ['battle.rocket', fireRocket],
  ['battle.artillery', fireArtillery],
  ['battle.recon', callRecon],
  ['battle.command', stopFire],
  ['battle.surrender', surrender],
]);

export function carryOut(drill: Drill, command: DrillCommand): boolean {
  // A type without a handler is answered with false, not with an error.
  return ANSWERS.get(command.type)?.(drill, command) ?? false;
}

/** All that is chosen too much is heard and forgotten. */
function deploy(drill: Drill, command: DrillCommand): boolean {
  const { countdown, required, targets } = drill;
  if (countdown === 0) return false;
  // Read before the number of targets is checked: a bad place is refused even when all targets are
  // chosen, and nothing has changed by then.
  const point = placeOf(command);
  if (targets.length < required) targets.push(point);
  showOpening(drill);
  return true;
}

export function showOpening({ view, countdown, required, targets }: Drill): void {
  // The countdown runs in seconds and is passed on in thousandths: 12.35 becomes 12350. Rounding
  // removes the fractions that added steps leave behind.
  view.networkOpening = openingProgress(Math.round(countdown * 1000), required, targets);
}

function order({ model, raw, view }: Drill, command: DrillCommand): boolean {
  model.network.order(raw, 1, idsOf(view), command, view.eraControls);
  return true;
}

function promote({ model, raw, view }: Drill, { id }: DrillCommand): boolean {
  model.network.promote(raw, 1, idsOf(view), id, view.eraControls);
  return true;
}

function idsOf({ formations }: BattleState): string[] {
  return formations.map(({ id }) => id);
}

function regroup(drill: Drill, { count, era }: DrillCommand): boolean {
  regroupEra(drill, era as Era, count as number);
  // The next command is for all of the new ones, though the one that was chosen lives on as the first of them.
  chooseFormation(drill.view, null);
  cancelInput(drill.view);
  return true;
}

/** Divides the player's units of one era into so many formations. */
export function regroupEra({ model, raw, view, counts }: Drill, era: Era, count: number): void {
  const old = view.formations.filter((f) => f.era === era);
  const own = raw.enemies.filter((a) => a.team === 1);
  // Without a formation or a living unit of this era nothing changes, and counts keeps its former
  // number.
  if (old.length === 0 || !own.some((a) => a.alive && a.era === era)) return;
  const { eraControls, formations } = view;
  const created = model.network.regroup(raw, 1, old, own, count, era, 'local_right', eraControls);
  // The formations of the other era stay the same objects and come first; the new ones follow
  // them.
  view.formations = [...formations.filter((f) => f.era !== era), ...created];
  counts[era] = count;
}

function fireRocket({ model, raw }: Drill, command: DrillCommand): boolean {
  const launcher = raw.actorIndex.get(command.id as string);
  // The launcher may have fallen since the player chose it. The team is checked because the index
  // holds the units of both sides.
  if (!launcher?.alive || launcher.type !== 'rocket' || launcher.team !== 1) {
    throw new Error('火箭炮已不在战场');
  }
  // The radius stands after the place, so it comes from the model whatever the command says.
  model.requestRocketFire(raw, launcher, { ...placeOf(command), radius: model.ROCKET_RADIUS });
  return true;
}

function fireArtillery({ model, fires }: Drill, { points }: DrillCommand): boolean {
  if (!Array.isArray(points) || points.length !== FIRE_ZONES) throw wrongPlace();
  // Every point is read before a mission is changed, so one bad place leaves both missions as they
  // were. The first half of the zones goes to 1970, the rest to 2030: of six, three each.
  const zones = points.map((point): Area => ({ ...placeOf(point), radius: model.ARTILLERY_RADIUS }));
  fires['1970'] = { enabled: true, zones: zones.slice(0, FIRE_ZONES / 2) };
  fires['2030'] = { enabled: true, zones: zones.slice(FIRE_ZONES / 2) };
  return true;
}

function callRecon({ model, raw, view, player }: Drill, command: DrillCommand): boolean {
  // Only an explicit false counts as a refusal.
  return model.callAirDrop(raw, placeOf(command), 1, view.reconSupport, player) !== false;
}

function stopFire({ model, raw, fires }: Drill, { option }: DrillCommand): boolean {
  if (option === '火炮停火') {
    // The zones stay in the missions; they are only switched off.
    for (const mission of Object.values(fires)) mission.enabled = false;
    return true;
  }
  if (option !== '火箭炮停火') return false;
  for (const a of raw.actorIndex.values()) if (a.team === 1) model.stopRocketFire(a);
  return true;
}

/** The player gives his barracks up, also while he still chooses his first targets. */
function surrender(drill: Drill): boolean {
  const { model, raw, view } = drill;
  const base = raw.bases.find(({ team }) => team === 1);
  if (!base || raw.phase !== 'running' || raw.finale) return false;
  // The barracks count as taken by team 0, the computer's side, and evaluateMatch judges the
  // battle from that at once.
  base.capturedBy = 0;
  model.evaluateMatch(raw);
  // Otherwise tickDrill would go on counting down, give the opening orders at the end and set the
  // view's phase back to running.
  drill.countdown = 0;
  view.networkOpening = null;
  return true;
}

function placeOf(record: unknown): Point {
  const point = pointOf(record);
  if (!point) throw wrongPlace();
  return point;
}

/**
 * Returned and not thrown here, so that the throw stands at the caller, where TypeScript sees that
 * the code ends.
 */
function wrongPlace(): Error {
  return new Error('无效地图坐标');
}
