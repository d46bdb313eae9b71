/** Engines of former years make their events in several steps, not by `new`. */
export function mendEventConstructors(): void {
  if (!works(() => new Event('probe'))) {
    makeEvent.prototype = window.Event?.prototype;
    window.Event = makeEvent as unknown as typeof Event;
  }
  if (!works(() => new CustomEvent('probe'))) {
    makeCustomEvent.prototype = window.CustomEvent?.prototype;
    window.CustomEvent = makeCustomEvent as unknown as typeof CustomEvent;
  }
}

function works(make: () => Event): boolean {
  try {
    make();
    return true;
  } catch {
    return false;
  }
}

// `new` answers what these return, and the prototype of their forerunners keeps `instanceof` true.

function makeEvent(type: string, { bubbles = false, cancelable = false }: EventInit = {}): Event {
  const event = document.createEvent('Event');
  event.initEvent(type, bubbles, cancelable);
  return event;
}

function makeCustomEvent(type: string, options: CustomEventInit = {}): CustomEvent {
  const { bubbles = false, cancelable = false, detail = null } = options;
  const event = document.createEvent('CustomEvent');
  event.initCustomEvent(type, bubbles, cancelable, detail);
  return event;
}
