import type { Route } from './route';

/** Player → the login that he has chosen in the launcher. In memory only: it may hold a password. */
export type LoginIntents = Map<string, unknown>;

/** Where the battle page takes the login that was chosen before it opened. */
export function createLoginIntentRoute(intents: LoginIntents): Route {
  return {
    methods: ['GET', 'POST'],
    limit: 1024,
    answer({ method, player }) {
      // The page tells new names for the launcher's list. Here the accounts themselves say them.
      if (method === 'POST') return { json: null };
      const intent = intents.get(player.id) ?? null;
      // A login ends in a reload, which asks again.
      intents.delete(player.id);
      return { json: intent };
    },
  };
}
