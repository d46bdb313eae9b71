import { isWhole } from '../../rules/outsideRecord';

export const FORMAT = 'orv-state-graph';
export const VERSION = 1;

export interface GraphLimits {
  /** Of the text, in UTF-8. */
  bytes: number;
  /** Containers: lists, records, maps and sets. */
  nodes: number;
  /** Values inside containers. */
  edges: number;
  /** Entries of one container. */
  items: number;
  /** Containers from the root down to the farthest one. */
  depth: number;
  /** Characters of one text. */
  string: number;
}

/** What a graph may hold at most; callers may ask for less. */
export const limits: Readonly<GraphLimits> = Object.freeze({
  bytes: 32 * 1024 * 1024,
  nodes: 100_000,
  edges: 1_000_000,
  items: 250_000,
  depth: 64,
  string: 65_536,
});

export interface GraphOptions extends Partial<GraphLimits> {
  /** Whether records may have a member of that name. */
  allowKey(key: string): boolean;
}

/** Options that have been looked through. */
export type GraphRules = GraphLimits & GraphOptions;

export function rulesOf(options: GraphOptions): GraphRules {
  const rules = { ...limits, allowKey: options?.allowKey };
  for (const name of Object.keys(limits) as (keyof GraphLimits)[]) {
    const limit = options?.[name] ?? limits[name];
    if (!isWhole(limit, 1, limits[name])) throw failure('invalid limit');
    rules[name] = limit;
  }
  if (typeof rules.allowKey !== 'function') throw failure('field whitelist required');
  return rules;
}

const UNSAFE: readonly string[] = ['__proto__', 'prototype', 'constructor'];

export function checkKey({ allowKey }: GraphRules, key: unknown): asserts key is string {
  const safe = typeof key === 'string' && key.length >= 1 && key.length <= 256 && !UNSAFE.includes(key);
  if (!safe || !allowKey(key)) throw failure(`forbidden field ${key}`);
}

export function failure(reason: string): Error {
  return new Error(`State graph: ${reason}`);
}
