import type { BattleModel } from '../../battle/battleModel';
import type { BattleState, LocalSession } from '../../records/battleTypes';
import { carryOut, type DrillCommand, showOpening } from './drillCommands';
import { tickDrill } from './drillTick';
import type { Drill, DrillAccess, DrillPreferences, LocalSideCheckpoint } from './drillTypes';
import { mirror } from './drillView';
import { beginDrill, resumeDrill } from './startDrill';

/**
 * A battle of this device in which the player has the right side, as the page shows it. The page gives it the commands
 * that it would send to a server. With a save that battle goes on; a damaged one throws.
 */
export function createDrill(
  model: BattleModel,
  access: DrillAccess,
  preferences: DrillPreferences,
  saved?: LocalSideCheckpoint,
): BattleState {
  const settings = { ...preferences, ...access.settings };
  const drill = saved ? resumeDrill(model, access, settings, saved) : beginDrill(model, access, settings);
  const { raw, view } = drill;
  const session: LocalSession = {
    raw,
    access,
    settings,
    tick: (seconds) => {
      if (raw.phase === 'closed') return;
      tickDrill(drill, seconds);
      mirror(drill);
    },
    send: (command) => send(drill, command),
    checkpoint: () => checkpoint(drill, access, settings),
    dispose: () => dispose(drill),
  };
  Object.defineProperty(view, 'localSession', { value: session });
  if (drill.countdown > 0) showOpening(drill);
  mirror(drill);
  return view;
}

/** As tools and hosts find it; the page imports the function. */
export const OrvaneRiVoLocalSide = { create: createDrill };

function send(drill: Drill, command: DrillCommand): boolean {
  if (drill.raw.phase === 'closed' || !carryOut(drill, command)) return false;
  mirror(drill);
  return true;
}

/** The access is kept without what admitted to its room. */
function checkpoint(drill: Drill, access: DrillAccess, settings: DrillPreferences): LocalSideCheckpoint {
  const { model, raw, view, player, ticks, countdown, targets, fires, counts, required } = drill;
  const { room, seed, name, faction } = access;
  const { ownEra, enemyEra } = settings;
  return {
    side: 1,
    record: model.checkpoint(raw),
    ticks,
    countdown,
    targets,
    fires,
    counts,
    activeEra: view.activeEra,
    opening: countdown > 0,
    delegated: view.delegated,
    access: {
      room,
      seed,
      team: 1,
      player,
      name,
      faction,
      settings: access.settings,
      local: true,
      detached: true,
    },
    preferences: { count: required, paint: view.playerPaint, ownEra, enemyEra },
  };
}

function dispose({ model, raw, view }: Drill): void {
  if (raw.phase === 'closed') return;
  model.dispose(raw);
  view.phase = 'closed';
}
