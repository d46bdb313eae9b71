import type { BattleEvent, BattleEvents, BattleEventType } from '../../records/battleEvents';
import type { BattleState } from '../../records/battleTypes';

export type EventObserver = (s: BattleState, event: BattleEvent) => void;

/** Types whose payload has no member that must be there. */
type BareEventType = {
  [T in BattleEventType]: Record<never, never> extends BattleEvents[T] ? T : never;
}[BattleEventType];

/** Frames, saves and readers of a battle look at its whole log, so it stays short. */
export const LOG_LENGTH = 240;

/** One observer for every battle of the loaded game. */
let observer: EventObserver | null = null;

/** Announces what readers outside the battle can't see in its record. The battle itself never reads it back. */
export function emit(s: BattleState, type: BareEventType): void;
export function emit<K extends BattleEventType>(s: BattleState, type: K, payload: BattleEvents[K]): void;
export function emit(s: BattleState, type: BattleEventType, payload: object = {}): void {
  s.eventSequence++;
  const event = createEvent(s, type, payload as Record<string, unknown>);
  s.events.push(event);
  if (s.events.length > LOG_LENGTH) s.events.shift();
  if (observer) report(s, event, observer);
}

/** Replaces the observer; given nothing, events are only logged. */
export function observeEvents(next?: EventObserver | null): void {
  observer = next ?? null;
}

/** Absent members are left out, so that an event looks the same after every way of saving and sending it. */
function createEvent(s: BattleState, type: BattleEventType, payload: Record<string, unknown>): BattleEvent {
  const event: Record<string, unknown> = {};
  for (const name in payload) if (payload[name] !== undefined) event[name] = payload[name];
  event.id = s.eventSequence;
  event.time = s.elapsed;
  event.type = type;
  return event as BattleEvent;
}

function report(s: BattleState, event: BattleEvent, observe: EventObserver): void {
  try {
    observe(s, event);
  } catch (error) {
    // A fault of the recorder must not stop the battle that it records.
    observer = null;
    warn('Battle recording stopped.', error);
  }
}

function warn(...words: unknown[]): void {
  const { console } = globalThis as { console?: { error(...words: unknown[]): void } };
  console?.error(...words);
}
