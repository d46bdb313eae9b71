import type { ActorValues } from '../../page/handles/sessionHandles';
import type { Actor } from '../../records/battleTypes';
import type { Packet } from '../../records/orderPackets';
import { isNumber } from '../../rules/outsideRecord';
import { areRows, type ForecastRow, type ForecastRules, longestReach, poseAt } from './forecastRows';
import type { Glides } from './glides';
import { distance, POSE, type Posed, progress } from './poses';

/** ms in which a shown pose goes over into the forecast one. */
const CORRECTION_TIME = 150;
const NOTICEABLE = 0.001;

/** What the server says of the next seconds, played ahead of its frames. */
export interface Playback {
  forecast: Forecast | null;
  /** Where those whom a forecast moves truly are. */
  confirmed: Map<string, Confirmed>;
  epoch: string | null;
  revision: number;
  /** After a command, forecasts count only from here on. */
  waitingRevision: number;
  /** A command was sent, and the server has not yet taken its forecasts back. */
  awaitsInvalidation: boolean;
  /** The newest time of the battle that is known, in seconds, and when that was, in ms of the page. */
  anchor: { elapsed: number; now: number } | null;
  stats: { installed: number; rejected: number; samples: number; corrections: number };
}

interface Forecast extends ForecastRules {
  tracks: Map<string, Track>;
}

interface Track {
  actor: Posed;
  rows: readonly ForecastRow[];
  /** From the forecast to what was shown when it came, by slots of `POSE`. */
  correction: number[];
  installedAt: number;
  /** The row that led to the last pose. */
  next: number;
}

interface Confirmed {
  actor: Posed;
  values: ActorValues;
}

export function createPlayback(): Playback {
  return {
    ...NOTHING_KNOWN,
    confirmed: new Map(),
    stats: { installed: 0, rejected: 0, samples: 0, corrections: 0 },
  };
}

const NOTHING_KNOWN = {
  forecast: null,
  epoch: null,
  revision: -1,
  waitingRevision: -1,
  awaitsInvalidation: false,
  anchor: null,
};

/** The counts go on. */
export function clearPlayback(playback: Playback): void {
  playback.confirmed.clear();
  Object.assign(playback, NOTHING_KNOWN);
}

/** Whether the forecast was taken: any doubt refuses it whole. */
export function install(
  playback: Playback,
  glides: Glides,
  packet: Packet,
  actors: ReadonlyMap<string, Actor>,
  now: number,
): boolean {
  const rules = rulesOf(playback, packet);
  const tracks = rules && readTracks(playback, glides, packet.tracks, actors, rules, now);
  if (!tracks) {
    playback.stats.rejected++;
    return false;
  }
  playback.forecast = { ...rules, tracks };
  playback.epoch = packet.epoch as string;
  playback.revision = packet.revision as number;
  playback.waitingRevision = -1;
  playback.stats.installed++;
  return true;
}

function rulesOf(playback: Playback, packet: Packet): ForecastRules | null {
  const { anchor, awaitsInvalidation, epoch, revision, waitingRevision } = playback;
  if (awaitsInvalidation || !anchor) return null;
  if (typeof packet.epoch !== 'string' || (epoch !== null && packet.epoch !== epoch)) return null;
  if (!isRevision(packet.revision) || packet.revision < Math.max(revision, waitingRevision)) return null;
  const { base, until } = packet;
  if (!isNumber(base) || !isNumber(until) || until <= anchor.elapsed) return null;
  const positionsOnly = packet.positionsOnly === true;
  const rules = { base, until, positionsOnly, untilResult: packet.untilResult === true };
  return until - base <= longestReach(rules) ? rules : null;
}

function isRevision(revision: unknown): revision is number {
  return Number.isSafeInteger(revision);
}

