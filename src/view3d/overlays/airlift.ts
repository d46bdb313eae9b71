import type { Object3D } from 'three';
import type { BattleState } from '../../records/battleTypes';
import type { Terrain } from '../../rules/battlefield/terrainModule';

export type AirliftBattle = Pick<BattleState, 'flights' | 'airborneTeams' | 'elapsed'>;

/** Transport aircraft and the scouts that jump from them. */
export class Airlift {
  private shown: AirliftBattle | null = null;
  private shownAt = 0;

  constructor(
    readonly root: Object3D,
    readonly terrain: Pick<Terrain, 'heightAt'>,
  ) {}

  update(state: AirliftBattle): void {
    if (state === this.shown && state.elapsed === this.shownAt) return;
    this.shown = state;
    this.shownAt = state.elapsed;
  }

  reset(): void {
    this.shown = null;
  }
}
