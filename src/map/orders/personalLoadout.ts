/*
 * Brings the player's loadout, joined with his own map marks, to whichever battle is on display.
 * The loadout is rebuilt at each use, so the marks are as fresh as the call, and it then goes
 * straight into the battle state or travels as an order packet.
 */
import { applyPersonal } from '../../battle/officers/personalProfiles';
import type { BattlePage } from '../../page/pageState';
import type { PersonalProfile } from '../../records/battleTypes';
import type { Packet } from '../../records/orderPackets';
import { cleanSignals } from '../../rules/loadout/cleanLoadout';
import { isOwnMarker } from '../signals/ownMarkers';
import { loadoutOrder } from './officerOrderPackets';

/** The loadout as the battle needs it now: with the player's own marks on the map, which his officers follow. */
export function currentPersonal(page: BattlePage, loadout: PersonalProfile): PersonalProfile {
  const own = [...page.mapSignals.values()].filter((marker) => isOwnMarker(page, marker));
  return {
    ...loadout,
    hosted: Boolean(page.state.delegated || page.keptForRoom),
    signals: cleanSignals(own),
  };
}

export function syncOfficerSignals(page: BattlePage): void {
  const { state, account } = page;
  if (state.phase !== 'running') return;
  // Without an officer in charge of a regiment nobody would follow the marks, so nothing is sent.
  if (state.formations.some((formation) => formation.officerId)) {
    applyPersonalCurrent(page, account.loadout());
  }
}

/** Brings a loadout to the battle on display. */
export function applyPersonalCurrent(page: BattlePage, loadout: PersonalProfile): void {
  const { state } = page;
  if (state.isReplay || state.network?.spectator) return;
  const personal = currentPersonal(page, loadout);
  // The local session is asked first because its state may have a network part as well; during a
  // network opening nothing is sent.
  if (state.localSession) applyPersonal(state.localSession.raw, 1, state.network?.player, personal);
  else if (!state.network) applyPersonal(state, 0, null, personal);
  else if (!state.networkOpening) send(page, loadoutOrder(state, personal));
}

/**
 * False means that nothing went out: there was no packet, no lobby, or the lobby declined it.
 */
export function send({ lobbyUI }: BattlePage, packet: Packet | null): boolean {
  return packet !== null && (lobbyUI?.send(packet) ?? false);
}