function readTracks(
  playback: Playback,
  glides: Glides,
  packed: unknown,
  actors: ReadonlyMap<string, Actor>,
  rules: ForecastRules,
  now: number,
): Map<string, Track> | null {
  if (!Array.isArray(packed) || packed.length > actors.size) return null;
  const tracks = new Map<string, Track>();
  for (const entry of packed) {
    if (!Array.isArray(entry) || entry.length !== 2) return null;
    const [id, rows] = entry;
    const actor = actors.get(id);
    if (!actor?.alive || tracks.has(id) || !areRows(rows, rules)) return null;
    if (!playback.confirmed.has(id))
      playback.confirmed.set(id, { actor, values: confirmedPose(glides, id, actor) });
    tracks.set(id, newTrack(playback, actor, rows, now));
  }
  return tracks;
}

/** Whoever is still on his way has been confirmed where he goes. */
function confirmedPose(glides: Glides, id: string, actor: Posed): ActorValues {
  const glide = glides.get(id);
  const values: ActorValues = {};
  for (let slot = 0; slot < POSE.length; slot++) {
    const name = POSE[slot];
    const value = glide?.moves && isNumber(glide.target[slot]) ? glide.target[slot] : actor[name];
    if (isNumber(value)) values[name] = value;
  }
  return values;
}

function newTrack(playback: Playback, actor: Posed, rows: readonly ForecastRow[], now: number): Track {
  const correction = rows[0].slice(1).fill(0);
  const next = poseAt(rows, predictedTime(playback, now), pose);
  for (let slot = 0; next > 0 && slot < correction.length; slot++) {
    const shown = actor[POSE[slot]];
    if (isNumber(shown)) correction[slot] = distance(slot, pose[slot], shown);
  }
  if (correction.some((part) => Math.abs(part) > NOTICEABLE)) playback.stats.corrections++;
  return { actor, rows, correction, installedAt: now, next };
}

/** Reused: poses are computed for every frame and actor. */
const pose = [0, 0, 0, 0];

function predictedTime({ anchor }: Playback, now: number): number {
  return anchor ? anchor.elapsed + Math.max(0, now - anchor.now) / 1000 : Number.NaN;
}

/** ms without a frame after which a forecast is no longer believed. */
const FRAME_GAP_MS = 2000;
const FRAME_GAP_WITH_POSITIONS_MS = 8000;

/** Puts everybody where he is said to be by now. False: the forecast has come to its end. */
export function play(playback: Playback, now: number): boolean {
  const { forecast, anchor, stats } = playback;
  if (!forecast || !anchor) return true;
  const time = predictedTime(playback, now);
  const patience = forecast.positionsOnly ? FRAME_GAP_WITH_POSITIONS_MS : FRAME_GAP_MS;
  if (time > forecast.until || (!forecast.untilResult && now - anchor.now > patience)) return false;
  if (time <= anchor.elapsed) return true;
  for (const track of forecast.tracks.values()) if (playTrack(track, time, now)) stats.samples++;
  return true;
}

function playTrack(track: Track, time: number, now: number): boolean {
  const { actor, rows, correction, installedAt } = track;
  if (!actor.alive) return false;
  track.next = poseAt(rows, time, pose, track.next);
  if (track.next === 0) return false;
  const rest = 1 - progress(now - installedAt, CORRECTION_TIME);
  for (let slot = 0; slot < correction.length; slot++) {
    actor[POSE[slot]] = pose[slot] + correction[slot] * rest;
  }
  return true;
}

/** The server takes its forecasts back; false when it means others than these. */
export function acceptInvalidation(playback: Playback, { epoch, revision }: Packet): boolean {
  if (playback.epoch !== null && epoch !== playback.epoch) return false;
  if (!isRevision(revision) || revision < playback.revision) return false;
  playback.epoch = typeof epoch === 'string' ? epoch : null;
  playback.revision = revision;
  playback.awaitsInvalidation = false;
  return true;
}

/** A command may change everything: until the server has answered it, no forecast counts. */
export function awaitInvalidation(playback: Playback): void {
  playback.waitingRevision = Math.max(playback.waitingRevision, playback.revision + 1);
  playback.awaitsInvalidation = true;
}
