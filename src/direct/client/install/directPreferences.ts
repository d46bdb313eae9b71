import type { GameBridge } from '../../../network/gameBridge';
import type { NetworkSessionApi } from '../../../page/handles/sessionHandles';
import { fieldsOf, listOf } from '../../../rules/outsideRecord';
import type { PersonalAppearance } from '../../directRoom';
import {
  chosenSettings,
  MAPS,
  normalizeSettings,
  ROOM_FACTIONS,
  type RoomSettings,
} from '../../roomSettings';
import type { PlayerProfile } from '../room/playerProfile';
import type { OwnSession } from './sessionPatch';

/** How the others of a room see this player. */
export function directProfile(bridge: GameBridge): PlayerProfile {
  const { faction, name, personal } = bridge.getPreferences();
  const { orvConfirmed: confirmed, OrvaneRiVoPersonal: account } = globalThis;
  const rank = account?.accountId?.() ? confirmed?.rank : account?.getAccount?.().career.rank;
  const isOwn = !faction || (faction as string) === 'personal';
  return {
    ...(confirmed?.warning === true && { warning: true }),
    name: confirmed?.name || name || '指挥官',
    ...(rank !== undefined && { rank }),
    faction: isOwn ? 'china' : faction,
    factionIcon: personal?.factionIcon ?? '',
  };
}

/** What the player's own room fights with. Whatever he leaves to chance is drawn here. */
export function directSettings(bridge: GameBridge, crypto: Crypto): RoomSettings {
  const settings = chosenSettings(fieldsOf(bridge.getPreferences()));
  if (settings.mapId === 'random') settings.mapId = drawn(MAPS, crypto);
  if (settings.enemyFaction === 'random') settings.enemyFaction = drawn(ROOM_FACTIONS, crypto);
  return normalizeSettings(settings);
}

function drawn(list: readonly { readonly id: string }[], crypto: Crypto): string {
  const [number] = crypto.getRandomValues(new Uint32Array(1));
  return list[number % list.length].id;
}

/** What the player's forces look like; of an account only what its platform has confirmed. */
export function directAppearance(bridge: GameBridge, offline: boolean): PersonalAppearance | undefined {
  const hasAccount = !offline && Boolean(globalThis.OrvaneRiVoPersonal?.accountId?.());
  const look = hasAccount ? globalThis.orvConfirmed?.appearance : bridge.getPreferences().personal;
  if (!look) return undefined;
  const { paint, roster, factionIcon } = look;
  return { paint, roster, factionIcon };
}

/** The player is with others already, in a room of the lobby service or in its battle. */
export function isOccupied(own: OwnSession): boolean {
  if (own.isActive()) return true;
  const state: NetworkSessionApi['getState'] extends () => infer State ? State : never =
    own.getState?.() ?? {};
  const home = fieldsOf(state.homeRoom);
  const { room } = fieldsOf(state.own);
  if (state.observation || (room && room !== home.id)) return true;
  return listOf(home.seats).some((seat) => {
    const { player } = fieldsOf(seat);
    return Boolean(player) && player !== state.player;
  });
}
