/*
 * Sets up a drill, either with a new battle or from a save. Both ways end in `buildDrill`, which
 * lays the view over the raw battle and gathers the state that commands and ticks work on. The
 * player is team 1 there, under one id that the member, the formations and the perspective share.
 * The view's lists are still empty afterwards; the caller fills them with `mirror`.
 */
import type { BattleModel } from '../../battle/battleModel';
import type { Checkpoint } from '../../battle/state/checkpoint';
import type { BattleState, FactionId } from '../../records/battleTypes';
import { copy } from '../../rules/plainCopy';
import { setup } from '../../rules/settings/gameSettings';
import { createPerspective } from './actorPerspective';
import { regroupEra } from './drillCommands';
import type { Drill, DrillAccess, DrillPreferences, LocalSideCheckpoint } from './drillTypes';
import { createView } from './drillView';

/** Seconds in which the player chooses his first targets. */
const OPENING_TIME = 5;

export function beginDrill(model: BattleModel, access: DrillAccess, settings: DrillPreferences): Drill {
  const raw = startBattle(model, access, settings);
  // Without a count there is one formation, and an era other than '2030' counts as '1970'.
  const { count = 1, ownEra } = settings;
  const drill = buildDrill(model, access, settings, raw, {
    ticks: 0,
    countdown: OPENING_TIME,
    targets: [],
    fires: { '1970': { enabled: false, zones: [] }, '2030': { enabled: false, zones: [] } },
    counts: { '1970': count, '2030': count },
    activeEra: ownEra === '2030' ? '2030' : '1970',
  });
  // Regrouping needs the finished drill, so it can't happen before `buildDrill`.
  regroupEra(drill, drill.view.activeEra, count);
  model.applyPersonal(raw, 1, drill.player, settings.personal, true);
  return drill;
}

export function resumeDrill(
  model: BattleModel,
  access: DrillAccess,
  settings: DrillPreferences,
  saved: LocalSideCheckpoint,
): Drill {
  // A damaged record is refused there.
  const raw = model.restoreCheckpoint(saved.record as Checkpoint);
  // The save's own `targets`, `fires` and `counts` go on in use, not copies of them. Regrouping
  // and the personal profile belong to a new battle only.
  return buildDrill(model, access, settings, raw, saved);
}

function startBattle(model: BattleModel, access: DrillAccess, settings: DrillPreferences): BattleState {
  const { seed = 0, name = '' } = access;
  const { ownEra, enemyEra, enemyFaction: aiFaction } = settings;
  const member = {
    player: playerOf(access),
    team: 1,
    name,
    faction: factionOf(model, access, settings),
  } as const;
  // The computer has the left side, and with it the era that counts there as the player's.
  const { artillery, rocket, scouts, modernWaves } = setup;
  // The limits come first, so that a setting of the same name wins.
  const limits = { artillery, rocket, scouts, modernWaves };
  // A player with '2030' against '1970' gives a battle with `ownEra` '1970' and `enemyEra` '2030'.
  const swapped = { ...limits, ...settings, ownEra: enemyEra, enemyEra: ownEra };
  return model.network.start(seed, swapped, [member], { factionOwnership: true, aiFaction });
}

/**
 * An empty id counts as missing too.
 */
function playerOf({ player }: DrillAccess): string {
  return player || 'local';
}

/**
 * The access decides before the preferences; a name that matches no id in either leaves the first
 * faction of the table.
 */
function factionOf({ FACTIONS }: BattleModel, access: DrillAccess, { faction }: DrillPreferences): FactionId {
  const known = FACTIONS.find(({ id }) => id === access.faction) ?? FACTIONS.find(({ id }) => id === faction);
  return (known ?? FACTIONS[0]).id;
}

type Progress = Pick<
  LocalSideCheckpoint,
  'ticks' | 'countdown' | 'targets' | 'fires' | 'counts' | 'activeEra' | 'delegated'
>;

function buildDrill(
  model: BattleModel,
  access: DrillAccess,
  settings: DrillPreferences,
  raw: BattleState,
  { activeEra, delegated = null, ...progress }: Progress,
): Drill {
  const player = playerOf(access);
  // A copy, so that the two sides don't use up the same support. A battle that already has the
  // field keeps it.
  raw.enemyReconSupport ??= copy(raw.reconSupport);
  for (const f of raw.networkEnemyFormations ?? []) f.networkOwner = player;
  const see = createPerspective(player);
  // View and drill hold the same `fires`, so a mission set through the view is also in the next
  // save.
  const view = createView(raw, see, progress.fires);
  const { ticks, countdown, targets, fires, counts } = progress;
  // `phase` and `result` must be the view's own. An inherited result would make `mirror` believe
  // that it had already turned it for the player.
  Object.assign(view, {
    network: { local: true, player, team: 1, room: access.room },
    localRoom: access.room,
    localSeed: access.seed,
    delegated,
    hostedEver: false,
    selectedFormation: null,
    inputMode: { kind: 'none' },
    activeEra,
    playerPaint: settings.paint ?? 'default',
    formationCounts: counts,
    eraGroups: { '1970': { count: counts['1970'] }, '2030': { count: counts['2030'] } },
    networkOpening: null,
    phase: countdown > 0 ? 'targeting' : raw.phase,
    result: null,
  });
  return {
    model,
    raw,
    view,
    see,
    player,
    required: settings.count ?? 1,
    ticks,
    countdown,
    targets,
    fires,
    counts,
  };
}
