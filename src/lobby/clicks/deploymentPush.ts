import { chosenSettings, roomPersona } from '../../direct/roomSettings';
import { statusOf } from '../../network/world/serviceRequests';
import { cleanIcon } from '../../rules/loadout/cleanLoadout';
import { type Fields, fieldsOf } from '../../rules/outsideRecord';
import type { Lobby } from '../lobby';
import type { LobbyState } from '../lobbyTypes';
import { request } from '../service/lobbyRequest';
import { initialize, refreshRooms } from '../service/refreshRooms';

/** The service's answer to whoever speaks of a room as it no longer is. */
const CHANGED = 409;

/** Brings the player's room in step with his choices. Answers whether there was such a room. `timeout` in ms. */
export function applyDeployment(lobby: Lobby, preferences: object, timeout?: number): Promise<boolean> {
  return inTurn(lobby, () => applyDeploymentNow(lobby, fieldsOf(preferences), timeout));
}

/** One push after the other: the last one counts. */
export function inTurn<Result>(lobby: Lobby, push: () => Promise<Result>): Promise<Result> {
  const pushed = lobby.deploymentChain.then(push);
  lobby.deploymentChain = pushed.catch(() => {});
  return pushed;
}

async function applyDeploymentNow(lobby: Lobby, preferences: Fields, timeout?: number): Promise<boolean> {
  await initialize(lobby);
  if (!lobby.options.online) return false;
  if (preferences.name || preferences.faction) await pushProfile(lobby, preferences, timeout);
  try {
    return await pushSettings(lobby, preferences, timeout);
  } catch (failure) {
    if (statusOf(failure) !== CHANGED) throw failure;
    // Another page of the player, or his last push, has changed the room since this page saw it.
    await refreshRooms(lobby, { reset: true, strict: true, timeout });
    return pushSettings(lobby, preferences, timeout);
  }
}

async function pushSettings(lobby: Lobby, preferences: Fields, timeout?: number): Promise<boolean> {
  const { state } = lobby;
  const room = state?.homeRoom ?? state?.ownRoom;
  if (!state || !room || room.state !== 'waiting' || room.host !== state.player || state.observation) {
    await refreshRooms(lobby);
    return false;
  }
  const settings = withPreferences(room.settings, preferences);
  if (JSON.stringify(settings) !== JSON.stringify(room.settings)) {
    const data = { revision: room.revision, settings };
    await request(lobby, `/rooms/${encodeURIComponent(room.id)}/settings`, 'POST', data, timeout);
  }
  await refreshRooms(lobby, { reset: true, strict: timeout !== undefined, timeout });
  return true;
}

async function pushProfile(lobby: Lobby, preferences: Fields, timeout?: number): Promise<void> {
  const { name, faction, personal } = preferences;
  const profile: Partial<LobbyState['profile']> = lobby.state?.profile ?? {};
  const data = {
    name: name || profile.name,
    faction: faction || profile.faction,
    ...(personal ? { factionIcon: cleanIcon(fieldsOf(personal).factionIcon) } : {}),
  };
  await request(lobby, '/profile', 'PUT', data, timeout);
}

function withPreferences(settings: Fields, preferences: Fields): Record<string, unknown> {
  const merged: Record<string, unknown> = { ...settings, ...chosenSettings(preferences) };
  return { ...merged, persona: roomPersona(merged.persona) };
}
