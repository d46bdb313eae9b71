/*
 * Keeps the scene in step with a battle's flights and airborne scouts. Each update first drops the
 * planes whose flight is gone or dead, then poses the others, then fills the parachute batches
 * again from nothing. Poses follow from the battle's state and time, not from the frame before, so
 * a moment can be skipped or drawn twice. Planes live as long as their flight; the batches, once
 * made, stay in the scene and are only emptied.
 */
import type { Object3D } from 'three';
import { renderOptions } from '../../page/renderOptions';
import type { Actor, BattleState } from '../../records/battleTypes';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import { parachutePose, transportPose } from '../../view/airlift';
import { releaseModel } from '../scene/release';
import {
  drawParachutist,
  MOST_PARACHUTISTS,
  makeParachuteBatches,
  type ParachuteBatches,
} from './parachutists';
import { makeTransport, type TransportPlane } from './transportPlane';

export type AirliftBattle = Pick<BattleState, 'flights' | 'airborneTeams' | 'elapsed'>;

/** Transport aircraft and the scouts that jump from them. */
export class Airlift {
  /** By the id of the flight. */
  readonly transports = new Map<string, TransportPlane>();
  /** Made for the first scout in the air. */
  batches: ParachuteBatches | null = null;
  /** Drawn by the last update. */
  activeParachutes = 0;

  private shown: AirliftBattle | null = null;
  private shownAt = 0;

  constructor(
    readonly root: Object3D,
    readonly terrain: Pick<Terrain, 'heightAt'>,
  ) {}

  update(state: AirliftBattle): void {
    // A paused battle costs nothing. A change made while the time stands still shows only once
    // time moves or after reset().
    if (state === this.shown && state.elapsed === this.shownAt) return;
    this.shown = state;
    this.shownAt = state.elapsed;
    const low = renderOptions().detail === 'low';
    this.updateTransports(state.flights, low ? 1 : 0.6);
    this.updateParachutists(state, low ? 1 : 0.4);
  }

  /** The next update draws everything anew. */
  reset(): void {
    for (const plane of this.transports.values()) releaseModel(plane);
    this.transports.clear();
    this.emptyBatches();
    // Else an update with the same battle at the same time would return early and leave the scene
    // empty.
    this.shown = null;
  }

  private updateTransports(flights: readonly Actor[], scale: number): void {
    // A Map allows deleting the current entry while it is walked.
    for (const [id, plane] of this.transports) {
      if (flights.some((flight) => flight.id === id && flight.alive !== false)) continue;
      releaseModel(plane);
      this.transports.delete(id);
    }
    for (const flight of flights) if (flight.alive !== false) this.poseTransport(flight, scale);
  }

  private poseTransport(flight: Actor, scale: number): void {
    let plane = this.transports.get(flight.id);
    if (!plane) {
      plane = makeTransport();
      this.transports.set(flight.id, plane);
      this.root.add(plane);
    }
    const time = flight.time ?? 0;
    const { x, y, z } = transportPose(flight, this.terrain);
    plane.position.set(x, -y, z);
    // With y mirrored, a turn about z changes its sign too. The sine rocks the plane by at most
    // 0.025 radians.
    plane.rotation.set(0.025 * Math.sin(0.65 * time), 0, -(flight.heading ?? 0));
    plane.scale.setScalar(scale);
    // Set from the time, not added up, so the angle doesn't depend on the frame rate.
    for (const propeller of plane.propellers) propeller.rotation.x = 45 * time;
  }

  private updateParachutists({ airborneTeams, elapsed }: AirliftBattle, scale: number): void {
    this.emptyBatches();
    if (airborneTeams.length === 0) return;
    this.batches ??= makeParachuteBatches(this.root);
    for (const scout of airborneTeams) {
      // The batches have room for no more; a further scout would write past the end of their
      // matrices.
      if (this.activeParachutes === MOST_PARACHUTISTS) break;
      const pose = parachutePose(scout, elapsed, this.terrain);
      // Unseen scouts take no place, so the count is of those drawn, not of those looked at.
      if (!pose.visible) continue;
      this.activeParachutes++;
      drawParachutist(this.batches, pose, scale);
    }
    // Three uploads matrices again only when told to.
    for (const { instanceMatrix } of Object.values(this.batches)) instanceMatrix.needsUpdate = true;
  }

  private emptyBatches(): void {
    this.activeParachutes = 0;
    for (const batch of Object.values(this.batches ?? {})) batch.count = 0;
  }
}
