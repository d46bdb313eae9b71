import { emptyBatch, uploadBatch } from './instancedBatch';
import type { Units } from './units';
import { movePart, paintPart, part, sizePart, tiltPart, turnPart, writePart } from './writePart';

/** Shows one instance of each batch that is empty, until the answer is called. */
export function showSamples({ batches }: Units): () => void {
  const empty = [...batches.values()].filter(({ count }) => count === 0);
  movePart(0, 0, 0);
  sizePart(1, 1, 1);
  turnPart(0);
  tiltPart(0);
  paintPart('#ffffff');
  part.alpha = 1;
  for (const batch of empty) {
    writePart(batch);
    uploadBatch(batch);
  }
  return () => {
    for (const batch of empty) emptyBatch(batch);
  };
}
