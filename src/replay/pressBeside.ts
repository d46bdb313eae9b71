import { type Press, type PressedChunk, pressHere } from './pressChunk';
import type { PressAnswer, PressTask } from './pressWorker';
import PressWorker from './pressWorker?worker&inline';

interface Waiting {
  resolve(pressed: PressedChunk): void;
  reject(error: Error): void;
}

/** Presses chunks in a thread of their own, or on the page where it gets none. */
export function pressBeside(): Press {
  const waiting = new Map<number, Waiting>();
  let tickets = 0;
  let isReady = false;
  const worker = startWorker();

  function startWorker(): Worker | null {
    try {
      const started: Worker = new PressWorker();
      started.onmessage = ({ data }: MessageEvent<PressAnswer>) => {
        if (data === 'ready') isReady = true;
        else settle(data);
      };
      started.onerror = ({ message }) => {
        console.warn('Recordings are pressed on the page.', message);
        isReady = false;
        for (const ticket of [...waiting.keys()]) settle({ ticket, failure: message });
      };
      return started;
    } catch (error) {
      console.warn('Recordings are pressed on the page.', error);
      return null;
    }
  }

  function settle(answer: Exclude<PressAnswer, 'ready'>): void {
    const { ticket } = answer;
    if ('failure' in answer) waiting.get(ticket)?.reject(new Error(answer.failure));
    else waiting.get(ticket)?.resolve(answer.pressed);
    waiting.delete(ticket);
  }

  return (tape) => {
    // A thread that never starts must not get hold of a tape: it would be lost.
    if (!worker || !isReady) return pressHere(tape);
    const { cells, end, shapes, words } = tape;
    const task: PressTask = { ticket: ++tickets, tape: { cells, end, shapes, words } };
    worker.postMessage(task, [cells.buffer]);
    return new Promise((resolve, reject) => waiting.set(task.ticket, { resolve, reject }));
  };
}
