import { personaProfile } from '../../ai/opponent/personas';
import type {
  BattleState,
  DeploymentLimits,
  EraChoice,
  FactionId,
  Formation,
  MovementCommand,
  RosterMember,
  Team,
} from '../../records/battleTypes';
import { copiedFormation } from '../../rules/formations/copiedFormation';
import { copy } from '../../rules/plainCopy';
import { delegate } from '../officers/delegation';
import { start } from '../opening/battleOpening';
import { mapClick } from '../orders/mapClick';
import { supplyEra } from '../research/supplyEra';
import { BASES } from '../state/battleTables';
import { commandView, sync } from '../state/commandView';
import { create } from '../state/createBattle';
import { birthIdentity } from '../state/unitOwnership';
import { assignFormation } from '../stations/formationStations';

/** What the players of a room have agreed on. */
export interface NetworkBattleSettings extends DeploymentLimits {
  ownEra?: EraChoice;
  enemyEra?: EraChoice;
  /** Only when nobody sits on the right side. */
  enemyFaction?: FactionId;
  mapId?: string;
  persona?: string;
  strategy?: MovementCommand;
  count?: number;
}

export interface NetworkStartOptions {
  /** Every unit belongs to a player and fights with his faction. */
  factionOwnership?: boolean;
  /** The left side's faction when nobody sits there. */
  aiFaction?: FactionId;
  /** Makes the record of the battle. */
  create?: (seed: number) => BattleState;
}

/** A battle for several players, deployed and running. Sides without a player are the computer's. */
export function startNetworkBattle(
  seed: number,
  settings: NetworkBattleSettings,
  roster: RosterMember[],
  options: NetworkStartOptions = {},
): BattleState {
  const s = (options.create ?? create)(seed);
  const [left, right] = ([0, 1] as const).map((team) => roster.filter((member) => member.team === team));
  const faction = left[0]?.faction ?? options.aiFaction ?? 'china';
  s.faction = faction;
  s.enemyFaction = right[0]?.faction ?? settings.enemyFaction ?? 'usa';
  if (options.factionOwnership) giveOwners(s, roster);
  applySettings(s, settings);
  start(s, settings.count ?? 1, faction);
  for (let i = 0; i < 5 && s.phase === 'targeting'; i++) mapClick(s, 1000, 300 + 300 * i);

  s.aiEnabled = right.length === 0;
  s.networkEnemyControls = copy(s.eraControls);
  s.networkEnemyFormations = rightFormations(s);
  if (right.length > 0) takeStations(s, s.networkEnemyFormations);
  s.playerName = namesOf(left);
  s.opponentPlayerName = namesOf(right);
  s.networkRoster = roster;
  if (left.length === 0) delegate(s, settings.persona);
  return s;
}

/** Vehicles first: their escorts belong to the same player. */
function giveOwners(s: BattleState, roster: readonly RosterMember[]): void {
  s.networkRoster = copy([...roster]);
  s.networkFactionState = { cursors: {} };
  const actors = [...s.actorIndex.values()];
  for (const escorts of [false, true]) {
    for (const a of actors) {
      if (Boolean(a.escortId) !== escorts) continue;
      const { networkOwner, faction } = birthIdentity(s, a);
      a.networkOwner = networkOwner;
      a.faction = faction;
    }
  }
}

function applySettings(s: BattleState, settings: NetworkBattleSettings): void {
  const { artillery, rocket, scouts, modernWaves, persona } = settings;
  s.deploymentLimits = { artillery, rocket, scouts, modernWaves };
  // On until the battle has begun: it deploys the right side's forces whoever commands them.
  s.aiEnabled = true;
  s.eraChoices = [settings.ownEra || 'cross', settings.enemyEra || 'cross'];
  if (settings.mapId) s.mapId = settings.mapId;
  s.opponentPersona = persona;
  s.aiProfile = personaProfile(persona);
  s.setupEnemyFaction = s.enemyFaction;
  s.initialStrategy = settings.strategy || 'advance';
}

/** The right side's formations stand where the computer's groups would, in the form of the left side's. */
function rightFormations(s: BattleState): Formation[] {
  const era = supplyEra(s, 1);
  return s.enemyGroups.map((group, i) =>
    copiedFormation(s.formations[i] ?? { ...s.formations[0], main: false }, {
      ...group,
      goal: { x: BASES[0].x, y: 300 + 300 * i },
      number: i + 1,
      era,
      formationVersion: 0,
      orderFacing: Math.PI,
      stage: 'advance',
      task: 'advance',
      orderTask: 'advance',
    }),
  );
}

function takeStations(s: BattleState, formations: readonly Formation[]): void {
  const view = commandView(s, 1);
  for (const f of formations) assignFormation(view, f);
  sync(s, view);
}

function namesOf(members: readonly RosterMember[]): string {
  return members.length > 0 ? members.map(({ name }) => name ?? '').join(' / ') : '电脑';
}

/** Takes over a changed roster in a battle whose units belong to players. */
export function setRoster(s: BattleState, roster: readonly RosterMember[]): void {
  if (!s.networkFactionState) return;
  s.networkRoster = copy([...roster]);
  s.faction = factionOf(roster, 0) ?? s.faction;
  s.enemyFaction = factionOf(roster, 1) ?? s.enemyFaction;
}

function factionOf(roster: readonly RosterMember[], team: Team): FactionId | undefined {
  return roster.find((member) => member.team === team)?.faction;
}
