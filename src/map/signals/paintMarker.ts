import type { BattlePage } from '../../page/pageState';
import type { MapMarker, MarkerColor } from '../../rules/markers/mapMarkers';
import { mapSignal } from './mapSignals';
import { canEditMapSignals, hideMarkerEditor } from './markerEditor';

/** Gives the marker that is being edited another colour. */
export function paintMarker(page: BattlePage, color: MarkerColor): void {
  const entry = page.mapSignals.get(page.editingMarker ?? '');
  if (!entry || !canEditMapSignals(page)) return;
  if (page.state.network) {
    // A marker that was just moved still shows its old place here; a server takes that for a forbidden move.
    const moved = page.sentMarkers.get(entry.markerId);
    const packet = { type: 'battle.ping-map', ...placeOf(moved ?? entry), color };
    if (!page.lobbyUI?.send(moved ? { ...packet, transform: true } : packet)) return;
  } else {
    const { player, team, from } = entry;
    mapSignal(page, { ...placeOf(entry), color, player, team, from });
  }
  hideMarkerEditor(page);
}

function placeOf({ markerId, kind, x, y, endX, endY }: Omit<MapMarker, 'color' | 'angle'>) {
  return { markerId, kind, x, y, endX, endY };
}
