import { type PressedChunk, pressHere } from './pressChunk';
import type { Tape } from './tape';

/**
 * What a page and the thread that presses its chunks say to each other. `ticket` joins question and answer.
 */
export interface PressTask {
  ticket: number;
  tape: Tape;
}

/** The first one only says that the thread works. */
export type PressAnswer = 'ready' | ({ ticket: number } & ({ pressed: PressedChunk } | { failure: string }));

const page = self as unknown as {
  onmessage: (event: MessageEvent<PressTask>) => void;
  postMessage(answer: PressAnswer, transfer?: Transferable[]): void;
};

page.onmessage = async ({ data: { ticket, tape } }) => {
  try {
    const pressed = await pressHere(tape);
    page.postMessage({ ticket, pressed }, [pressed.blob.buffer, pressed.cells.buffer]);
  } catch (error) {
    page.postMessage({ ticket, failure: (error as Error).message });
  }
};
page.postMessage('ready');
