import type { Wreck } from '../battle/state/battleTypes';
import { mapArt, wreckStyle } from '../map/sprites/mapArt';
import { detailedWreckSprite } from '../map/sprites/realisticWrecks';
import { wreckKind } from '../view3d/wreckKind';

/** What pages know as `OrvaneRiVoArt`. Making it paints the sprites, before the first battle needs them. */
export function createMapArtModule() {
  return {
    ...mapArt(),
    wreckStyle,
    realisticWreck: (wreck: Pick<Wreck, 'era' | 'role'>): HTMLCanvasElement =>
      detailedWreckSprite(wreckKind(wreck)),
  };
}
