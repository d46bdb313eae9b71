import type { Actor, BattleState } from '../../records/battleTypes';
import type { Visible } from '../handles/visible';

/** The one predicate of a drawn frame, with what it was made for. */
export interface VisibilityFrame {
  state: BattleState;
  time: number;
  sequence: number;
  mask: number;
  units: readonly Actor[];
  enemies: readonly Actor[];
  query: Visible;
}

/** Marks of what was drawn last. Emptying one forces its owner to draw again; only the owner compares it. */
export interface DrawingState {
  overviewFrame: { state: BattleState; stamp: string } | null;
  overlayStamp: string;
  /** The ground as it was last turned into a picture, and how that picture was last shown. */
  overviewMarkup: string;
  /** The picture that is being decoded, and the one that is shown. */
  overviewLoad: { image: HTMLImageElement; url: string } | null;
  overviewSource: HTMLCanvasElement | HTMLImageElement | null;
  overviewRaster: HTMLCanvasElement | null;
  overviewRasterStamp: string;
  fogStamp: string;
  visibilityFrame: VisibilityFrame | null;
}

export function drawingState(): DrawingState {
  return {
    overviewFrame: null,
    overlayStamp: '',
    overviewMarkup: '',
    overviewLoad: null,
    overviewSource: null,
    overviewRaster: null,
    overviewRasterStamp: '',
    fogStamp: '',
    visibilityFrame: null,
  };
}
