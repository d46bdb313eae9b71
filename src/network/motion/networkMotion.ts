/*
 * Joins three sources of movement for the actors of a page: glides between frames, sparse glides
 * with a time for each part of a pose, and a forecast that plays over them. The state lies in two
 * maps by actor id and one playback, all held by the closure. While a forecast plays, received
 * frames update the confirmed poses, and when it ends its actors glide there from where they are
 * shown.
 */
import type { ActorValues, NetworkMotion } from '../../page/handles/sessionHandles';
import { isNumber } from '../../rules/outsideRecord';
import {
  acceptInvalidation,
  awaitInvalidation,
  clearPlayback,
  createPlayback,
  install,
  type Playback,
  play,
} from './forecastPlayback';
import { type Glides, startGlide, tickGlides } from './glides';
import { POSE } from './poses';
import { type SparseGlides, startSparse, tickSparse } from './sparseGlides';

/** Everything that moves on a page which doesn't compute its battle itself. */
export function createNetworkMotion(): NetworkMotion {
  const glides: Glides = new Map();
  const sparse: SparseGlides = new Map();
  const playback = createPlayback();
  return {
    tick(now) {
      // The forecast plays last and so writes over what the glides have just set: a frame with x 3
      // doesn't pull an actor off a forecast that has him at 5.
      tickGlides(glides, now);
      tickSparse(sparse, now);
      if (!play(playback, now)) endForecast(playback, glides, now);
    },
    confirm(elapsed, now) {
      const { anchor } = playback;
      // The anchor doesn't go back: after 5, a late 4.9 is dropped, while another 5 replaces it
      // with a newer `now`.
      if (isNumber(elapsed) && !(anchor && elapsed < anchor.elapsed)) playback.anchor = { elapsed, now };
    },
    receive(actor, values, now) {
      confirmPose(playback, actor.id, values);
      startGlide(glides, actor.id, actor, values, now);
    },
    receiveSparse: (actor, values, now, interval) =>
      startSparse(sparse, actor.id, actor, values, now, interval),
    installForecast: (packet, actors, now) => install(playback, glides, packet, actors, now),
    invalidateForecast(packet, now = 0) {
      // Without a packet the forecast ends at once and the playback waits for the server's own; a
      // packet that isn't accepted leaves the forecast playing.
      if (!packet) awaitInvalidation(playback);
      else if (!acceptInvalidation(playback, packet)) return;
      endForecast(playback, glides, now);
    },
    getPlaybackStats: () => ({
      ...playback.stats,
      active: playback.forecast !== null,
      revision: playback.revision,
      until: playback.forecast?.until ?? null,
    }),
    remove(id) {
      glides.delete(id);
      sparse.delete(id);
      playback.confirmed.delete(id);
      playback.forecast?.tracks.delete(id);
    },
    clear() {
      glides.clear();
      sparse.clear();
      clearPlayback(playback);
    },
  };
}

/** Frames go on while a forecast plays: they tell where its actors will have to return to. */
function confirmPose({ confirmed }: Playback, id: string, values: ActorValues): void {
  // Poses are only updated here, not added; a null or missing part leaves the last number.
  const known = confirmed.get(id)?.values;
  if (!known) return;
  for (const name of POSE) if (isNumber(values[name])) known[name] = values[name];
}

/** Whom the forecast has moved goes back to where he truly is. */
function endForecast(playback: Playback, glides: Glides, now: number): void {
  // Must run before the tracks and confirmed poses are dropped below.
  for (const id of playback.forecast?.tracks.keys() ?? []) {
    const known = playback.confirmed.get(id);
    if (known) startGlide(glides, id, known.actor, known.values, now);
  }
  playback.forecast = null;
  playback.confirmed.clear();
}
