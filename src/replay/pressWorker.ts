import { pressHere } from './pressChunk';
import type { CapturedChunk } from './sampleBattle';
import type { EncodedChunk } from './stores/chunkCodec';

/**
 * What a page and the thread that presses its chunks say to each other. `ticket` joins question and answer.
 */
export interface PressTask {
  ticket: number;
  chunk: CapturedChunk;
}

export type PressAnswer = { ticket: number } & ({ pressed: EncodedChunk } | { failure: string });

const page = self as unknown as {
  onmessage: (event: MessageEvent<PressTask>) => void;
  postMessage(answer: PressAnswer, transfer?: Transferable[]): void;
};

page.onmessage = async ({ data: { ticket, chunk } }) => {
  try {
    const pressed = await pressHere(chunk);
    page.postMessage({ ticket, pressed }, [pressed.blob.buffer]);
  } catch (error) {
    page.postMessage({ ticket, failure: (error as Error).message });
  }
};
