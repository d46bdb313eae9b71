const SESSION_KEY = 'orvane-history-session';

/** Names a recording: base-36 characters and one hyphen. */
export function uid(): string {
  return `${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
}

/** The same for all recordings of a browser tab; a new one each time where nothing can be stored. */
export function sessionId(): string {
  try {
    const stored = sessionStorage.getItem(SESSION_KEY);
    if (stored) return stored;
    const id = uid();
    sessionStorage.setItem(SESSION_KEY, id);
    return id;
  } catch {
    return uid();
  }
}
