import { profileOf } from './account/accountRoute';
import type { KeptTables } from './keptTables';
import type { Route } from './route';

/** What a page asks first: whom the services take its player for. */
export function createSessionRoute(tables: KeptTables): Route {
  return {
    methods: ['POST'],
    limit: 1024,
    answer: ({ player }) => ({ json: { profile: profileOf(tables, player) } }),
  };
}
