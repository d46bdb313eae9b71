/*
 * Moves a drill on by one step. While the countdown runs, the raw battle stands still; the step
 * that ends it gives the opening orders, and from the next one on the battle is played until it
 * has a result. Raw is what advances, and the view takes over its phase after each step.
 */
import { giveOpeningOrders } from '../../battle/players/openingOrders';
import { COMMANDER } from '../../rules/commander';
import { showOpening } from './drillCommands';
import type { Drill } from './drillTypes';

const TICKS_PER_SECOND = 20;
/** Seconds that are lost when many steps are added up. */
const ROUNDING = 1e-9;

/** The battle itself begins only after the player has chosen his first targets. */
export function tickDrill(drill: Drill, dt: number): void {
  if (drill.countdown > 0) countDown(drill, dt);
  else if (!drill.raw.result) play(drill, dt);
}

function countDown(drill: Drill, dt: number): void {
  const { model, raw, view, targets } = drill;
  const left = drill.countdown - dt;
  // Twenty steps of 0.05 needn't add up to exactly 1. Without the tolerance a tiny rest would cost
  // one more step.
  drill.countdown = left > ROUNDING ? left : 0;
  if (drill.countdown > 0) {
    showOpening(drill);
    return;
  }
  const { eraControls: controls } = view;
  giveOpeningOrders(raw, { team: 1, owned: () => true, targets, controls, heading: model.openingFacing });
  view.networkOpening = null;
  view.phase = 'running';
}

function play(drill: Drill, dt: number): void {
  const { model, raw, view } = drill;
  // Before the step, so that the new orders already count in it.
  if (view.delegated && raw.elapsed >= view.delegated.nextOrder) commandForPlayer(drill);
  if (raw.delegated) model.stepDelegated(raw, dt);
  else model.step(raw, dt);
  model.rechargeRecon(raw, view.reconSupport);
  drill.ticks++;
  // ticks has just been raised, so this first happens at step 20, not at the start.
  if (drill.ticks % TICKS_PER_SECOND === 0) keepUp(drill);
  view.phase = raw.phase;
}

/** The player is away: his officers lead whatever he led himself. */
function commandForPlayer({ model, raw, view }: Drill): void {
  // Formations that have an officer already are left out.
  const free = view.formations.filter((f) => !f.officerId);
  const command = model.network.commandView(raw, 1, free, view.eraControls);
  command.activeEra = view.activeEra;
  command.delegated = view.delegated;
  model.delegateOrders(command);
  // Comes last: sync gets the command with the orders that were just given.
  model.network.sync(raw, command);
}

/** Once a second. */
function keepUp({ model, raw, view, fires }: Drill): void {
  model.network.tickEnemy(raw);
  for (const f of view.formations) {
    if (f.officerId === COMMANDER) model.commanderSupport(raw, f, 1, fires, view.reconSupport);
  }
}
