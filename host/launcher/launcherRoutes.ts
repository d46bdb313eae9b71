import { fieldsOf } from '../../src/rules/outsideRecord';
import { accountsOf } from '../account/accounts';
import type { KeptTables } from '../keptTables';
import type { LoginIntents } from '../loginIntentRoute';
import { type Call, jsonOf, type Route } from '../route';

/** An intent holds two names and a password. */
const LIMIT = 4096;
/** Of players who have not come into the game yet. */
const MOST_INTENTS = 100;

/** What the launcher page asks for. */
export function launcherRoutes(tables: KeptTables, intents: LoginIntents): [string, Route][] {
  const start = (call: Call) => {
    const { intent } = fieldsOf(jsonOf(call));
    if (intent) intents.set(call.player.id, fieldsOf(intent));
    else intents.delete(call.player.id);
    const [oldest = ''] = intents.keys();
    if (intents.size > MOST_INTENTS) intents.delete(oldest);
    return { json: { url: '/game/?mode=online' } };
  };
  const accounts = ({ player }: Call) => {
    const names = player.accounts.flatMap((id) => accountsOf(tables).get(id)?.name ?? []);
    return { json: names };
  };
  return [
    ['/platform/start', { methods: ['POST'], limit: LIMIT, answer: start }],
    // `npm start` builds the game anew each time.
    [
      '/platform/update',
      { methods: ['POST'], limit: LIMIT, answer: () => ({ json: { message: '平台已是最新版本' } }) },
    ],
    ['/platform/accounts', { methods: ['POST'], limit: LIMIT, answer: accounts }],
  ];
}
