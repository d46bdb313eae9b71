import { mapArt, wreckStyle } from '../map/sprites/mapArt';
import { detailedWreckSprite } from '../map/sprites/realisticWrecks';
import type { Wreck } from '../records/battleTypes';
import { wreckKind } from '../view/wreckKind';

/** What pages know as `OrvaneRiVoArt`. Making it paints the sprites, before the first battle needs them. */
export function createMapArtModule() {
  return {
    ...mapArt(),
    wreckStyle,
    realisticWreck: (wreck: Pick<Wreck, 'era' | 'role'>): HTMLCanvasElement =>
      detailedWreckSprite(wreckKind(wreck)),
  };
}
