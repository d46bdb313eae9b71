import type { TargetGrid } from './targetGrid';

/** Enemy soldiers by place, with how many stand close to each. */
export interface CrowdGrid extends TargetGrid {
  crowds: Uint16Array;
}
