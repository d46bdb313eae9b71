import { type Press, pressHere } from './pressChunk';
import type { PressAnswer, PressTask } from './pressWorker';
import PressWorker from './pressWorker?worker&inline';

/** Presses chunks in a thread of their own, or on the page where it gets none. */
export function pressBeside(): Press {
  const waiting = new Map<number, (answer: PressAnswer | null) => void>();
  let tickets = 0;
  let worker = startWorker();

  function startWorker(): Worker | null {
    try {
      const started: Worker = new PressWorker();
      started.onmessage = ({ data }: MessageEvent<PressAnswer>) => settle(data.ticket, data);
      started.onerror = (event) => {
        console.warn('Recordings are pressed on the page.', event.message);
        worker = null;
        for (const ticket of [...waiting.keys()]) settle(ticket, null);
      };
      return started;
    } catch (error) {
      console.warn('Recordings are pressed on the page.', error);
      return null;
    }
  }

  function settle(ticket: number, answer: PressAnswer | null): void {
    waiting.get(ticket)?.(answer);
    waiting.delete(ticket);
  }

  return async (chunk) => {
    if (!worker) return pressHere(chunk);
    const task: PressTask = { ticket: ++tickets, chunk };
    worker.postMessage(task);
    const answer = await new Promise<PressAnswer | null>((resolve) => waiting.set(task.ticket, resolve));
    if (!answer) return pressHere(chunk);
    if ('failure' in answer) throw new Error(answer.failure);
    return answer.pressed;
  };
}
