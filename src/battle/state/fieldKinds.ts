/**
 * Whether a record from outside has a list, an index or a record wherever a fresh one has it. What it leaves out is
 * left to the one who reads it.
 */
export function keepsKinds(fresh: object, given: Readonly<Record<string, unknown>>): boolean {
  return Object.entries(fresh).every(
    ([name, value]) =>
      typeof value !== 'object' ||
      value === null ||
      !Object.hasOwn(given, name) ||
      kindOf(value) === kindOf(given[name]),
  );
}

/** "[object Array]", "[object Map]" … */
function kindOf(value: unknown): string {
  return Object.prototype.toString.call(value);
}
