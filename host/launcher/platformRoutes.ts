import { withInterest } from '../../src/platform/interestRecord';
import { fieldsOf } from '../../src/rules/outsideRecord';
import type { KeptTables } from '../keptTables';
import type { Player } from '../players';
import { type Call, jsonOf, Refusal, type Route } from '../route';

/** What a player has chosen, as the game page keeps it. */
interface Kept {
  id: string;
  texts: Readonly<Record<string, string | null>>;
}

type Interest = ReturnType<typeof withInterest>;

/** The player's wish, by his own id. */
interface KeptInterest {
  id: string;
  record: Interest;
}

const LIMIT = 512 * 1024;
const SMALL = 4096;

/** What the game page asks the platform for, and the program that serves it. */
export function platformRoutes(tables: KeptTables, build: string): [string, Route][] {
  const wishes = tables.table('wishes');
  const totals = () => ({ downloads: tables.table('preferences').size, wishes: wishes.size });

  const status = () => ({
    json: { networkEnabled: true, versions: { mobile: build, desktop: build }, ...totals() },
  });
  const countWish = async (call: Call) => {
    const { kind, id } = fieldsOf(jsonOf(call));
    if (kind !== 'wishes' || typeof id !== 'string' || !/^[0-9a-f]{32}$/.test(id)) throw new Refusal(400);
    wishes.set(id, { id });
    await tables.save();
    return { json: totals() };
  };
  return [
    ['/api/platform/status', { methods: ['GET'], limit: 0, answer: status }],
    ['/api/platform/interest', { methods: ['POST'], limit: SMALL, answer: countWish }],
    [
      '/api/platform/network-check',
      { methods: ['GET'], limit: 0, answer: () => ({ json: { state: 'online' } }) },
    ],
    // No program can close the window of a browser.
    ['/api/platform/exit', { methods: ['POST'], limit: SMALL, answer: () => ({ json: null }) }],
    [
      '/api/offline/preferences',
      { methods: ['GET', 'POST'], limit: LIMIT, answer: (call) => keepTexts(tables, call) },
    ],
    [
      '/api/offline/interest',
      { methods: ['GET', 'POST'], limit: SMALL, answer: (call) => keepInterest(tables, call) },
    ],
  ];
}

/** The page waits for the answer, and counts what it holds as safe. */
async function keepTexts(tables: KeptTables, call: Call): Promise<{ json: Kept['texts'] }> {
  const kept = tables.table<Kept>('preferences');
  const { id } = call.player;
  const stored = kept.get(id)?.texts ?? {};
  if (call.method === 'GET') return { json: stored };
  const change = Object.entries(fieldsOf(jsonOf(call)));
  if (!change.every(([, text]) => text === null || typeof text === 'string')) throw new Refusal(400);
  const texts = { ...stored, ...(Object.fromEntries(change) as Kept['texts']) };
  if (JSON.stringify(texts).length > LIMIT) throw new Refusal(413);
  kept.set(id, { id, texts });
  await tables.save();
  return { json: texts };
}

async function keepInterest(tables: KeptTables, call: Call): Promise<{ json: Interest }> {
  const kept = tables.table<KeptInterest>('interest');
  const { id }: Player = call.player;
  const stored = { ...kept.get(id)?.record };
  // Whoever only asks leaves nothing behind.
  if (call.method === 'GET') return { json: withInterest(stored) };
  const record = withInterest(stored, fieldsOf(jsonOf(call)));
  kept.set(id, { id, record });
  await tables.save();
  return { json: record };
}
