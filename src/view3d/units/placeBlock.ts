import { FACTIONS, FUTURE_COLORS } from '../../battle/state/battleTables';
import type { Actor } from '../../records/battleTypes';
import { OrvaneRiVoMiniatures } from '../models/miniatures';
import type { DrawnActor } from '../models/modelTypes';
import { figure, isHidden } from './figure';
import type { Batch } from './instancedBatch';
import { batchesOf, type LookBatches, paintedBatch } from './lookBatches';
import type { Units } from './units';
import { paintPart, part, sizePart, tiltPart, writeToppledPart } from './writePart';

export type Block = 'body' | 'detail' | 'head';

/** How the present actor's blocks look. */
const blocks = {
  /** Of his body. */
  color: '',
  /** The same in a player's own paint. */
  painted: null as LookBatches['painted'] | null,
  helicopter: false,
  ghost: false,
  far: false,
};

/** Begins a figure of blocks, and answers the colour of its body. */
export function beginBlocks(units: Units, a: Actor, time: number, far: boolean): string {
  blocks.color = figureColor(a);
  blocks.painted = a.personalPaint ? batchesOf(units, OrvaneRiVoMiniatures.appearance(a)).painted : null;
  blocks.helicopter = a.modernRole === 'helicopter';
  blocks.ghost = isHidden(a, time);
  blocks.far = far;
  tiltPart(figure.tilt);
  part.alpha = blocks.ghost ? 0.65 : 1;
  return blocks.color;
}

/**
 * Places a block of the figure: forward, to the side and up from where the actor stands. The block itself looks where
 * `part` was turned to. `hull`: it carries what a player chose for his vehicles.
 */
export function placeBlock(
  units: Units,
  block: Block,
  forward: number,
  side: number,
  lift: number,
  length: number,
  width: number,
  height: number,
  color: string,
  hull = false,
): void {
  part.x = figure.x + figure.cos * forward - figure.sin * side;
  part.y = figure.y + figure.sin * forward + figure.cos * side;
  part.z = figure.z + lift;
  sizePart(length, width, height);
  if (blocks.painted && color === blocks.color) {
    paintPart('#ffffff');
    writeToppledPart(paintedBatch(units, blocks.painted, block, hull, blocks.helicopter));
  } else {
    paintPart(color);
    writeToppledPart(plainBatch(units, block));
  }
}

function plainBatch({ fixed }: Units, block: Block): Batch {
  if (blocks.ghost) return block === 'body' ? fixed.ghostBody : fixed.ghostDetail;
  return block === 'head' && blocks.far ? fixed.headLow : fixed[block];
}

// Factions may come from recordings and other players.
const COLORS = new Map<string | null, string>(FACTIONS.map(({ id, color }) => [id, color]));
const COLORS_2030 = new Map<string | null, string>(Object.entries(FUTURE_COLORS));

function figureColor(a: Actor & Pick<DrawnActor, 'cinematic'>): string {
  if (a.personalPaint) return a.personalPaint.colors[0];
  if (a.cinematic) return '#171e27';
  if (a.era === '2030') return COLORS_2030.get(a.faction) ?? '#69c6d8';
  return COLORS.get(a.faction) ?? '#899a76';
}
