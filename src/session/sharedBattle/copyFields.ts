import { HIDDEN_FIELDS } from '../../battle/state/hiddenFields';

/**
 * What a packet may not bring: names by which it would change what records inherit, and what a battle keeps to itself.
 * In direct battles packets come from other players.
 */
const OWN: ReadonlySet<string> = new Set([
  ...HIDDEN_FIELDS,
  'localSession',
  '__proto__',
  'constructor',
  'prototype',
]);

/** Copies what was received onto a record of this page. */
export function copyFields(target: object, received: object): void {
  const fields = target as Record<string, unknown>;
  for (const [name, value] of Object.entries(received)) if (!OWN.has(name)) fields[name] = value;
}
